// Surfaces for the monsters that came out of a kiln.
#pragma once

#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Shape/Finishes.h"

constexpr PaintColor POTTERY_CLAY = PaintRgb(0x9C5836), POTTERY_GLAZE = PaintRgb(0x1F7484),
                     POTTERY_EMBER = PaintRgb(0xFFA828);

// Fired clay, with fire still showing in its cracks.
inline PaintTexel PotteryPaintClay(const SurfacePoint& point) {
    const float vein = std::abs(2 * NoiseSolid(point.position * 0.06f, 3) - 1),
                isCracked = PaintStep(0.5f, 0.62f, NoiseSolid(point.position * 0.045f, 9, 1));
    PaintTexel texel = {PaintLit(POTTERY_CLAY, 0.6f * NoiseSolid(point.position * 0.15f, 1) - 0.33f +
                                                   0.06f * std::sin(2.2f * point.form.y))};
    texel.Cover(PAINT_INK, 0.6f * PaintStep(0.07f, 0.015f, vein) * isCracked);
    texel.Cover(POTTERY_EMBER, PaintStep(0.022f, 0.008f, vein) * isCracked);
    return texel;
}

// Glaze that has run down from a height, with a band of pale lozenges.
inline Finish PotteryGlazed(float height, float bandHeight, float lozenges) {
    return [=](const SurfacePoint& point) {
        const auto [x, y, z] = point.position;
        const float runs = 7 * NoiseSolid({0.35f * x, 0.35f * y, 0}, 5, 1);
        const float lozenge =
            5 * std::abs(std::remainder(lozenges * point.fraction.x, 1.0f)) + std::abs(z + bandHeight);
        PaintTexel texel = PotteryPaintClay(point);
        texel.Cover(FinishMetal(POTTERY_GLAZE)(point).color, FinishInside(point, height - runs + z));
        texel.Cover(PAINT_PAPER, FinishInside(point, lozenge - 2.3f));
        return texel;
    };
}
