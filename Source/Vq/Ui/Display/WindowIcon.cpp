// Paints two four-pointed stars, faceted like a cut stone, on a tile of night sky. The icon isn't a file of
// the archive, since the window opens first.
#include "Vq/Ui/Display/WindowIcon.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace {

using Color = Coord3f;  // red, green, blue

constexpr Color Rgb(uint32_t rgb) {
    const auto channel = [rgb](uint32_t shift) { return static_cast<float>(rgb >> shift & 0xFF) / 255; };
    return {channel(16), channel(8), channel(0)};
}

constexpr Color NIGHT = Rgb(0x16204A), DUSK = Rgb(0x6A5590), RIM = Rgb(0xB98A4A);
constexpr Color GOLD_LIT = Rgb(0xFFE7A6), GOLD_DARK = Rgb(0xC9822F);
constexpr Color SILVER_LIT = Rgb(0xC9D3F0), SILVER_DARK = Rgb(0x7485BC);

// A star with four points along the axes. One side of each point is lit.
struct Star {
    float length, waist;
    Color lit, dark;

    std::optional<Color> Find(Coord2f at) const {
        const float along = std::max(std::abs(at.x), std::abs(at.y));
        const float across = std::min(std::abs(at.x), std::abs(at.y));
        if (across > (length - along) * waist / (length - waist)) return {};
        return (std::abs(at.x) > std::abs(at.y)) ^ (at.x > 0) ^ (at.y > 0) ? dark : lit;
    }
};
constexpr Star LARGE = {0.88f, 0.22f, GOLD_LIT, GOLD_DARK};
constexpr Star SMALL = {0.68f, 0.2f, SILVER_LIT, SILVER_DARK};

// Coordinates go from -1 to 1, with y downwards.
std::optional<Color> GetColor(Coord2f at) {
    constexpr float CORNER = 0.3f, RIM_WIDTH = 0.07f;
    const Coord2f beyond = {std::max(std::abs(at.x) - 1 + CORNER, 0.0f),
                            std::max(std::abs(at.y) - 1 + CORNER, 0.0f)};
    const float edge = CORNER - std::hypot(beyond.x, beyond.y);
    if (edge < 0) return {};
    if (const auto color = LARGE.Find(at)) return color;
    constexpr float DIAGONAL = 0.70710678f;
    if (const auto color = SMALL.Find({(at.x + at.y) * DIAGONAL, (at.y - at.x) * DIAGONAL})) return color;
    if (edge < RIM_WIDTH) return RIM;
    return NIGHT + (DUSK - NIGHT) * ((at.y + 1) / 2);
}

}  // namespace

TArray<uint32_t> WindowIconPaint() {
    constexpr uint32_t SAMPLES = 4;  // along a pixel's side
    const auto getPlace = [](uint32_t sample, uint32_t size) {
        return (static_cast<float>(sample) + 0.5f) * 2 / static_cast<float>(size * SAMPLES) - 1;
    };
    const auto getByte = [](float value) { return static_cast<uint32_t>(value * 255 + 0.5f); };
    const auto [width, height] = WINDOW_ICON_DIMS;
    TArray<uint32_t> pixels;
    for (uint32_t pixel = 0; pixel < width * height; ++pixel) {
        Color sum{};
        float count = 0;
        for (uint32_t i = 0; i < SAMPLES * SAMPLES; ++i) {
            const auto color = GetColor({getPlace(pixel % width * SAMPLES + i % SAMPLES, width),
                                         getPlace(pixel / width * SAMPLES + i / SAMPLES, height)});
            if (!color) continue;
            sum += *color;
            ++count;
        }
        sum *= 1 / std::max(count, 1.0f);
        pixels.Add(getByte(count / (SAMPLES * SAMPLES)) << 24 | getByte(sum.x) << 16 | getByte(sum.y) << 8 |
                   getByte(sum.z));
    }
    return pixels;
}
