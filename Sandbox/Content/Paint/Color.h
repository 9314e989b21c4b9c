// Colours for painting, with red, green and blue from 0 to 1, and the palette of the sandbox's world.
#pragma once

#include <algorithm>
#include <cstdint>

#include "Base/Rtl/Coord.h"

using PaintColor = Coord3f;

constexpr PaintColor PaintRgb(uint32_t rgb) {
    const auto channel = [&](int shift) { return static_cast<float>(rgb >> shift & 0xFF) / 255; };
    return {channel(16), channel(8), channel(0)};
}
constexpr uint32_t PaintPackColor(const PaintColor& color, float alpha = 1) {
    const auto pack = [](float value) {
        return static_cast<uint32_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f);
    };
    return pack(alpha) << 24 | pack(color.x) << 16 | pack(color.y) << 8 | pack(color.z);
}

constexpr float PaintMix(float a, float b, float t) { return a + (b - a) * t; }
inline PaintColor PaintMix(const PaintColor& a, const PaintColor& b, float t) { return a + (b - a) * t; }
// Smoothstep: 0 up to `from`, and 1 from `to` on.
constexpr float PaintStep(float from, float to, float value) {
    const float t = (value - from) / (to - from);
    return t <= 0 ? 0 : t >= 1 ? 1 : t * t * (3 - 2 * t);
}

// The style is painted, not photographic: clear hues, warm light, cool shadows, and no pure black.
constexpr PaintColor PAINT_LIGHT = {1.00f, 0.95f, 0.82f};
constexpr PaintColor PAINT_SHADE = {0.16f, 0.18f, 0.30f};
constexpr PaintColor PAINT_INK = {0.10f, 0.07f, 0.06f};
constexpr PaintColor PAINT_WHITE = {1, 1, 1};

constexpr PaintColor PAINT_STEEL = {0.72f, 0.76f, 0.82f};
constexpr PaintColor PAINT_GOLD = {0.95f, 0.72f, 0.22f};
constexpr PaintColor PAINT_BRASS = {0.78f, 0.62f, 0.30f};
constexpr PaintColor PAINT_SLATE = {0.10f, 0.14f, 0.22f};
constexpr PaintColor PAINT_LEATHER = {0.48f, 0.29f, 0.15f};
constexpr PaintColor PAINT_WOOD = {0.55f, 0.37f, 0.20f};
constexpr PaintColor PAINT_STONE = {0.57f, 0.54f, 0.48f};
constexpr PaintColor PAINT_PAPER = {0.90f, 0.82f, 0.62f};
constexpr PaintColor PAINT_BONE = {0.90f, 0.88f, 0.78f};
constexpr PaintColor PAINT_RED = {0.80f, 0.14f, 0.13f};
constexpr PaintColor PAINT_GREEN = {0.25f, 0.60f, 0.22f};
constexpr PaintColor PAINT_BLUE = {0.20f, 0.42f, 0.85f};

// The colour in painted light: −1 is deep shadow, 0 leaves the colour unchanged, and 1 is a highlight.
inline PaintColor PaintLit(const PaintColor& color, float light) {
    if (light >= 0) return PaintMix(color * (1 + 0.25f * light), PAINT_LIGHT, 0.45f * light);
    return PaintMix(color * (1 + 0.55f * light), PAINT_SHADE * 0.6f, -0.35f * light);
}
