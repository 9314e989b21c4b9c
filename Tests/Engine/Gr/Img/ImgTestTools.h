// Small images and plain arithmetic that the image library's tests share.
#pragma once

#include <cmath>
#include <cstring>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Random.h"
#include "Engine/Gr/Img/Image.h"

inline void FillRandom(std::span<std::byte> bytes, uint32_t seed) {
    CRandom random(seed);
    for (std::byte& byte : bytes) byte = static_cast<std::byte>(random.GetUnsigned() >> 12);
}
inline CImage MakeRandomImage(EGrFormat format, Coord2u dims, uint32_t levels = 0, uint32_t seed = 1) {
    CImage image(format, dims, levels);
    for (uint32_t level = 0; level < image.GetLevels(); ++level)
        FillRandom(image.GetBits(level), seed + level);
    return image;
}

// A picture with what real ones have: soft gradients, grain and hard edges.
inline CImage MakePicture(Coord2u dims) {
    CImage image(GR_FORMAT_ARGB8888, dims, 1);
    CRandom random(7);
    std::byte* to = image.GetBits().data();
    for (uint32_t y = 0; y < dims.y; ++y) {
        for (uint32_t x = 0; x < dims.x; ++x) {
            const float u = static_cast<float>(x) / static_cast<float>(dims.x);
            const float v = static_cast<float>(y) / static_cast<float>(dims.y);
            const bool inside =
                (u - 0.5f) * (u - 0.5f) + (v - 0.6f) * (v - 0.6f) < 0.05f + 0.01f * std::sin(u * 40);
            const float grain = static_cast<float>(random.GetRange(-6, 6)) * v;
            const float colors[3] = {200 - 120 * v, 90 + 120 * u * v, 60 + 150 * u};
            for (uint32_t c = 0; c < 3; ++c) {
                const float value =
                    (inside ? 250 - colors[2 - c] : colors[c]) + grain * (inside ? 3.0f : 1.0f);
                *to++ = static_cast<std::byte>(std::min(std::max(value, 0.0f), 255.0f));
            }
            *to++ = std::byte{255};
        }
    }
    return image;
}

inline uint32_t GetPixel(const ImgConstView& image, uint32_t x, uint32_t y, uint32_t level = 0) {
    const uint32_t bytes = ImgFmtGetBits(image.format) / 8;
    uint32_t pixel = 0;
    std::memcpy(&pixel, image.bits[level] + static_cast<ptrdiff_t>(y) * image.strides[level] + x * bytes,
                bytes);
    return pixel;
}
inline void SetPixel(const ImgView& image, uint32_t x, uint32_t y, uint32_t pixel, uint32_t level = 0) {
    const uint32_t bytes = ImgFmtGetBits(image.format) / 8;
    std::memcpy(image.bits[level] + static_cast<ptrdiff_t>(y) * image.strides[level] + x * bytes, &pixel,
                bytes);
}

// Blue, green, red and alpha of an ARGB 8888 pixel.
inline int GetChannel(uint32_t argb, uint32_t channel) {
    return static_cast<int>(argb >> channel * 8 & 0xFF);
}

// What a blend in sixteen levels makes of one channel.
inline int BlendChannel(int source, int dest, int level) {
    const auto share = [](int value, int part) {
        return part < 8 ? (value * part + 8) / 15 : value - (value * (15 - part) + 8) / 15;
    };
    return share(source, level) + share(dest, 15 - level);
}
