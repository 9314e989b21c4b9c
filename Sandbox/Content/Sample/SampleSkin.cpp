// The nine-slices of the sample windows: slate in brass. Stretched parts are uniform, and the ornaments are
// in the corners.
#include "Sandbox/Content/Paint/Canvas.h"

namespace {

// Converts a shape in pixels from the upper left corner to the coordinates of a brush for the whole canvas.
Sdf InPixels(const CCanvas& canvas, Sdf shape) {
    const Coord2f half = {static_cast<float>(canvas.GetDims().x) / 2,
                          static_cast<float>(canvas.GetDims().y) / 2};
    const float scale = 1 / std::min(half.x, half.y);
    return SdfPlaced(std::move(shape), -half * scale, scale);
}

// Fills the shape with a gradient from `from` at `top` to `to` at `bottom`, both in pixels.
void Shade(CCanvas& canvas, const Sdf& shape, float top, float bottom, PaintColor from, PaintColor to,
           float alpha) {
    for (int32_t y = 0; y < static_cast<int32_t>(canvas.GetDims().y); ++y)
        for (int32_t x = 0; x < static_cast<int32_t>(canvas.GetDims().x); ++x) {
            const Coord2f at = {static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
            const float covered = std::clamp(0.5f - shape(at), 0.0f, 1.0f);
            if (covered > 0)
                canvas.At(x, y).Cover(PaintMix(from, to, PaintStep(top, bottom, at.y)), alpha * covered);
        }
}

}  // namespace

void PaintSampleWindow(CCanvas& canvas) {
    CBrush brush = canvas.Brush();
    const float pixel = brush.GetPixelSize();
    const Sdf body = SdfBox({7, 5, 121, 119}, 7);
    brush.Glow(InPixels(canvas, SdfBox({7, 7, 121, 121}, 7)), PAINT_INK, 6 * pixel, 0.55f);
    Shade(canvas, body, 36, 128, PaintLit(PAINT_SLATE, 0.1f), PAINT_SLATE, 0.97f);
    Shade(canvas, body & SdfBox({0, 0, 128, 34}), 5, 34, PaintLit(PAINT_BLUE, -0.45f),
          PaintLit(PAINT_BLUE, -0.95f), 1);
    const Sdf rim = SdfOutline(body, 1.5f) | SdfLine({8, 34}, {120, 34}, 1);
    brush.Draw(InPixels(canvas, rim), PAINT_BRASS, pixel, 1.5f * pixel);
    for (const float x : {7.0f, 121.0f})
        brush.Draw(InPixels(canvas, SdfPlaced(SdfStar(4, 5.5f, 3), {x, 34})), PAINT_GOLD, pixel, 2 * pixel);
}

void PaintSampleButton(CCanvas& canvas) {
    CBrush brush = canvas.Brush();
    const Sdf face = SdfBox({2, 2, 62, 30}, 5);
    Shade(canvas, face, 2, 30, PaintLit(PAINT_BLUE, -0.15f), PaintLit(PAINT_BLUE, -0.8f), 1);
    brush.Draw(InPixels(canvas, SdfOutline(face, 0.9f)), PAINT_BRASS, brush.GetPixelSize(),
               brush.GetPixelSize());
}

void PaintSampleWell(CCanvas& canvas) {
    const Sdf floor = SdfBox({1.5f, 1.5f, 30.5f, 30.5f}, 3);
    Shade(canvas, floor, 0, 8, PAINT_SLATE * 0.25f, PAINT_SLATE * 0.55f, 0.95f);
    canvas.Brush().Mark(InPixels(canvas, SdfOutline(floor, 0.5f)), PAINT_BRASS, 0.6f);
}

void PaintSampleClose(CCanvas& canvas) {
    canvas.Brush().Draw(
        SdfLine({-0.5f, -0.5f}, {0.5f, 0.5f}, 0.2f) | SdfLine({-0.5f, 0.5f}, {0.5f, -0.5f}, 0.2f), PAINT_GOLD,
        0.12f, 0.2f);
}
