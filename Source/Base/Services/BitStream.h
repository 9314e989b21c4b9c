// Bits packed into bytes from bit 0 upward, each value with its least significant bit first: the form of
// template codes and account data. (Base/Compress has the stream of compressed data, which goes the other
// way.)
#pragma once

#include <cstdint>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Math.h"

class CBitWriter {
public:
    void Write(uint32_t bitCount, uint32_t value) {
        ASSERT(bitCount <= 32);
        ASSERT(!(value & ~MathBitMaskCreate(bitCount)));
        m_held |= static_cast<uint64_t>(value) << m_heldCount;
        for (m_heldCount += bitCount; m_heldCount >= 8; m_heldCount -= 8) {
            m_bytes.Add(static_cast<std::byte>(m_held));
            m_held >>= 8;
        }
    }
    // Zero bits fill up the last byte. The writer is empty again.
    ByteArray Finish() {
        if (m_heldCount) Write(8 - m_heldCount, 0);
        return std::exchange(m_bytes, {});
    }

private:
    ByteArray m_bytes;
    uint64_t m_held = 0;
    uint32_t m_heldCount = 0;
};

// The bytes are borrowed. Past their end it reads zero bits, and says so afterwards.
class CBitReader {
public:
    explicit CBitReader(std::span<const std::byte> bytes) : m_bytes(bytes) {}

    uint32_t Read(uint32_t bitCount) {
        ASSERT(bitCount <= 32);
        for (; m_heldCount < bitCount && m_at < m_bytes.size(); m_heldCount += 8)
            m_held |= static_cast<uint64_t>(m_bytes[m_at++]) << m_heldCount;
        const auto value = static_cast<uint32_t>(m_held) & MathBitMaskCreate(bitCount);
        m_held >>= bitCount;
        m_overflowed |= m_heldCount < bitCount;
        m_heldCount -= std::min(m_heldCount, bitCount);
        return value;
    }
    bool HasOverflowed() const { return m_overflowed; }
    // Whether every bit was read, also those that fill up the last byte.
    bool IsAtEnd() const { return !m_heldCount && m_at == m_bytes.size(); }

private:
    std::span<const std::byte> m_bytes;
    size_t m_at = 0;
    uint64_t m_held = 0;
    uint32_t m_heldCount = 0;
    bool m_overflowed = false;
};
