#include "Base/Rtl/Hash.h"

#include <array>

namespace {

// 256 well-mixed words from a counter.
constexpr auto s_mix = [] {
    std::array<uint32_t, 256> table{};
    uint32_t counter = 0;
    for (uint32_t& entry : table) {
        uint32_t x = counter += 0x9E3779B9;
        x = (x ^ (x >> 16)) * 0x85EBCA6B;
        x = (x ^ (x >> 13)) * 0xC2B2AE35;
        entry = x ^ (x >> 16);
    }
    return table;
}();

// Slicing by eight: table k gives a byte's effect k bytes later.
constexpr auto s_crc = [] {
    std::array<std::array<uint32_t, 256>, 8> tables{};
    for (uint32_t i = 0; i < 256; ++i) {
        uint32_t crc = i;
        for (int bit = 0; bit < 8; ++bit) crc = (crc >> 1) ^ (crc & 1 ? 0xEDB88320 : 0);
        tables[0][i] = crc;
    }
    for (size_t k = 1; k < 8; ++k)
        for (size_t i = 0; i < 256; ++i)
            tables[k][i] = (tables[k - 1][i] >> 8) ^ tables[0][tables[k - 1][i] & 0xFF];
    return tables;
}();

}  // namespace

uint32_t HashBytes(std::span<const std::byte> bytes, uint32_t seed) {
    uint32_t h = seed;
    for (const std::byte b : bytes) h += s_mix[h >> 24] ^ s_mix[static_cast<uint8_t>(b)] ^ (h >> 6);
    return h;
}

uint32_t CrcCompute(uint32_t running, std::span<const std::byte> bytes) {
    uint32_t crc = ~running;
    const auto* at = reinterpret_cast<const uint8_t*>(bytes.data());
    size_t count = bytes.size();
    for (; count >= 8; count -= 8, at += 8) {
        const uint32_t low = crc ^ (at[0] | at[1] << 8 | at[2] << 16 | uint32_t(at[3]) << 24);
        crc = s_crc[7][low & 0xFF] ^ s_crc[6][(low >> 8) & 0xFF] ^ s_crc[5][(low >> 16) & 0xFF] ^
              s_crc[4][low >> 24] ^ s_crc[3][at[4]] ^ s_crc[2][at[5]] ^ s_crc[1][at[6]] ^ s_crc[0][at[7]];
    }
    for (; count; --count) crc = (crc >> 8) ^ s_crc[0][(crc ^ *at++) & 0xFF];
    return ~crc;
}
