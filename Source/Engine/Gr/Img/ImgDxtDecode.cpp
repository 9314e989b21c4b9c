#include <algorithm>
#include <cstring>

#include "Engine/Gr/Img/ImgAlpha.h"
#include "Engine/Gr/Img/ImgDxt.h"

namespace {

enum EAlphaHalf { NO_ALPHA_HALF, EXPLICIT_ALPHA, INTERPOLATED_ALPHA };

// For a byte with four colour indices: the shuffle that picks their pixels from the palette.
alignas(64) constexpr auto s_colorShuffles = [] {
    std::array<std::array<uint8_t, 16>, 256> shuffles{};
    for (uint32_t indices = 0; indices < 256; ++indices)
        for (uint32_t i = 0; i < 16; ++i)
            shuffles[indices][i] = static_cast<uint8_t>((indices >> (i / 4 * 2) & 3) * 4 + i % 4);
    return shuffles;
}();

// How an interpolated half makes its eight alphas: (weights · (alpha0, alpha1) + bias) · reciprocal / 65536.
struct AlphaMix {
    std::array<uint8_t, 16> weights;
    std::array<uint16_t, 8> bias;
    uint16_t reciprocal;
};
alignas(16) constexpr AlphaMix s_alphaMixes[2] = {
    {{5, 0, 0, 5, 4, 1, 3, 2, 2, 3, 1, 4, 0, 0, 0, 0}, {2, 2, 2, 2, 2, 2, 2, 255 * 5}, 65536 / 5 + 1},
    {{7, 0, 0, 7, 6, 1, 5, 2, 4, 3, 3, 4, 2, 5, 1, 6}, {3, 3, 3, 3, 3, 3, 3, 3}, 65536 / 7 + 1},
};

template <class T>
SIMD_INLINE __m128i Load(const T* from) {
    return _mm_loadu_si128(reinterpret_cast<const __m128i*>(from));
}

SIMD_INLINE __m128i DecodeExplicitAlpha(const std::byte* half) {
    const __m128i pairs = _mm_loadl_epi64(reinterpret_cast<const __m128i*>(half));
    const __m128i nibble = _mm_set1_epi8(15);
    const __m128i low = _mm_and_si128(pairs, nibble);
    const __m128i high = _mm_and_si128(_mm_srli_epi16(pairs, 4), nibble);
    const __m128i alphas = _mm_unpacklo_epi8(low, high);
    return _mm_or_si128(alphas, _mm_slli_epi16(alphas, 4));
}

SIMD_INLINE __m128i DecodeInterpolatedAlpha(const std::byte* half) {
    const __m128i bytes = _mm_loadl_epi64(reinterpret_cast<const __m128i*>(half));
    const AlphaMix& mix = s_alphaMixes[half[0] > half[1]];
    const __m128i ends = _mm_shuffle_epi8(bytes, _mm_set1_epi16(0x0100));
    __m128i palette = _mm_add_epi16(_mm_maddubs_epi16(ends, Load(&mix.weights)), Load(&mix.bias));
    palette = _mm_mulhi_epu16(palette, _mm_set1_epi16(static_cast<int16_t>(mix.reciprocal)));
    palette = _mm_packus_epi16(palette, palette);

    // Index i starts at bit 3i. Each goes into a 16-bit lane with the two bytes that it may lie in, and moves
    // to the lane's top.
    const __m128i first =
        _mm_shuffle_epi8(bytes, _mm_setr_epi8(2, 3, 2, 3, 2, 3, 3, 4, 3, 4, 3, 4, 4, 5, 4, 5));
    const __m128i second =
        _mm_shuffle_epi8(bytes, _mm_setr_epi8(5, 6, 5, 6, 5, 6, 6, 7, 6, 7, 6, 7, 7, 8, 7, 8));
    const __m128i toTop = _mm_setr_epi16(1 << 13, 1 << 10, 1 << 7, 1 << 12, 1 << 9, 1 << 6, 1 << 11, 1 << 8);
    const __m128i indices = _mm_packus_epi16(_mm_srli_epi16(_mm_mullo_epi16(first, toTop), 13),
                                             _mm_srli_epi16(_mm_mullo_epi16(second, toTop), 13));
    return _mm_shuffle_epi8(palette, indices);
}

// The palettes of four colour halves, each as four ARGB pixels. With an alpha half their alpha is 0, to be
// filled.
template <bool WITH_ALPHA_HALF>
SIMD_INLINE void CalcPalettes(__m128i endpoints, __m128i (&palettes)[4]) {
    // All 16-bit lanes hold an endpoint: 0 and 1 of the first block, of the second, and so on.
    const auto widen5 = [](__m128i v) { return _mm_or_si128(_mm_slli_epi16(v, 3), _mm_srli_epi16(v, 2)); };
    const __m128i five = _mm_set1_epi16(31);
    const __m128i green6 = _mm_and_si128(_mm_srli_epi16(endpoints, 5), _mm_set1_epi16(63));
    const __m128i red = widen5(_mm_srli_epi16(endpoints, 11));
    const __m128i green = _mm_or_si128(_mm_slli_epi16(green6, 2), _mm_srli_epi16(green6, 4));
    const __m128i blue = widen5(_mm_and_si128(endpoints, five));

    const __m128i exchange = _mm_setr_epi8(2, 3, 0, 1, 6, 7, 4, 5, 10, 11, 8, 9, 14, 15, 12, 13);
    const __m128i exchanged = _mm_shuffle_epi8(endpoints, exchange);
    const __m128i notAbove = _mm_cmpeq_epi16(_mm_min_epu16(endpoints, exchanged), endpoints);
    const __m128i threeColors = _mm_srai_epi32(_mm_slli_epi32(notAbove, 16), 16);

    const auto mix = [&](__m128i v) {
        const __m128i other = _mm_shuffle_epi8(v, exchange);
        const __m128i sum = _mm_add_epi16(_mm_add_epi16(v, v), _mm_add_epi16(other, _mm_set1_epi16(1)));
        const __m128i third = _mm_mulhi_epu16(sum, _mm_set1_epi16(65536 / 3 + 1));
        return _mm_blendv_epi8(third, _mm_avg_epu16(v, other), threeColors);
    };
    __m128i opaque = _mm_setzero_si128(), mixedAlpha = opaque;
    if constexpr (!WITH_ALPHA_HALF) {
        opaque = _mm_set1_epi16(static_cast<int16_t>(0xFF00));
        // Index 3, the second lane of a block, is transparent in the three-colour mode.
        mixedAlpha = _mm_andnot_si128(_mm_slli_epi32(threeColors, 16), opaque);
    }
    const __m128i greenBlue = _mm_or_si128(_mm_slli_epi16(green, 8), blue);
    const __m128i alphaRed = _mm_or_si128(opaque, red);
    const __m128i mixedGreenBlue = _mm_or_si128(_mm_slli_epi16(mix(green), 8), mix(blue));
    const __m128i mixedAlphaRed = _mm_or_si128(mixedAlpha, mix(red));

    const __m128i ends01 = _mm_unpacklo_epi16(greenBlue, alphaRed);
    const __m128i ends23 = _mm_unpackhi_epi16(greenBlue, alphaRed);
    const __m128i mixed01 = _mm_unpacklo_epi16(mixedGreenBlue, mixedAlphaRed);
    const __m128i mixed23 = _mm_unpackhi_epi16(mixedGreenBlue, mixedAlphaRed);
    palettes[0] = _mm_unpacklo_epi64(ends01, mixed01);
    palettes[1] = _mm_unpackhi_epi64(ends01, mixed01);
    palettes[2] = _mm_unpacklo_epi64(ends23, mixed23);
    palettes[3] = _mm_unpackhi_epi64(ends23, mixed23);
}

SIMD_INLINE void StoreRow(std::byte* pixels, __m128i row) {
    _mm_storeu_si128(reinterpret_cast<__m128i*>(pixels), row);
}

// Puts the alphas of a row of four pixels into their highest bytes.
SIMD_INLINE __m128i SpreadAlphas(__m128i alphas, int row) {
    const auto first = static_cast<char>(row * 4);
    return _mm_shuffle_epi8(alphas, _mm_setr_epi8(-1, -1, -1, first, -1, -1, -1, first + 1, -1, -1, -1,
                                                  first + 2, -1, -1, -1, first + 3));
}

// Colour and alpha as the halves of four blocks hold them.
template <EAlphaHalf ALPHA>
SIMD_INLINE void DecodeFour(std::byte* pixels, ptrdiff_t stride, const std::byte* blocks) {
    constexpr bool withAlphaHalf = ALPHA != NO_ALPHA_HALF;
    constexpr uint32_t blockBytes = withAlphaHalf ? 16 : 8;
    __m128i endpoints;
    if constexpr (withAlphaHalf) {
        const __m128i first = _mm_unpackhi_epi32(Load(blocks), Load(blocks + 16));
        const __m128i second = _mm_unpackhi_epi32(Load(blocks + 32), Load(blocks + 48));
        endpoints = _mm_unpacklo_epi64(first, second);
    } else {
        const __m128 first = _mm_castsi128_ps(Load(blocks)), second = _mm_castsi128_ps(Load(blocks + 16));
        endpoints = _mm_castps_si128(_mm_shuffle_ps(first, second, _MM_SHUFFLE(2, 0, 2, 0)));
    }
    __m128i palettes[4];
    CalcPalettes<withAlphaHalf>(endpoints, palettes);

    for (uint32_t i = 0; i < 4; ++i) {
        const std::byte* block = blocks + i * blockBytes;
        __m128i alphas = _mm_setzero_si128();
        if constexpr (ALPHA == EXPLICIT_ALPHA) alphas = DecodeExplicitAlpha(block);
        if constexpr (ALPHA == INTERPOLATED_ALPHA) alphas = DecodeInterpolatedAlpha(block);
        for (int row = 0; row < 4; ++row) {
            const auto indices = static_cast<uint8_t>(block[blockBytes - 4 + row]);
            __m128i colors = _mm_shuffle_epi8(palettes[i], Load(&s_colorShuffles[indices]));
            if constexpr (withAlphaHalf) colors = _mm_or_si128(colors, SpreadAlphas(alphas, row));
            StoreRow(pixels + i * 16 + row * stride, colors);
        }
    }
}

template <EAlphaHalf ALPHA>
SIMD_KERNEL void DecodeHalves(std::byte* pixels, ptrdiff_t stride, const std::byte* blocks, uint32_t count) {
    constexpr uint32_t blockBytes = ALPHA != NO_ALPHA_HALF ? 16 : 8;
    for (; count >= 4; count -= 4) {
        DecodeFour<ALPHA>(pixels, stride, blocks);
        pixels += 4 * 16;
        blocks += 4 * blockBytes;
    }
    if (!count) return;
    std::byte lastBlocks[4 * blockBytes]{}, lastPixels[4][4 * 16];
    std::memcpy(lastBlocks, blocks, count * blockBytes);
    DecodeFour<ALPHA>(lastPixels[0], sizeof lastPixels[0], lastBlocks);
    for (uint32_t row = 0; row < 4; ++row) std::memcpy(pixels + row * stride, lastPixels[row], count * 16);
}

SIMD_KERNEL void DecodeAlphaAlone(std::byte* pixels, ptrdiff_t stride, const std::byte* blocks,
                                  uint32_t count) {
    for (uint32_t at = 0; at < count; ++at) {
        const __m128i alphas = DecodeInterpolatedAlpha(blocks + at * 8);
        for (int row = 0; row < 4; ++row)
            StoreRow(pixels + at * 16 + row * stride,
                     _mm_or_si128(_mm_set1_epi32(0xFFFFFF), SpreadAlphas(alphas, row)));
    }
}

// What the alpha half means for the colour, pixel by pixel.
SIMD_KERNEL void Unpremultiply(uint32_t* pixels, uint32_t count) {
    for (uint32_t i = 0; i < count; ++i) pixels[i] = ImgAlphaUnpremultiply(pixels[i]);
}
SIMD_KERNEL void ApplyBrightness(uint32_t* pixels, uint32_t count) {
    for (uint32_t i = 0; i < count; ++i) pixels[i] = ImgAlphaPremultiply(pixels[i]) | 0xFF000000;
}
SIMD_KERNEL void MoveAlphaToRed(uint32_t* pixels, uint32_t count) {
    for (uint32_t i = 0; i < count; ++i)
        pixels[i] = 0xFF000000 | (pixels[i] >> 8 & 0xFF0000) | (pixels[i] & 0xFFFF);
}

}  // namespace

