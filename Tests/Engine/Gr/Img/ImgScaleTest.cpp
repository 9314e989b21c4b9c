#include "Engine/Gr/Img/ImgScale.h"

#include <gtest/gtest.h>

#include "Tests/Engine/Gr/Img/ImgTestTools.h"

namespace {

// All sixteen samples at once, in double precision.
uint32_t ScaleSlowly(const ImgConstView& source, Coord2u dims, uint32_t x, uint32_t y, double s) {
    struct Axis {
        int at[4];
        double weights[4];
    };
    const auto calc = [&](uint32_t i, uint32_t to, uint32_t from) {
        const double position = (i + 0.5) * from / to - 0.5;
        const int before = int(std::floor(position + 1e-6));
        const double t = position - before;
        Axis axis;
        for (int k = 0; k < 4; ++k) axis.at[k] = (before - 1 + k + int(from) * 4) % int(from);
        const auto outer = [&](double u) { return -s * u * u * u + 2 * s * u * u - s * u; };
        const auto inner = [&](double u) { return (2 - s) * u * u * u + (s - 3) * u * u + 1; };
        axis.weights[0] = outer(t);
        axis.weights[1] = inner(t);
        axis.weights[2] = inner(1 - t);
        axis.weights[3] = outer(1 - t);
        return axis;
    };
    const Axis across = calc(x, dims.x, source.dims.x), down = calc(y, dims.y, source.dims.y);
    double plain[4]{}, weighted[3]{};
    for (int j = 0; j < 4; ++j)
        for (int k = 0; k < 4; ++k) {
            const uint32_t pixel = GetPixel(source, uint32_t(across.at[k]), uint32_t(down.at[j]));
            const double weight = across.weights[k] * down.weights[j];
            for (uint32_t c = 0; c < 4; ++c) plain[c] += weight * GetChannel(pixel, c);
            for (uint32_t c = 0; c < 3; ++c)
                weighted[c] += weight * GetChannel(pixel, 3) * GetChannel(pixel, c);
        }
    const auto round = [](double v) { return uint32_t(std::floor(std::clamp(v, 0.0, 255.0) + 0.5)); };
    uint32_t result = round(plain[3]) << 24;
    const bool isMixed = result && result >> 24 != 255;
    for (uint32_t c = 0; c < 3; ++c) result |= round(isMixed ? weighted[c] / plain[3] : plain[c]) << c * 8;
    return result;
}

}  // namespace

TEST(ImgScale, ResamplesLikeTheFormula) {
    const Coord2u sizes[] = {{16, 16}, {32, 32}, {8, 8}, {7, 21}, {3, 1}, {1, 1}, {64, 5}};
    for (const bool opaque : {false, true}) {
        CImage source = MakeRandomImage(GR_FORMAT_ARGB8888, {16, 16}, 1);
        for (uint32_t i = 0; i < 256; ++i) {
            const uint32_t pixel = GetPixel(source, i % 16, i / 16);
            SetPixel(source, i % 16, i / 16, opaque ? pixel | 0xFF000000 : pixel);
        }
        for (const Coord2u dims : sizes) {
            // All sharpness values that callers can set.
            for (const float sharpness : {0.0f, 0.5f, 0.13f, 1.0f}) {
                CImage scaled(GR_FORMAT_ARGB8888, dims, 1);
                ImgScale(scaled, source, sharpness);
                for (uint32_t y = 0; y < dims.y; ++y)
                    for (uint32_t x = 0; x < dims.x; ++x) {
                        const uint32_t got = GetPixel(scaled, x, y);
                        const uint32_t want = ScaleSlowly(source, dims, x, y, double(sharpness));
                        for (uint32_t c = 0; c < 4; ++c)
                            ASSERT_NEAR(GetChannel(got, c), GetChannel(want, c), 1)
                                << dims.x << " x " << dims.y << " at " << sharpness << ": " << x << ", " << y;
                    }
            }
        }
    }
}

TEST(ImgScale, HalvesToPlainMeans) {
    CImage source = MakeRandomImage(GR_FORMAT_ARGB8888, {64, 64}, 1), half(GR_FORMAT_ARGB8888, {32, 32}, 1);
    for (uint32_t i = 0; i < 64 * 64; ++i)
        SetPixel(source, i % 64, i / 64, GetPixel(source, i % 64, i / 64) | 0xFF000000);
    ImgScale(half, source, 0);
    for (uint32_t i = 0; i < 32 * 32; ++i) {
        const uint32_t x = i % 32 * 2, y = i / 32 * 2;
        for (uint32_t c = 0; c < 4; ++c) {
            const int sum =
                GetChannel(GetPixel(source, x, y), c) + GetChannel(GetPixel(source, x + 1, y), c) +
                GetChannel(GetPixel(source, x, y + 1), c) + GetChannel(GetPixel(source, x + 1, y + 1), c);
            ASSERT_EQ(GetChannel(GetPixel(half, i % 32, i / 32), c), (sum + 2) / 4);
        }
    }
}
