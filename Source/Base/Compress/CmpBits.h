// The bit stream of the program's own compressed data: bits go from the most significant one down into 32-bit
// words, which are stored little-endian. (The stream in Base/Services/BitStream.h goes the other way.)
#pragma once

#include <cstdint>
#include <cstring>
#include <span>

#include "Base/Rtl/Array.h"

class CCmpBitWriter {
public:
    void Write(uint32_t bitCount, uint32_t value) {
        ASSERT(bitCount < 8 * sizeof(value));
        ASSERT(!(value & ~((1u << bitCount) - 1)));
        m_rack = m_rack << bitCount | value;
        m_rackCount += bitCount;
        if (m_rackCount < 32) return;
        m_rackCount -= 32;
        m_words.Add(static_cast<uint32_t>(m_rack >> m_rackCount));
    }
    uint64_t GetBitCount() const { return m_words.Count() * uint64_t(32) + m_rackCount; }

    // Zero bits fill up the last word. The writer is empty again.
    TArray<uint32_t> Finish() {
        if (m_rackCount) Write(32 - m_rackCount, 0);
        return std::exchange(m_words, {});
    }

private:
    TArray<uint32_t> m_words;
    uint64_t m_rack = 0;  // its lowest m_rackCount bits are still to be stored
    uint32_t m_rackCount = 0;
};

// Past the end it reads zero bits, without end. The bytes are borrowed; a last incomplete word doesn't count.
class CCmpBitReader {
public:
    explicit CCmpBitReader(std::span<const std::byte> bytes) : m_bytes(bytes) {
        Load();
        Load();
    }

    // The next 32 bits, for decoders that look before they take.
    uint32_t Peek() const { return static_cast<uint32_t>(m_rack >> 32); }
    void Skip(uint32_t bitCount) {
        ASSERT(bitCount < 32);
        m_rack <<= bitCount;
        m_rackCount -= bitCount;
        if (m_rackCount <= 32) Load();
    }
    uint32_t Read(uint32_t bitCount) {
        ASSERT(bitCount < 32);
        const auto value = static_cast<uint32_t>(m_rack >> 32 >> (32 - bitCount));
        Skip(bitCount);
        return value;
    }

    // Where the data goes on after the stream: behind the last word of which a bit was taken.
    size_t GetEndPosition() const {
        return std::min((m_wordCount - m_rackCount / 32) * sizeof(uint32_t), m_bytes.size());
    }

private:
    void Load() {
        uint32_t word = 0;
        if (m_wordCount < m_bytes.size() / sizeof(word))
            std::memcpy(&word, m_bytes.data() + m_wordCount * sizeof(word), sizeof(word));
        ++m_wordCount;
        m_rack |= static_cast<uint64_t>(word) << (32 - m_rackCount);
        m_rackCount += 32;
    }

    std::span<const std::byte> m_bytes;
    size_t m_wordCount = 0;  // taken into the rack
    uint64_t m_rack = 0;     // its highest m_rackCount bits come next, and at least 32 are there
    uint32_t m_rackCount = 0;
};
