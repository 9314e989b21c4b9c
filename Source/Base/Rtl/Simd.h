// Lets hot loops use the widest registers of the machine they run on. A function marked SIMD_KERNEL is
// compiled for AVX-512, AVX2 and the baseline, and the loader picks one. All are made from the same source
// without fused or reordered floats, so they give the same results. What a kernel calls in its loops must be
// inlined: SIMD_INLINE.
#pragma once

#include <immintrin.h>

#include <array>
#include <bit>
#include <cstdint>
#include <cstring>

// With sanitizers the copies would have the same faults and take minutes to build (and choosing among them
// crashes the thread sanitizer, which has yet to start by then), and editors that read the
// code with clang can't copy templates.
#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__) || defined(__clang__)
#define SIMD_KERNEL
#else
#define SIMD_KERNEL \
    __attribute__((target_clones("arch=x86-64-v4", "arch=x86-64-v3", "default"), optimize("O3")))
#endif
#define SIMD_INLINE [[gnu::always_inline]] inline

// Eight numbers at once, for algorithms that a compiler doesn't find the lanes in. They work like plain
// numbers; comparisons give lanes of 0 or −1.
constexpr uint32_t SIMD_LANES = 8;
typedef float SimdFloats __attribute__((vector_size(4 * SIMD_LANES)));
typedef int32_t SimdInts __attribute__((vector_size(4 * SIMD_LANES)));

// How they are passed would depend on the machine; but everything that takes them is inlined.
#pragma GCC diagnostic ignored "-Wpsabi"

SIMD_INLINE SimdFloats SimdToFloats(const SimdInts& v) { return __builtin_convertvector(v, SimdFloats); }
SIMD_INLINE SimdInts SimdToInts(const SimdFloats& v) {
    return __builtin_convertvector(v, SimdInts);
}  // cuts off
// Whether a comparison held in any lane.
SIMD_INLINE bool SimdAny(const SimdInts& v) {
    const auto words = std::bit_cast<std::array<uint64_t, SIMD_LANES / 2>>(v);
    return words[0] | words[1] | words[2] | words[3];
}
template <class T>
SIMD_INLINE T SimdMin(const T& a, const T& b) {
    return a < b ? a : b;
}
template <class T>
SIMD_INLINE T SimdMax(const T& a, const T& b) {
    return a > b ? a : b;
}
// To the nearest whole number, for values of less than 22 bits.
SIMD_INLINE SimdFloats SimdRound(const SimdFloats& v) {
    constexpr float noFraction = 0x1.8p23f;
    return v + noFraction - noFraction;
}
