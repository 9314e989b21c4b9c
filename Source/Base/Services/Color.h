// Colours as the game mixes and chooses them.
#pragma once

#include <cstdint>
#include <span>

struct ColorRgb {
    uint8_t r, g, b;

    bool operator==(const ColorRgb&) const = default;
};

// Dyes darken each other: in each channel, what they take from white is averaged. At least one colour.
ColorRgb ColorMixDyes(std::span<const ColorRgb> colors);

// All components go from 0 to 1.
struct ColorRgbF {
    float r, g, b;
};
struct ColorHsl {
    float hue, saturation, lightness;
};
ColorRgbF ColorHslToRgb(const ColorHsl& hsl);
// Greys have hue and saturation 0.
ColorHsl ColorRgbToHsl(const ColorRgbF& rgb);
