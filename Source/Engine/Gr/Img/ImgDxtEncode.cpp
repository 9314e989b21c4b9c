#include <algorithm>

#include "Engine/Gr/Img/ImgAlpha.h"
#include "Engine/Gr/Img/ImgDxt.h"
#include "Engine/Gr/Img/ImgDxtFit.h"
#include "Engine/Gr/Img/ImgPrec.h"

namespace {

constexpr uint32_t PIXELS = 16;

// Eight blocks at once. Lane i holds the block s_blockOfLane[i], which saves exchanging the registers'
// halves.
constexpr uint8_t s_blockOfLane[SIMD_LANES] = {0, 2, 4, 6, 1, 3, 5, 7};
struct Group {
    alignas(64) uint32_t pixels[PIXELS][SIMD_LANES];

    SIMD_INLINE SimdInts Get(uint32_t pixel, uint32_t shift) const {
        SimdInts values;
        std::memcpy(&values, pixels[pixel], sizeof values);
        return values >> shift & 0xFF;
    }
    template <class Change>
    SIMD_INLINE void ForEachPixel(Change&& change) {
        for (uint32_t* p = &pixels[0][0]; p < &pixels[0][0] + PIXELS * SIMD_LANES; ++p) *p = change(*p);
    }
};

// One half of eight blocks, as two words each.
using Half = SimdInts[2];

SIMD_INLINE void Gather(Group& group, const std::byte* pixels, ptrdiff_t stride) {
    for (uint32_t row = 0; row < 4; ++row) {
        SimdInts from[4];
        std::memcpy(from, pixels + row * stride, sizeof from);
        const auto low = [](const SimdInts& a, const SimdInts& b) {
            return __builtin_shufflevector(a, b, 0, 8, 1, 9, 4, 12, 5, 13);
        };
        const auto high = [](const SimdInts& a, const SimdInts& b) {
            return __builtin_shufflevector(a, b, 2, 10, 3, 11, 6, 14, 7, 15);
        };
        const SimdInts low0 = low(from[0], from[1]), low1 = low(from[2], from[3]);
        const SimdInts high0 = high(from[0], from[1]), high1 = high(from[2], from[3]);
        const SimdInts columns[4] = {
            __builtin_shufflevector(low0, low1, 0, 1, 8, 9, 4, 5, 12, 13),
            __builtin_shufflevector(low0, low1, 2, 3, 10, 11, 6, 7, 14, 15),
            __builtin_shufflevector(high0, high1, 0, 1, 8, 9, 4, 5, 12, 13),
            __builtin_shufflevector(high0, high1, 2, 3, 10, 11, 6, 7, 14, 15),
        };
        std::memcpy(group.pixels[row * 4], columns, sizeof columns);
    }
}

// Both alpha encoders leave the alphas that will be decoded in the pixels.
SIMD_INLINE void EncodeExplicitAlpha(Group& group, Half& half) {
    for (uint32_t i = 0; i < PIXELS; ++i) {
        const SimdInts value = (group.Get(i, 24) * 15 + 128) * 32897 >> 23;  // / 255
        half[i / 8] |= value << i % 8 * 4;
    }
    group.ForEachPixel([](uint32_t pixel) {
        const uint32_t value = ((pixel >> 24) * 15 + 128) * 32897 >> 23;
        return (pixel & 0xFFFFFF) | value * 17 << 24;
    });
}

SIMD_INLINE void EncodeInterpolatedAlpha(Group& group, Half& half) {
    SimdInts lowest = SimdInts{} + 255, highest{};
    // Without 0 and 255, which the six-value mode has anyway.
    SimdInts lowestInside = lowest, highestInside{};
    for (uint32_t i = 0; i < PIXELS; ++i) {
        const SimdInts alpha = group.Get(i, 24);
        lowest = SimdMin(lowest, alpha);
        highest = SimdMax(highest, alpha);
        lowestInside = SimdMin(lowestInside, alpha == 0 ? lowestInside : alpha);
        highestInside = SimdMax(highestInside, alpha == 255 ? highestInside : alpha);
    }
    const SimdInts eight =
        (lowestInside < highestInside) & ((highestInside - lowestInside) * 7 >= (highest - lowest) * 5);
    const SimdInts bottom = eight ? lowest : SimdMin(lowestInside, SimdInts{} + 254);
    const SimdInts top = eight ? highest : SimdMax(bottom + 1, highestInside);
    const SimdInts range = top - bottom;
    const SimdInts steps = eight ? SimdInts{} + 7 : SimdInts{} + 5;
    const SimdInts halfStep = (eight ? range * 4682 : range * 6554) >> 16;  // / 14 or / 10
    const SimdFloats perRange = 1.0f / SimdToFloats(range);

    SimdInts packed[2]{};
    for (uint32_t i = PIXELS; i-- > 0;) {
        const SimdInts alpha = group.Get(i, 24);
        const SimdInts outside = ~eight & ((alpha == 0) | (alpha == 255));
        const SimdInts offset = outside ? SimdInts{} : halfStep + alpha - bottom;
        const SimdInts step = SimdToInts((SimdToFloats(offset * steps) + 0.5f) * perRange);
        // The eight values go from the top (index 0) down to the bottom (1), the six from the bottom up.
        const SimdInts fromStart = eight ? steps - step : step;
        SimdInts index = fromStart == 0 ? SimdInts{} : fromStart == steps ? SimdInts{} + 1 : fromStart + 1;
        index = outside ? (alpha == 0 ? SimdInts{} + 6 : SimdInts{} + 7) : index;
        packed[i / 8] = packed[i / 8] << 3 | index;

        const SimdInts sum = top * step + bottom * (steps - step) + (steps >> 1);
        const SimdInts decoded =
            outside ? alpha : sum * (eight ? SimdInts{} + 9363 : SimdInts{} + 13108) >> 16;
        SimdInts pixels;
        std::memcpy(&pixels, group.pixels[i], sizeof pixels);
        pixels = (pixels & 0xFFFFFF) | decoded << 24;
        std::memcpy(group.pixels[i], &pixels, sizeof pixels);
    }
    const SimdInts alpha0 = eight ? top : bottom, alpha1 = eight ? bottom : top;
    half[0] = alpha0 | alpha1 << 8 | packed[0] << 16;
    half[1] = (packed[0] >> 16 & 0xFF) | packed[1] << 8;
}

// A function of its own, since it is too large to be part of every format's.
template <bool HOLES>
SIMD_KERNEL void EncodeColors(const Group& group, Half& half) {
    SimdInts colors[3][PIXELS], counts[PIXELS];
    for (uint32_t i = 0; i < PIXELS; ++i) {
        for (uint32_t c = 0; c < 3; ++c) colors[c][i] = group.Get(i, c * 8);
        if constexpr (HOLES) counts[i] = -(group.Get(i, 24) >> 7);
    }
    const ImgDxtFitted fitted = ImgDxtFitter<HOLES>(colors, counts).Fit();
    half[0] = fitted.endpoints;
    half[1] = fitted.indices;
}

// Blocks whose transparent pixels lie inside their colour half.
SIMD_INLINE void EncodeColorsAndHoles(const Group& group, Half& half) {
    EncodeColors<true>(group, half);
    SimdInts alphas{};
    for (uint32_t i = 0; i < PIXELS; ++i) alphas |= group.Get(i, 24);
    for (uint32_t lane = 0; lane < SIMD_LANES; ++lane) {
        if (alphas[lane] >> 7) continue;
        // Nothing to see: the hidden colour stays near, for those who look at it all the same.
        const uint32_t color = group.pixels[0][lane];
        const uint32_t near = ImgPrecNarrow(5, 8, color >> 16 & 0xFF) << 11 |
                              ImgPrecNarrow(6, 8, color >> 8 & 0xFF) << 5 | ImgPrecNarrow(5, 8, color & 0xFF);
        const uint32_t upper = std::max(near, 1u);
        half[0][lane] = static_cast<int32_t>((upper - 1) | upper << 16);
    }
}

SIMD_INLINE void Store(std::byte* blocks, uint32_t blockBytes, const Half& half) {
    for (uint32_t lane = 0; lane < SIMD_LANES; ++lane) {
        const int32_t words[2] = {half[0][lane], half[1][lane]};
        std::memcpy(blocks + s_blockOfLane[lane] * blockBytes, words, sizeof words);
    }
}

template <EGrFormat FORMAT>
SIMD_INLINE void EncodeGroup(std::byte* blocks, const std::byte* pixels, ptrdiff_t stride) {
    constexpr uint32_t blockBytes = ImgDxtGetBlockBytes(FORMAT);
    Group group;
    Gather(group, pixels, stride);
    Half alphaHalf{}, colorHalf{};

    if constexpr (FORMAT == GR_FORMAT_DXT1) {
        uint32_t all = ~0u;
        group.ForEachPixel([&](uint32_t pixel) { return all &= pixel, pixel; });
        if (all >> 31)
            EncodeColors<false>(group, colorHalf);
        else
            EncodeColorsAndHoles(group, colorHalf);
        return Store(blocks, blockBytes, colorHalf);
    }

    if constexpr (FORMAT == GR_FORMAT_DXTN)
        group.ForEachPixel([](uint32_t p) { return (p << 8 & 0xFF000000) | 0x800000 | (p & 0xFFFF); });
    if constexpr (FORMAT == GR_FORMAT_DXTL)
        group.ForEachPixel([](uint32_t p) {
            const uint32_t brightest = std::max(std::max(p >> 16 & 0xFF, p >> 8 & 0xFF), p & 0xFF);
            return brightest << 24 | (p & 0xFFFFFF);
        });
    if constexpr (FORMAT == GR_FORMAT_DXT2 || FORMAT == GR_FORMAT_DXT3)
        EncodeExplicitAlpha(group, alphaHalf);
    else
        EncodeInterpolatedAlpha(group, alphaHalf);
    Store(blocks, blockBytes, alphaHalf);
    if constexpr (FORMAT == GR_FORMAT_DXTA) return;

    if constexpr (FORMAT == GR_FORMAT_DXT2 || FORMAT == GR_FORMAT_DXT4)
        group.ForEachPixel([](uint32_t p) { return ImgAlphaPremultiply(p); });
    if constexpr (FORMAT == GR_FORMAT_DXTL)
        group.ForEachPixel([](uint32_t p) { return ImgAlphaUnpremultiply(p) & (0u - (p >> 24 != 0)); });
    EncodeColors<false>(group, colorHalf);
    Store(blocks + 8, blockBytes, colorHalf);
}

template <EGrFormat FORMAT>
SIMD_KERNEL void Encode(std::byte* blocks, const std::byte* pixels, ptrdiff_t stride, uint32_t count) {
    constexpr uint32_t blockBytes = ImgDxtGetBlockBytes(FORMAT);
    uint32_t at = 0;
    for (; count - at >= SIMD_LANES; at += SIMD_LANES)
        EncodeGroup<FORMAT>(blocks + at * blockBytes, pixels + at * 16, stride);
    if (at == count) return;
    // The last few in a group with copies of one of them.
    std::byte lastPixels[4][SIMD_LANES * 16];
    std::byte lastBlocks[SIMD_LANES * blockBytes];
    for (uint32_t row = 0; row < 4; ++row)
        for (uint32_t i = 0; i < SIMD_LANES; ++i)
            std::memcpy(lastPixels[row] + i * 16, pixels + std::min(at + i, count - 1) * 16 + row * stride,
                        16);
    EncodeGroup<FORMAT>(lastBlocks, lastPixels[0], sizeof lastPixels[0]);
    std::memcpy(blocks + at * blockBytes, lastBlocks, (count - at) * blockBytes);
}

}  // namespace

void ImgDxtEncode(EGrFormat format, std::byte* blocks, const uint32_t* pixels, ptrdiff_t stride,
                  uint32_t count) {
    const auto* from = reinterpret_cast<const std::byte*>(pixels);
    switch (format) {
        case GR_FORMAT_DXT1: return Encode<GR_FORMAT_DXT1>(blocks, from, stride, count);
        case GR_FORMAT_DXT2: return Encode<GR_FORMAT_DXT2>(blocks, from, stride, count);
        case GR_FORMAT_DXT3: return Encode<GR_FORMAT_DXT3>(blocks, from, stride, count);
        case GR_FORMAT_DXT4: return Encode<GR_FORMAT_DXT4>(blocks, from, stride, count);
        case GR_FORMAT_DXT5: return Encode<GR_FORMAT_DXT5>(blocks, from, stride, count);
        case GR_FORMAT_DXTA: return Encode<GR_FORMAT_DXTA>(blocks, from, stride, count);
        case GR_FORMAT_DXTL: return Encode<GR_FORMAT_DXTL>(blocks, from, stride, count);
        case GR_FORMAT_DXTN: return Encode<GR_FORMAT_DXTN>(blocks, from, stride, count);
        default: ASSERT_NO_CASE(format);
    }
}
