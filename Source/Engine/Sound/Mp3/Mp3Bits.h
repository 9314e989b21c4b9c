// Reads bits, the most significant first, out of memory that has MP3_BITS_PADDING readable bytes behind it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>

constexpr size_t MP3_BITS_PADDING = 16;

class CMp3Bits {
public:
    CMp3Bits(const uint8_t* data, size_t position) : m_data(data), m_at(data + position / 8) {
        Refill();
        Skip(static_cast<uint32_t>(position % 8));
    }

    size_t Position() const { return static_cast<size_t>(m_at - m_data) * 8 - m_count; }

    // Afterwards at least 56 bits can be read before the next refill.
    void Refill() {
        uint64_t next;
        std::memcpy(&next, m_at, sizeof(next));
        m_bits |= __builtin_bswap64(next) >> m_count;
        m_at += (63 - m_count) >> 3;
        m_count |= 56;
    }
    uint64_t Window() const { return m_bits; }  // the next bits, left-aligned
    void Skip(uint32_t count) {
        m_bits <<= count;
        m_count -= count;
    }
    // At most 32 bits.
    uint32_t Read(uint32_t count) {
        if (!count) return 0;
        Refill();
        const auto value = static_cast<uint32_t>(m_bits >> (64 - count));
        Skip(count);
        return value;
    }

private:
    const uint8_t* m_data;
    const uint8_t* m_at;
    uint64_t m_bits = 0;
    uint32_t m_count = 0;
};
