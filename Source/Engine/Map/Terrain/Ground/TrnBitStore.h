// The terrain's streams of bits: each byte from its highest bit down, and each value with its highest bit
// first.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Math.h"

// The bytes are borrowed. Past their end it reads zeros.
class CTrnBitReader {
public:
    explicit CTrnBitReader(std::span<const std::byte> bytes) : m_bytes(bytes) {}

    // 1 to 31 bits.
    uint32_t Peek(uint32_t bitCount) const {
        const size_t at = m_position / 8;
        uint64_t window = 0;
        if (at + sizeof(window) <= m_bytes.size())
            std::memcpy(&window, &m_bytes[at], sizeof(window));
        else if (at < m_bytes.size())
            std::memcpy(&window, &m_bytes[at], m_bytes.size() - at);
        return static_cast<uint32_t>(__builtin_bswap64(window) << m_position % 8 >> (64 - bitCount));
    }
    void Consume(uint32_t bitCount) { m_position += bitCount; }
    uint32_t Read(uint32_t bitCount) {
        const uint32_t value = Peek(bitCount);
        Consume(bitCount);
        return value;
    }
    void Align() { m_position = MathNextMultiplePow2<size_t>(m_position, 8); }

    size_t GetBitsLeft() const { return m_bytes.size() * 8 - std::min(m_position, m_bytes.size() * 8); }
    size_t GetBytesUsed() const { return std::min((m_position + 7) / 8, m_bytes.size()); }

private:
    std::span<const std::byte> m_bytes;
    size_t m_position = 0;
};

class CTrnBitWriter {
public:
    void Write(uint32_t bitCount, uint32_t value) {
        ASSERT(bitCount < 32 && !(value & ~MathBitMaskCreate(bitCount)));
        m_held = m_held << bitCount | value;
        for (m_heldCount += bitCount; m_heldCount >= 8; m_heldCount -= 8)
            m_bytes.Add(static_cast<std::byte>(m_held >> (m_heldCount - 8)));
    }
    void Align() { Write((8 - m_heldCount) % 8, 0); }
    ByteArray Finish() {
        Align();
        return std::exchange(m_bytes, {});
    }

private:
    ByteArray m_bytes;
    uint64_t m_held = 0;
    uint32_t m_heldCount = 0;
};
