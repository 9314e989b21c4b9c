// SIMD arithmetic on a group: eight vertices, or 4 × 2 pixels with the upper row in the first four lanes.
#pragma once

#include "Base/Rtl/Float4.h"
#include "Base/Rtl/Simd.h"

// Marks a function whose calls are all inlined, so that it uses the processor's widest registers throughout.
#define SOFT_KERNEL [[gnu::flatten]] SIMD_KERNEL

typedef uint32_t SoftWords __attribute__((vector_size(4 * SIMD_LANES)));

constexpr int32_t SOFT_GROUP_WIDTH = 4, SOFT_GROUP_HEIGHT = 2;
constexpr SimdInts SOFT_LANE_X = {0, 1, 2, 3, 0, 1, 2, 3};
constexpr SimdInts SOFT_LANE_Y = {0, 0, 0, 0, 1, 1, 1, 1};

SIMD_INLINE SimdFloats SoftSplat(float value) { return value - SimdFloats{}; }
SIMD_INLINE SimdInts SoftSplat(int32_t value) { return value - SimdInts{}; }

// NaN becomes `low`.
SIMD_INLINE SimdFloats SoftClamp(const SimdFloats& v, float low, float high) {
    return SimdMin(SimdMax(v, SoftSplat(low)), SoftSplat(high));
}
SIMD_INLINE SimdFloats SoftAbs(const SimdFloats& v) { return SimdFloats(SimdInts(v) & INT32_MAX); }

SIMD_INLINE Float4 SoftLowHalf(const SimdFloats& v) { return __builtin_shufflevector(v, v, 0, 1, 2, 3); }
SIMD_INLINE Float4 SoftHighHalf(const SimdFloats& v) { return __builtin_shufflevector(v, v, 4, 5, 6, 7); }
SIMD_INLINE SimdFloats SoftJoin(Float4 low, Float4 high) {
    return __builtin_shufflevector(low, high, 0, 1, 2, 3, 4, 5, 6, 7);
}
SIMD_INLINE SimdFloats SoftFloor(const SimdFloats& v) {
    return SoftJoin(_mm_floor_ps(SoftLowHalf(v)), _mm_floor_ps(SoftHighHalf(v)));
}
SIMD_INLINE SimdFloats SoftSqrt(const SimdFloats& v) {
    return SoftJoin(_mm_sqrt_ps(SoftLowHalf(v)), _mm_sqrt_ps(SoftHighHalf(v)));
}
// Whether any lane is negative. Comparisons give negative lanes where they are true.
SIMD_INLINE bool SoftAny(const SimdInts& v) {
    return _mm_movemask_ps(_mm_or_ps(SoftLowHalf(SimdFloats(v)), SoftHighHalf(SimdFloats(v))));
}
// Has a bit for each negative lane.
SIMD_INLINE uint32_t SoftGetMask(const SimdInts& v) {
    return static_cast<uint32_t>(_mm_movemask_ps(SoftLowHalf(SimdFloats(v))) |
                                 _mm_movemask_ps(SoftHighHalf(SimdFloats(v))) << 4);
}

SIMD_INLINE int32_t SoftGetLargest(const SimdInts& v) {
    const SimdInts a = SimdMax(v, SimdInts(__builtin_shufflevector(v, v, 4, 5, 6, 7, 0, 1, 2, 3)));
    const SimdInts b = SimdMax(a, SimdInts(__builtin_shufflevector(a, a, 2, 3, 0, 1, 6, 7, 4, 5)));
    return std::max(b[0], b[1]);
}

// For positive numbers, accurate to about six digits.
SIMD_INLINE SimdFloats SoftLog2(const SimdFloats& v) {
    // Scales the mantissa to √½ … √2, where the series of the inverse hyperbolic tangent converges quickly.
    constexpr int32_t ROOT_OF_HALF = 0x3F3504F3;
    const SimdInts exponent = (SimdInts(v) - ROOT_OF_HALF) >> 23;
    const auto mantissa = SimdFloats(SoftWords(v) - (SoftWords(exponent) << 23));
    const SimdFloats t = (mantissa - 1) / (mantissa + 1), square = t * t;
    return SimdToFloats(exponent) + t * (2.88539008f + square * (0.96179669f + square * 0.58905f));
}
SIMD_INLINE SimdFloats SoftExp2(const SimdFloats& v) {
    const SimdFloats power = SoftClamp(v, -126, 127), whole = SimdRound(power);
    const SimdFloats x = (power - whole) * 0.69314718f;
    const SimdFloats series =
        1 + x * (1 + x * (1.f / 2 + x * (1.f / 6 + x * (1.f / 24 + x * (1.f / 120 + x * (1.f / 720))))));
    return series * SimdFloats((SimdToInts(whole) + 127) << 23);
}

// The difference between neighbouring pixels, shared by the four pixels of a square.
SIMD_INLINE SimdFloats SoftSlopeX(const SimdFloats& v) {
    return __builtin_shufflevector(v, v, 1, 1, 3, 3, 1, 1, 3, 3) -
           __builtin_shufflevector(v, v, 0, 0, 2, 2, 0, 0, 2, 2);
}
SIMD_INLINE SimdFloats SoftSlopeY(const SimdFloats& v) {
    return __builtin_shufflevector(v, v, 4, 4, 6, 6, 4, 4, 6, 6) -
           __builtin_shufflevector(v, v, 0, 0, 2, 2, 0, 0, 2, 2);
}

// Results of a comparison. `outcomes` is a set of them.
enum ESoftOutcome : uint32_t { SOFT_LESS = 1, SOFT_EQUAL = 2, SOFT_GREATER = 4, SOFT_ANY_OUTCOME = 7 };
template <class Lanes>
SIMD_INLINE SimdInts SoftCompare(uint32_t outcomes, const Lanes& a, const Lanes& b) {
    switch (outcomes) {
        case SOFT_LESS: return a < b;
        case SOFT_EQUAL: return a == b;
        case SOFT_GREATER: return a > b;
        case SOFT_LESS | SOFT_EQUAL: return a <= b;
        case SOFT_LESS | SOFT_GREATER: return a != b;
        case SOFT_GREATER | SOFT_EQUAL: return a >= b;
        default: return SoftSplat(outcomes ? -1 : 0);
    }
}

// The channels are red, green, blue and alpha.
struct SoftColors {
    SimdFloats channels[4];
};
// Converts ARGB to floats from 0 to 255.
SIMD_INLINE SoftColors SoftUnpack(const SoftWords& argb) {
    return {{SimdToFloats(SimdInts(argb >> 16 & 0xFF)), SimdToFloats(SimdInts(argb >> 8 & 0xFF)),
             SimdToFloats(SimdInts(argb & 0xFF)), SimdToFloats(SimdInts(argb >> 24))}};
}
