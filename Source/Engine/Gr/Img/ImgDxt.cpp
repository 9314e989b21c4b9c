#include "Engine/Gr/Img/ImgDxt.h"

#include <utility>

#include "Engine/Gr/Img/ImgPrec.h"

std::array<uint32_t, 4> ImgDxtGetColors(const ImgDxtColor& block) {
    const uint32_t color0 = ImgFmtConvertPixel(GR_FORMAT_ARGB8888, GR_FORMAT_RGB565, block.endpoint0);
    const uint32_t color1 = ImgFmtConvertPixel(GR_FORMAT_ARGB8888, GR_FORMAT_RGB565, block.endpoint1);
    // The channels lie 8 bits apart, which is too close to mix them all at once.
    const auto mix = [&](uint32_t weight0, uint32_t weight1) {
        uint32_t mixed = 0xFF000000;
        for (uint32_t shift = 0; shift < 24; shift += 8) {
            const uint32_t sum = weight0 * (color0 >> shift & 0xFF) + weight1 * (color1 >> shift & 0xFF) + 1;
            mixed |= sum / (weight0 + weight1) << shift;
        }
        return mixed;
    };
    if (block.HasFourColors()) return {color0, color1, mix(2, 1), mix(1, 2)};
    const uint32_t middle = mix(1, 1);
    return {color0, color1, middle, middle & 0xFFFFFF};
}

std::array<uint8_t, 8> ImgDxtGetAlphas(uint8_t alpha0, uint8_t alpha1) {
    std::array<uint8_t, 8> alphas{alpha0, alpha1};
    const uint32_t steps = alpha0 > alpha1 ? 7 : 5;
    for (uint32_t i = 2; i <= steps; ++i)
        alphas[i] = static_cast<uint8_t>(((steps + 1 - i) * alpha0 + (i - 1) * alpha1 + steps / 2) / steps);
    if (steps == 5) alphas[7] = 255;
    return alphas;
}

ImgDxtColor ImgDxtEncodeColor(uint32_t color, bool allowThreeColors) {
    // Each channel lies between two values of an endpoint; `position` says where, in twelfths. The endpoints
    // take these values so that the colour is at the same position between them in every channel, as far as
    // that goes.
    struct Channel {
        uint32_t bits, shift;  // in an endpoint
        uint32_t value;
    };
    const Channel channels[] = {{5, 0, color & 0xFF}, {6, 5, color >> 8 & 0xFF}, {5, 11, color >> 16 & 0xFF}};
    uint32_t a = 0, b = 0;
    uint32_t sum = 0, count = 0;
    for (const Channel& channel : channels) {
        const uint32_t lower = (channel.value - (channel.value >> channel.bits)) >> (8 - channel.bits);
        const uint32_t below = ImgPrecWiden(8, channel.bits, lower);
        const uint32_t above = ImgPrecWiden(8, channel.bits, lower + 1);
        const uint32_t position = (channel.value - below) * 12 / (above - below);
        const bool aIsUpper = position >= 6;
        const bool bIsUpper = position >= 10 || (position >= 2 && position <= 5);
        a |= (lower + aIsUpper) << channel.shift;
        b |= (lower + bIsUpper) << channel.shift;
        if (aIsUpper != bIsUpper) {
            sum += aIsUpper ? 12 - position : position;
            ++count;
        }
    }
    uint32_t position = count ? (sum + count / 2) / count : 0;
    const bool threeColors = allowThreeColors && (!count || position == 5 || position == 6);
    if (!count && !threeColors) {
        // Equal endpoints would mean the three-colour mode. The colour stays at one of them.
        if (b == 0xFFFF) {
            a = 0xFFFE;
            position = 12;
        } else {
            ++b;
        }
    }
    if (threeColors ? a > b : a < b) {
        std::swap(a, b);
        position = 12 - position;
    }
    const uint32_t index = threeColors ? 2 : position <= 1 ? 0 : position <= 5 ? 2 : position <= 9 ? 3 : 1;
    return {static_cast<uint16_t>(a), static_cast<uint16_t>(b), index * 0x55555555};
}
