#include "Base/Services/Color.h"

#include <algorithm>
#include <cmath>

#include "Base/Rtl/Assert.h"

ColorRgb ColorMixDyes(std::span<const ColorRgb> colors) {
    ASSERT(!colors.empty());
    size_t r = 0, g = 0, b = 0;
    for (const ColorRgb& color : colors) {
        r += 255 - color.r;
        g += 255 - color.g;
        b += 255 - color.b;
    }
    const auto mean = [&](size_t taken) { return static_cast<uint8_t>(255 - taken / colors.size()); };
    return {mean(r), mean(g), mean(b)};
}

ColorRgbF ColorHslToRgb(const ColorHsl& hsl) {
    const float chroma = (1 - std::abs(2 * hsl.lightness - 1)) * hsl.saturation;
    const auto channel = [&](float offset) {
        const float sixth = std::fmod(hsl.hue * 6 + offset, 6.0f);
        const float share = std::clamp(std::abs(sixth - 3) - 1, 0.0f, 1.0f);
        return hsl.lightness + chroma * (share - 0.5f);
    };
    return {channel(0), channel(4), channel(2)};
}

ColorHsl ColorRgbToHsl(const ColorRgbF& rgb) {
    const float high = std::max({rgb.r, rgb.g, rgb.b}), low = std::min({rgb.r, rgb.g, rgb.b});
    const float chroma = high - low, lightness = (high + low) / 2;
    if (chroma <= 0) return {0, 0, lightness};
    const float sixths = high == rgb.r   ? (rgb.g - rgb.b) / chroma + (rgb.g < rgb.b ? 6 : 0)
                         : high == rgb.g ? (rgb.b - rgb.r) / chroma + 2
                                         : (rgb.r - rgb.g) / chroma + 4;
    return {sixths / 6, chroma / (1 - std::abs(2 * lightness - 1)), lightness};
}
