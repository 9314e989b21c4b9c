// Layers over the painted land and the parchment: the border between them, the paper's grain, and the
// weather.
#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Paint/Noise.h"

namespace {

// For textures that darken the map by their brightness.
PaintTexel Darken(float strength) { return {PAINT_WHITE * std::clamp(strength, 0.0f, 1.0f)}; }

float Cloud(Coord2f at, uint32_t seed) { return PaintStep(0.52f, 0.78f, NoiseLayered(at, {3, 3}, seed, 6)); }

}  // namespace

// How much of the land is visible, by the explored share of the ground around a point: from nothing at the
// upper left to everything at the lower right. The land has a sharp edge, with lines that follow it like a
// coast drawn in ink.
void PaintMapRamp(CCanvas& canvas) {
    constexpr struct {
        float at, half, strength;
    } LINES[] = {{0.33f, 0.02f, 0.65f}, {0.255f, 0.016f, 0.4f}, {0.19f, 0.012f, 0.2f}};
    canvas.Fill([&](Coord2f at) {
        const float explored = (at.x + at.y) / 2;
        float alpha = PaintStep(0.39f, 0.45f, explored);
        for (const auto& [middle, half, strength] : LINES)
            alpha = std::max(alpha, strength * PaintStep(2 * half, 0.5f * half, std::abs(explored - middle)));
        return PaintTexel{PAINT_WHITE, alpha};
    });
}

// Fibres in both directions.
void PaintMapGrain(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        // Fibres are slightly curved; straight ones would look like cloth.
        const Coord2f bent =
            at + Coord2f{NoiseLayered(at, {4, 4}, 8, 3), NoiseLayered(at, {4, 4}, 9, 3)} * 0.06f;
        const float fibres = std::max(NoiseLayered(bent, {5, 64}, 1, 3), NoiseLayered(bent, {64, 5}, 2, 3));
        return Darken(0.14f * (fibres - 0.45f) + 0.05f * NoiseLayered(at, {5, 5}, 4, 5));
    });
}

void PaintMapCloudShadows(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) { return Darken(0.16f * Cloud(at, 5)); });
}
// Two of these layers drift past each other.
void PaintMapMist(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) { return PaintTexel{PaintRgb(0xFFF6E0), 0.3f * Cloud(at, 6)}; });
}
void PaintMapHaze(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) { return PaintTexel{PaintRgb(0xFFFAEE), 0.38f * Cloud(at, 7)}; });
}
