#include <algorithm>

#include "Engine/Gr/Img/ImgAlpha.h"
#include "Engine/Gr/Img/ImgDxt.h"
#include "Engine/Gr/Img/ImgDxtFit.h"
#include "Engine/Gr/Img/ImgPrec.h"

namespace {

constexpr uint32_t PIXELS = 16;

// Eight blocks at once. Lane i holds the block s_blockOfLane[i], which saves exchanging the registers'
// halves.
constexpr uint8_t s_blockOfLane[IMG_LANES] = {0, 2, 4, 6, 1, 3, 5, 7};
struct Group {
    alignas(64) uint32_t pixels[PIXELS][IMG_LANES];

    IMG_INLINE ImgInts Get(uint32_t pixel, uint32_t shift) const {
        ImgInts values;
        std::memcpy(&values, pixels[pixel], sizeof values);
        return values >> shift & 0xFF;
    }
    template <class Change>
    IMG_INLINE void ForEachPixel(Change&& change) {
        for (uint32_t* p = &pixels[0][0]; p < &pixels[0][0] + PIXELS * IMG_LANES; ++p) *p = change(*p);
    }
};

// One half of eight blocks, as two words each.
using Half = ImgInts[2];

IMG_INLINE void Gather(Group& group, const std::byte* pixels, ptrdiff_t stride) {
    for (uint32_t row = 0; row < 4; ++row) {
        ImgInts from[4];
        std::memcpy(from, pixels + row * stride, sizeof from);
        const auto low = [](const ImgInts& a, const ImgInts& b) {
            return __builtin_shufflevector(a, b, 0, 8, 1, 9, 4, 12, 5, 13);
        };
        const auto high = [](const ImgInts& a, const ImgInts& b) {
            return __builtin_shufflevector(a, b, 2, 10, 3, 11, 6, 14, 7, 15);
        };
        const ImgInts low0 = low(from[0], from[1]), low1 = low(from[2], from[3]);
        const ImgInts high0 = high(from[0], from[1]), high1 = high(from[2], from[3]);
        const ImgInts columns[4] = {
            __builtin_shufflevector(low0, low1, 0, 1, 8, 9, 4, 5, 12, 13),
            __builtin_shufflevector(low0, low1, 2, 3, 10, 11, 6, 7, 14, 15),
            __builtin_shufflevector(high0, high1, 0, 1, 8, 9, 4, 5, 12, 13),
            __builtin_shufflevector(high0, high1, 2, 3, 10, 11, 6, 7, 14, 15),
        };
        std::memcpy(group.pixels[row * 4], columns, sizeof columns);
    }
}

// Both alpha encoders leave the alphas that will be decoded in the pixels.
IMG_INLINE void EncodeExplicitAlpha(Group& group, Half& half) {
    for (uint32_t i = 0; i < PIXELS; ++i) {
        const ImgInts value = (group.Get(i, 24) * 15 + 128) * 32897 >> 23;  // / 255
        half[i / 8] |= value << i % 8 * 4;
    }
    group.ForEachPixel([](uint32_t pixel) {
        const uint32_t value = ((pixel >> 24) * 15 + 128) * 32897 >> 23;
        return (pixel & 0xFFFFFF) | value * 17 << 24;
    });
}

IMG_INLINE void EncodeInterpolatedAlpha(Group& group, Half& half) {
    ImgInts lowest = ImgInts{} + 255, highest{};
    // Without 0 and 255, which the six-value mode has anyway.
    ImgInts lowestInside = lowest, highestInside{};
    for (uint32_t i = 0; i < PIXELS; ++i) {
        const ImgInts alpha = group.Get(i, 24);
        lowest = ImgMin(lowest, alpha);
        highest = ImgMax(highest, alpha);
        lowestInside = ImgMin(lowestInside, alpha == 0 ? lowestInside : alpha);
        highestInside = ImgMax(highestInside, alpha == 255 ? highestInside : alpha);
    }
    const ImgInts eight =
        (lowestInside < highestInside) & ((highestInside - lowestInside) * 7 >= (highest - lowest) * 5);
    const ImgInts bottom = eight ? lowest : ImgMin(lowestInside, ImgInts{} + 254);
    const ImgInts top = eight ? highest : ImgMax(bottom + 1, highestInside);
    const ImgInts range = top - bottom;
    const ImgInts steps = eight ? ImgInts{} + 7 : ImgInts{} + 5;
    const ImgInts halfStep = (eight ? range * 4682 : range * 6554) >> 16;  // / 14 or / 10
    const ImgFloats perRange = 1.0f / ImgToFloats(range);

    ImgInts packed[2]{};
    for (uint32_t i = PIXELS; i-- > 0;) {
        const ImgInts alpha = group.Get(i, 24);
        const ImgInts outside = ~eight & ((alpha == 0) | (alpha == 255));
        const ImgInts offset = outside ? ImgInts{} : halfStep + alpha - bottom;
        const ImgInts step = ImgToInts((ImgToFloats(offset * steps) + 0.5f) * perRange);
        // The eight values go from the top (index 0) down to the bottom (1), the six from the bottom up.
        const ImgInts fromStart = eight ? steps - step : step;
        ImgInts index = fromStart == 0 ? ImgInts{} : fromStart == steps ? ImgInts{} + 1 : fromStart + 1;
        index = outside ? (alpha == 0 ? ImgInts{} + 6 : ImgInts{} + 7) : index;
        packed[i / 8] = packed[i / 8] << 3 | index;

        const ImgInts sum = top * step + bottom * (steps - step) + (steps >> 1);
        const ImgInts decoded = outside ? alpha : sum * (eight ? ImgInts{} + 9363 : ImgInts{} + 13108) >> 16;
        ImgInts pixels;
        std::memcpy(&pixels, group.pixels[i], sizeof pixels);
        pixels = (pixels & 0xFFFFFF) | decoded << 24;
        std::memcpy(group.pixels[i], &pixels, sizeof pixels);
    }
    const ImgInts alpha0 = eight ? top : bottom, alpha1 = eight ? bottom : top;
    half[0] = alpha0 | alpha1 << 8 | packed[0] << 16;
    half[1] = (packed[0] >> 16 & 0xFF) | packed[1] << 8;
}

// A function of its own, since it is too large to be part of every format's.
template <bool HOLES>
IMG_KERNEL void EncodeColors(const Group& group, Half& half) {
    ImgFloats colors[3][PIXELS], counts[PIXELS];
    for (uint32_t i = 0; i < PIXELS; ++i) {
        for (uint32_t c = 0; c < 3; ++c) colors[c][i] = ImgToFloats(group.Get(i, c * 8));
        if constexpr (HOLES) {
            counts[i] = ImgToFloats(group.Get(i, 24) >> 7);
            for (uint32_t c = 0; c < 3; ++c) colors[c][i] *= counts[i];
        }
    }
    const ImgDxtFitted fitted = ImgDxtFitter<HOLES>(colors, counts).Fit();
    half[0] = fitted.endpoints;
    half[1] = fitted.indices;
}

// Blocks whose transparent pixels lie inside their colour half.
IMG_INLINE void EncodeColorsAndHoles(const Group& group, Half& half) {
    ImgInts holes{};
    for (uint32_t i = 0; i < PIXELS; ++i) holes |= (group.Get(i, 24) >> 7 ^ 1) * 3 << 2 * i;
    EncodeColors<true>(group, half);
    half[1] |= holes;
    for (uint32_t lane = 0; lane < IMG_LANES; ++lane) {
        if (holes[lane] != -1) continue;
        // Nothing to see: the hidden colour stays near, for those who look at it all the same.
        const uint32_t color = group.pixels[0][lane];
        const uint32_t near = ImgPrecNarrow(5, 8, color >> 16 & 0xFF) << 11 |
                              ImgPrecNarrow(6, 8, color >> 8 & 0xFF) << 5 | ImgPrecNarrow(5, 8, color & 0xFF);
        const uint32_t upper = std::max(near, 1u);
        half[0][lane] = static_cast<int32_t>((upper - 1) | upper << 16);
    }
}

IMG_INLINE void Store(std::byte* blocks, uint32_t blockBytes, const Half& half) {
    for (uint32_t lane = 0; lane < IMG_LANES; ++lane) {
        const int32_t words[2] = {half[0][lane], half[1][lane]};
        std::memcpy(blocks + s_blockOfLane[lane] * blockBytes, words, sizeof words);
    }
}

template <EGrFormat FORMAT>
IMG_INLINE void EncodeGroup(std::byte* blocks, const std::byte* pixels, ptrdiff_t stride) {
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
IMG_KERNEL void Encode(std::byte* blocks, const std::byte* pixels, ptrdiff_t stride, uint32_t count) {
    constexpr uint32_t blockBytes = ImgDxtGetBlockBytes(FORMAT);
    uint32_t at = 0;
    for (; count - at >= IMG_LANES; at += IMG_LANES)
        EncodeGroup<FORMAT>(blocks + at * blockBytes, pixels + at * 16, stride);
    if (at == count) return;
    // The last few in a group with copies of one of them.
    std::byte lastPixels[4][IMG_LANES * 16];
    std::byte lastBlocks[IMG_LANES * blockBytes];
    for (uint32_t row = 0; row < 4; ++row)
        for (uint32_t i = 0; i < IMG_LANES; ++i)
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
