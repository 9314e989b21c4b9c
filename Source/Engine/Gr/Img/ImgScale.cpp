#include "Engine/Gr/Img/ImgScale.h"

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Math.h"
#include "Base/Rtl/Simd.h"

namespace {

// Blue, green, red and alpha.
typedef float Pixel __attribute__((vector_size(16)));

constexpr uint32_t TAPS = 4;

// The four samples around a position of the result, along one axis.
struct Taps {
    uint32_t at[TAPS];
    float weights[TAPS];
};

// Cubic convolution: the weights add up to 1, and a larger sharpness makes the outer ones more negative.
TArray<Taps> CalcTaps(uint32_t destSize, uint32_t sourceSize, float sharpness) {
    TArray<Taps> all;
    all.SetCountRaw(destSize);
    const float s = sharpness;
    const float perDest = 1.0f / static_cast<float>(destSize);
    for (uint32_t i = 0; i < destSize; ++i) {
        const float position =
            (static_cast<float>(i) + 0.5f) * static_cast<float>(sourceSize) * perDest - 0.5f;
        const int32_t before = MathFloorToInt(position);
        const float t = position - static_cast<float>(before);
        const float t2 = t * t, t3 = t2 * t;
        Taps& taps = all[i];
        taps.weights[0] = -s * t3 + 2 * s * t2 - s * t;
        taps.weights[1] = (2 - s) * t3 + (s - 3) * t2 + 1;
        taps.weights[2] = (s - 2) * t3 + (3 - 2 * s) * t2 + s * t;
        taps.weights[3] = s * t3 - s * t2;
        const auto size = static_cast<int32_t>(sourceSize);
        for (int32_t tap = 0; tap < static_cast<int32_t>(TAPS); ++tap)
            taps.at[tap] = static_cast<uint32_t>(((before - 1 + tap) % size + size) % size);
    }
    return all;
}

SIMD_INLINE Pixel LoadPixel(const std::byte* pixel) {
    int32_t bits;
    std::memcpy(&bits, pixel, sizeof bits);
    return _mm_cvtepi32_ps(_mm_cvtepu8_epi32(_mm_cvtsi32_si128(bits)));
}

// Rounds halves up, which adding ½ and cutting off doesn't get right just below them.
SIMD_INLINE __m128i Round(const Pixel& value) {
    const Pixel inRange = _mm_min_ps(_mm_max_ps(value, _mm_setzero_ps()), _mm_set1_ps(255));
    const __m128i whole = _mm_cvttps_epi32(inRange);
    const __m128 fraction = inRange - Pixel(_mm_cvtepi32_ps(whole));
    return _mm_sub_epi32(whole, _mm_castps_si128(_mm_cmpge_ps(fraction, _mm_set1_ps(0.5f))));
}

// Source columns, each summed up over the rows that one row of the result looks at. The weighted ones are
// multiplied by their alpha, which itself stands in the last channel.
struct Columns {
    TArray<Pixel> plain, weighted;
    bool opaque;
};

SIMD_KERNEL void SumRows(const ImgConstView& source, const Taps& rows, Columns& columns) {
    const size_t width = source.dims.x;
    const std::byte* from[TAPS];
    for (uint32_t tap = 0; tap < TAPS; ++tap)
        from[tap] = source.bits[0] + static_cast<ptrdiff_t>(rows.at[tap]) * source.strides[0];

    uint32_t all = ~0u;
    for (uint32_t tap = 0; tap < TAPS; ++tap)
        for (size_t x = 0; x < width; ++x) {
            uint32_t pixel;
            std::memcpy(&pixel, from[tap] + x * 4, 4);
            all &= pixel;
        }
    columns.opaque = all >> 24 == 255;

    Pixel* plain = columns.plain.data();
    Pixel* weighted = columns.weighted.data();
    for (size_t x = 0; x < width; ++x) {
        Pixel sum{}, weightedSum{};
        for (uint32_t tap = 0; tap < TAPS; ++tap) {
            const Pixel pixel = LoadPixel(from[tap] + x * 4) * rows.weights[tap];
            sum += pixel;
            if (columns.opaque) continue;
            const Pixel color = _mm_blend_ps(LoadPixel(from[tap] + x * 4), _mm_set1_ps(1), 8);
            weightedSum += color * Pixel(_mm_shuffle_ps(pixel, pixel, 0xFF));
        }
        plain[x] = sum;
        if (!columns.opaque) weighted[x] = weightedSum;
    }
}

SIMD_KERNEL void SumColumns(std::byte* dest, const Columns& columns, const TArray<Taps>& allTaps) {
    const Pixel* plain = columns.plain.data();
    const Pixel* weighted = columns.weighted.data();
    const size_t width = allTaps.Count();
    for (size_t x = 0; x < width; ++x) {
        const Taps& taps = allTaps.data()[x];
        Pixel sum{};
        for (uint32_t tap = 0; tap < TAPS; ++tap) sum += plain[taps.at[tap]] * taps.weights[tap];
        __m128i result = Round(sum);
        const int alpha = _mm_extract_epi32(result, 3);
        if (!columns.opaque && alpha != 0 && alpha != 255) {
            Pixel weightedSum{};
            for (uint32_t tap = 0; tap < TAPS; ++tap)
                weightedSum += weighted[taps.at[tap]] * taps.weights[tap];
            const __m128i color = Round(weightedSum / Pixel(_mm_shuffle_ps(sum, sum, 0xFF)));
            result = _mm_blend_epi16(color, result, 0xC0);
        }
        const __m128i words = _mm_packus_epi32(result, result);
        const int32_t bits = _mm_cvtsi128_si32(_mm_packus_epi16(words, words));
        std::memcpy(dest + x * 4, &bits, sizeof bits);
    }
}

}  // namespace

void ImgScale(const ImgView& dest, const ImgConstView& source, float sharpness) {
    ASSERT(dest.format == GR_FORMAT_ARGB8888 && source.format == GR_FORMAT_ARGB8888);
    ASSERT(ImgDimsAreValid(dest.dims) && ImgDimsAreValid(source.dims));
    const TArray<Taps> rows = CalcTaps(dest.dims.y, source.dims.y, sharpness);
    const TArray<Taps> taps = CalcTaps(dest.dims.x, source.dims.x, sharpness);
    Columns columns;
    columns.plain.SetCountRaw(source.dims.x);
    columns.weighted.SetCountRaw(source.dims.x);
    for (uint32_t y = 0; y < dest.dims.y; ++y) {
        SumRows(source, rows[y], columns);
        SumColumns(dest.bits[0] + static_cast<ptrdiff_t>(y) * dest.strides[0], columns, taps);
    }
}
