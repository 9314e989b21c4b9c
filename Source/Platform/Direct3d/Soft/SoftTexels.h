// Reading and mixing texels, for the samplers.
#pragma once

#include "Platform/Direct3d/Soft/SoftLanes.h"

typedef uint16_t SoftShorts __attribute__((vector_size(4 * SIMD_LANES)));

// Positions between texels have eight fractional bits.
constexpr int32_t SOFT_FRACTION_BITS = 8, SOFT_TEXEL = 1 << SOFT_FRACTION_BITS,
                  SOFT_HALF_TEXEL = SOFT_TEXEL / 2;

// Indices of texels. Kept in memory, since loading them one by one is faster than extracting them from a
// register.
struct SoftIndices {
    SimdInts lanes;

    SIMD_INLINE explicit SoftIndices(const SimdInts& indices) : lanes(indices) { asm("" : "+m"(lanes)); }
    SIMD_INLINE uint32_t operator[](uint32_t lane) const {
        uint32_t index;
        std::memcpy(&index, reinterpret_cast<const char*>(&lanes) + lane * sizeof(index), sizeof(index));
        return index;
    }
};
SIMD_INLINE void SoftLoadPairs(const uint32_t* texels, const SoftIndices& at, SoftWords (&pairs)[2]) {
    const auto loadTwo = [&](uint32_t lane) {
        const auto* first = reinterpret_cast<const __m128i*>(texels + at[lane]);
        const auto* second = reinterpret_cast<const __m64*>(texels + at[lane + 1]);
        return Float4(_mm_loadh_pi(_mm_castsi128_ps(_mm_loadl_epi64(first)), second));
    };
    const SimdFloats a = SoftJoin(loadTwo(0), loadTwo(4)), b = SoftJoin(loadTwo(2), loadTwo(6));
    pairs[0] = SoftWords(__builtin_shufflevector(a, b, 0, 2, 8, 10, 4, 6, 12, 14));
    pairs[1] = SoftWords(__builtin_shufflevector(a, b, 1, 3, 9, 11, 5, 7, 13, 15));
}

// Two channels of each texel in each vector, so that they are mixed together.
struct SoftSplitTexels {
    SoftShorts blueRed, greenAlpha;
};
SIMD_INLINE SoftSplitTexels SoftSplit(const SoftWords& texels) {
    return {SoftShorts(texels) & 0xFF, SoftShorts(texels) >> 8};
}
// `fraction` is the share of b.
SIMD_INLINE SoftSplitTexels SoftMix(const SoftSplitTexels& a, const SoftSplitTexels& b,
                                    const SimdInts& fraction) {
    const auto ofB = SoftShorts(fraction | fraction << 16);
    const SoftShorts ofA = SOFT_TEXEL - ofB;
    return {(a.blueRed * ofA + b.blueRed * ofB + SOFT_HALF_TEXEL) >> SOFT_FRACTION_BITS,
            (a.greenAlpha * ofA + b.greenAlpha * ofB + SOFT_HALF_TEXEL) >> SOFT_FRACTION_BITS};
}
SIMD_INLINE SimdFloats SoftMix(const SimdFloats& a, const SimdFloats& b, const SimdInts& fraction) {
    return a + (b - a) * (SimdToFloats(fraction) * (1.f / SOFT_TEXEL));
}

// Bilinear interpolation: horizontally by x, and vertically by y.
SIMD_INLINE SoftSplitTexels SoftMixFour(const SoftWords (&upper)[2], const SoftWords (&lower)[2],
                                        const SimdInts& x, const SimdInts& y) {
    const auto across = SoftShorts(x | x << 16), down = SoftShorts(y | y << 16);
    const SoftShorts both = (across * down + SOFT_HALF_TEXEL) >> SOFT_FRACTION_BITS;
    const SoftShorts right = across - both, below = down - both, here = SOFT_TEXEL - across - below;
    const SoftSplitTexels a = SoftSplit(upper[0]), b = SoftSplit(upper[1]), c = SoftSplit(lower[0]),
                          d = SoftSplit(lower[1]);
    return {(a.blueRed * here + b.blueRed * right + c.blueRed * below + d.blueRed * both + SOFT_HALF_TEXEL) >>
                SOFT_FRACTION_BITS,
            (a.greenAlpha * here + b.greenAlpha * right + c.greenAlpha * below + d.greenAlpha * both +
             SOFT_HALF_TEXEL) >>
                SOFT_FRACTION_BITS};
}