void ImgDxtDecode(EGrFormat format, uint32_t* pixels, ptrdiff_t stride, const std::byte* blocks,
                  uint32_t count) {
    void (*decode)(std::byte*, ptrdiff_t, const std::byte*, uint32_t) = nullptr;
    void (*finish)(uint32_t*, uint32_t) = nullptr;
    switch (format) {
        case GR_FORMAT_DXT1: decode = DecodeHalves<NO_ALPHA_HALF>; break;
        case GR_FORMAT_DXT2: finish = Unpremultiply; [[fallthrough]];
        case GR_FORMAT_DXT3: decode = DecodeHalves<EXPLICIT_ALPHA>; break;
        case GR_FORMAT_DXT4: finish = Unpremultiply; [[fallthrough]];
        case GR_FORMAT_DXT5: decode = DecodeHalves<INTERPOLATED_ALPHA>; break;
        case GR_FORMAT_DXTA: decode = DecodeAlphaAlone; break;
        case GR_FORMAT_DXTL:
            decode = DecodeHalves<INTERPOLATED_ALPHA>;
            finish = ApplyBrightness;
            break;
        case GR_FORMAT_DXTN:
            decode = DecodeHalves<INTERPOLATED_ALPHA>;
            finish = MoveAlphaToRed;
            break;
        default: ASSERT_NO_CASE(format);
    }
    auto* to = reinterpret_cast<std::byte*>(pixels);
    if (!finish) return decode(to, stride, blocks, count);
    // In parts that stay in the first-level cache until they are finished.
    constexpr uint32_t PART = 64;
    for (uint32_t at = 0; at < count; at += PART) {
        const uint32_t part = std::min(count - at, PART);
        decode(to + at * 16, stride, blocks + at * ImgDxtGetBlockBytes(format), part);
        for (uint32_t row = 0; row < 4; ++row)
            finish(reinterpret_cast<uint32_t*>(to + at * 16 + row * stride), part * 4);
    }
}
