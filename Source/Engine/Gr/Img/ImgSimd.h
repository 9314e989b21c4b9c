// Lets hot loops use the widest registers of the machine they run on. A function marked IMG_KERNEL is
// compiled for AVX-512, AVX2 and the baseline, and the loader picks one. All are made from the same source
// without fused or reordered floats, so they give the same results. What a kernel calls in its loops must be
// inlined: IMG_INLINE.
#pragma once

#include <immintrin.h>

#include <cstdint>

#define IMG_KERNEL __attribute__((target_clones("arch=x86-64-v4", "arch=x86-64-v3", "default"), optimize("O3")))
#define IMG_INLINE [[gnu::always_inline]] inline
