// Marks of targets: the rings on the ground, the health bar, and the pointer above it.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Paint/Canvas.h"

namespace {

enum EBarRow : uint32_t { ROW_FRAME, ROW_WIDE_FRAME, ROW_FILLED, ROW_EMPTY };

constexpr PaintColor Grey(float value) { return {value, value, value}; }

// A thin line. The ground within stays free, since the target's name stands there in the same colour.
PaintTexel GetRing(Coord2f at) {
    const float radius = MathLength(at);
    return {PAINT_WHITE, PaintStep(0.82f, 0.86f, radius) * PaintStep(0.95f, 0.9f, radius)};
}

}  // namespace

void PaintSelectRing(CCanvas& canvas) {
    canvas.Brush().Each([](Coord2f at, PaintTexel& texel) { texel = GetRing(at); });
}

void PaintSelectRingDashed(CCanvas& canvas) {
    canvas.Brush().Each([](Coord2f at, PaintTexel& texel) {
        texel = GetRing(at);
        texel.alpha *= PaintStep(-0.5f, -0.3f, std::sin(8 * std::atan2(at.y, at.x)));
    });
}

void PaintHealthBar(CCanvas& canvas) {
    // With its margin, a row extends 8 to each side, and 1 up and down.
    const Sdf outline = SdfBox({-7.87f, -0.87f, 7.87f, 0.87f}, 0.5f);
    const auto paint = [&](EBarRow row, auto getGrey, float alpha) {
        canvas.Brush(row).Each([&](Coord2f at, PaintTexel& texel) {
            texel = {Grey(getGrey(at, -outline(at))), alpha * PaintStep(0.03f, -0.05f, outline(at))};
        });
    };
    // Half grey has no effect on the bar.
    paint(
        ROW_FRAME, [](Coord2f, float inside) { return 0.5f * PaintStep(0.22f, 0.36f, inside); }, 1);
    paint(
        ROW_WIDE_FRAME,
        [](Coord2f at, float inside) {
            const float notch = PaintStep(0.09f, 0.04f, std::abs(std::remainder(at.x, 3.94f)));
            return 0.5f * PaintStep(0.14f, 0.24f, inside) * (1 - 0.3f * notch);
        },
        1);
    // Like a rod of glass.
    paint(
        ROW_FILLED,
        [](Coord2f at, float) {
            return 0.78f - 0.25f * at.y + 0.15f * PaintStep(0.3f, 0, std::abs(at.y + 0.35f));
        },
        1);
    paint(
        ROW_EMPTY, [](Coord2f at, float) { return 0.16f + 0.06f * at.y; }, 0.8f);
}

void PaintTargetPointer(CCanvas& canvas) {
    canvas.Brush().Draw(SdfPolygon({{-0.7f, -0.72f}, {0, -0.36f}, {0.7f, -0.72f}, {0, 0.82f}}), PAINT_WHITE,
                        0.1f);
}
