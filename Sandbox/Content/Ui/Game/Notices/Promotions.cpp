#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Paint/Canvas.h"

// A seal on two ribbons, with a ring of tiles around a star.
static void PaintSeal(CCanvas& canvas, const PaintColor& color, uint32_t starPoints) {
    constexpr int TILES = 12;
    constexpr Coord2f MIDDLE = {0, 0.18f};
    CBrush brush = canvas.Brush();
    for (const float side : {-1.0f, 1.0f})
        brush.Draw(SdfPolygon({{0, 0},
                               {0.4f * side, 0.1f},
                               {0.7f * side, -0.76f},
                               {0.44f * side, -0.68f},
                               {0.28f * side, -0.92f}}),
                   color * 0.7f, 0.04f, 0.08f);
    brush.Draw(SdfCircle(MIDDLE, 0.72f), PAINT_BRASS, 0.04f, 0.1f);
    for (int tile = 0; tile < TILES; ++tile) {
        const float radians = 2 * MATH_PI * tile / TILES;
        const Coord2f at = MIDDLE + Coord2f{std::cos(radians), std::sin(radians)} * 0.55f;
        brush.Draw(SdfPlaced(SdfBox({-0.08f, -0.1f, 0.08f, 0.1f}, 0.02f), at, 1, radians),
                   tile % 2 ? color : PAINT_BONE, 0.02f, 0.04f);
    }
    brush.Draw(SdfCircle(MIDDLE, 0.4f), color * 0.6f, 0.03f, 0.05f);
    brush.Draw(SdfPlaced(SdfStar(starPoints, 0.34f, 0.15f), MIDDLE), PAINT_GOLD, 0.02f, 0.08f);
}

void PaintPromotion(CCanvas& canvas) { PaintSeal(canvas, PAINT_BLUE, 5); }
void PaintPromoBundle(CCanvas& canvas) { PaintSeal(canvas, PAINT_RED, 8); }
void PaintPromoChapter(CCanvas& canvas) { PaintSeal(canvas, PAINT_GREEN, 4); }
void PaintPromoFeast(CCanvas& canvas) { PaintSeal(canvas, PAINT_RED, 6); }
void PaintPromoReturn(CCanvas& canvas) { PaintSeal(canvas, PAINT_LEATHER, 7); }
