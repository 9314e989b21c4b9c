// How channels change their number of bits. Everything in the image library widens and narrows with these two
// rules, so that conversions, filters and the block codec agree to the bit, and narrowing a widened value
// gives it back.
#pragma once

#include <cstdint>

// Repeats the top bits below: 0 stays 0, and the largest value becomes the largest. At most twice the bits.
constexpr uint32_t ImgPrecWiden(uint32_t toBits, uint32_t fromBits, uint32_t value) {
    return value << (toBits - fromBits) | value >> (2 * fromBits - toBits);
}

// Rounds to the nearest value of fewer bits.
constexpr uint32_t ImgPrecNarrow(uint32_t toBits, uint32_t fromBits, uint32_t value) {
    return (value - (value >> toBits) + (1u << (fromBits - toBits - 1))) >> (fromBits - toBits);
}
