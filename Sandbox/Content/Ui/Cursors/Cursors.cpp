// The cursors: faceted brass, each with one blue mosaic tile. A dark outline makes them visible on both snow
// and slate. Those of the game view are here too, since all share one style.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/Skin.h"

namespace {

constexpr PaintColor BRASS = {0.93f, 0.76f, 0.38f};
constexpr PaintColor TILE = {0.22f, 0.62f, 0.90f};

// The mouse's cursors are drawn in their pixels.
constexpr float PIXEL = 2.0f / 32;
constexpr float OUTLINE = 1.15f * PIXEL;
Coord2f At(float x, float y) { return {x * PIXEL - 1, y * PIXEL - 1}; }

void SetTile(CBrush brush, Coord2f middle, float radius) {
    const Sdf tile = SdfPlaced(SdfPolygon({{0, -1}, {1, 0}, {0, 1}, {-1, 0}}), middle, radius);
    brush.Draw(tile, TILE, radius / 4, radius / 2);
    brush.Mark(SdfCircle(middle - Coord2f{radius, radius} * 0.2f, radius / 4), PAINT_WHITE, 0.85f);
}

// Has a ridge along the axis, with one side facing the light and the other facing away.
void DrawRidged(CBrush brush, const Sdf& shape, Coord2f onAxis, Coord2f towardsShade) {
    brush.Draw(shape, BRASS, OUTLINE, 1.5f * PIXEL).Each([&](Coord2f at, PaintTexel& texel) {
        const float inside = PaintStep(PIXEL / 2, -PIXEL / 2, shape(at));
        const float shade = PaintStep(-PIXEL / 2, PIXEL / 2, MathDot(at - onAxis, towardsShade));
        texel.color = PaintMix(texel.color, PaintLit(BRASS, PaintMix(0.7f, -0.4f, shade)), 0.7f * inside);
    });
}

void DrawSmallArrow(CBrush brush) {
    DrawRidged(brush, SdfPolygon({At(1, 1), At(16.5f, 10), At(9.2f, 11.4f), At(4, 18)}), At(1, 1),
               MathNormalize(Coord2f{-10.4f, 8.2f}));
}

void DrawHammer(CBrush brush) {
    brush.Draw(SdfLine(At(19, 18), At(28, 28.5f), 1.5f * PIXEL), PaintRgb(0x8A5A30), OUTLINE, PIXEL);
    brush.Draw(SdfPolygon({At(13, 19.5f), At(21.5f, 11), At(25.5f, 15), At(17, 23.5f)}), PAINT_STEEL, OUTLINE,
               2 * PIXEL);
}

void PaintDoubleArrow(CCanvas& canvas, float radians) {
    const Sdf arrows = SdfPolygon({{-14, 0},
                                   {-6.5f, -6},
                                   {-7.5f, -1.8f},
                                   {7.5f, -1.8f},
                                   {6.5f, -6},
                                   {14, 0},
                                   {6.5f, 6},
                                   {7.5f, 1.8f},
                                   {-7.5f, 1.8f},
                                   {-6.5f, 6}});
    Coord2f across = {-std::sin(radians), std::cos(radians)};
    if (across.x + 2 * across.y < 0) across = -across;
    DrawRidged(canvas.Brush(), SdfPlaced(arrows, {}, PIXEL, radians), {}, across);
    SetTile(canvas.Brush(), {}, 3.6f * PIXEL);
}

}  // namespace

void PaintCursorArrow(CCanvas& canvas) {
    const Sdf blade = SdfPolygon({At(1, 1), At(19.5f, 15), At(12, 16.2f), At(16.6f, 25), At(12.8f, 27),
                                  At(8.2f, 18.2f), At(2, 23.5f)});
    DrawRidged(canvas.Brush(), blade, At(1, 1), MathNormalize(Coord2f{-24.5f, 13.5f}));
    SetTile(canvas.Brush(), At(7.8f, 13.2f), 3 * PIXEL);
}

// A smaller arrow, with a sign for what a click does.
void PaintCursorInteract(CCanvas& canvas) {
    DrawSmallArrow(canvas.Brush());
    const Sdf spark = SdfPlaced(SdfStar(4, 1, 0.36f), At(21.5f, 21.5f), 9 * PIXEL);
    canvas.Brush().Draw(spark, PAINT_LIGHT, OUTLINE, 2 * PIXEL);
    SetTile(canvas.Brush(), At(21.5f, 21.5f), 3 * PIXEL);
}

// A sword whose point is the hot spot.
void PaintCursorAttack(CCanvas& canvas) {
    CBrush brush = canvas.Brush();
    brush.Draw(SdfLine(At(20, 20), At(27, 27), 1.5f * PIXEL), PaintRgb(0x7A2A22), OUTLINE, PIXEL);
    brush.Draw(SdfPolygon({At(1, 1), At(7.5f, 3), At(22, 17.5f), At(17.5f, 22), At(3, 7.5f)}), PAINT_STEEL,
               OUTLINE, 2.5f * PIXEL);
    brush.Draw(SdfLine(At(14.5f, 25), At(25, 14.5f), 1.6f * PIXEL), BRASS, OUTLINE, 1.5f * PIXEL);
    brush.Draw(SdfCircle(At(27.5f, 27.5f), 2.4f * PIXEL), BRASS, OUTLINE, 2 * PIXEL);
    brush.Draw(SdfCircle(At(19.8f, 19.8f), 1.8f * PIXEL), PaintRgb(0xD8342C), PIXEL / 2, PIXEL);
}

// A pointing gauntlet.
void PaintCursorHand(CCanvas& canvas) {
    CBrush brush = canvas.Brush();
    const auto finger = [&](Coord2f tip, Coord2f root) {
        brush.Draw(SdfLine(tip, root, 1.7f * PIXEL), BRASS, OUTLINE, 1.5f * PIXEL);
    };
    finger(At(20.5f, 14.5f), At(20, 19));
    finger(At(16.6f, 12.6f), At(16.6f, 18));
    finger(At(12.6f, 11.4f), At(12.6f, 18));
    const Sdf palm =
        SdfGrown(SdfPolygon({At(8.5f, 17.5f), At(20, 18), At(18.5f, 24), At(10, 24)}), 2 * PIXEL);
    const Sdf pointer = SdfLine(At(8.5f, 2.9f), At(8.5f, 18), 1.9f * PIXEL);
    const Sdf thumb = SdfLine(At(3, 15.5f), At(9, 22.5f), 1.8f * PIXEL);
    brush.Draw(palm | pointer | thumb, BRASS, OUTLINE, 2 * PIXEL);
    brush.Draw(SdfPolygon({At(8.5f, 26), At(20, 26), At(21, 30.5f), At(7.5f, 30.5f)}), PAINT_STEEL, OUTLINE,
               PIXEL);
    SetTile(brush, At(14.3f, 21), 2.8f * PIXEL);
}

// A gauntlet that is about to grab something. The palm is the hot spot.
void PaintCursorTake(CCanvas& canvas) {
    CBrush brush = canvas.Brush();
    const auto finger = [&](Coord2f tip, Coord2f root) {
        brush.Draw(SdfLine(tip, root, 1.8f * PIXEL), BRASS, OUTLINE, 1.5f * PIXEL);
    };
    finger(At(23.5f, 9), At(21, 16));
    finger(At(19, 5.5f), At(18, 15));
    finger(At(14, 4.5f), At(14.3f, 15));
    finger(At(9.5f, 6.5f), At(11, 16));
    const Sdf palm = SdfGrown(SdfPolygon({At(11, 16), At(21, 16), At(19.5f, 24), At(12, 24)}), 2 * PIXEL);
    const Sdf thumb = SdfLine(At(4.5f, 15), At(11, 22.5f), 1.9f * PIXEL);
    brush.Draw(palm | thumb, BRASS, OUTLINE, 2 * PIXEL);
    brush.Draw(SdfPolygon({At(10.5f, 26), At(21, 26), At(22, 30.5f), At(9.5f, 30.5f)}), PAINT_STEEL, OUTLINE,
               PIXEL);
    SetTile(brush, At(15.8f, 20.5f), 2.8f * PIXEL);
}

// The used item is drawn over the cursor's lower right.
void PaintCursorTool(CCanvas& canvas) {
    DrawSmallArrow(canvas.Brush());
    const Sdf wheel = SdfPlaced(SdfStar(8, 1, 0.7f), At(21.5f, 21.5f), 8.5f * PIXEL);
    canvas.Brush().Draw(wheel, PAINT_STEEL, OUTLINE, 2 * PIXEL);
    SetTile(canvas.Brush(), At(21.5f, 21.5f), 3 * PIXEL);
}

void PaintCursorSalvage(CCanvas& canvas) {
    DrawSmallArrow(canvas.Brush());
    DrawHammer(canvas.Brush());
}
// Warns that something valuable could be lost.
void PaintCursorSalvageWithCare(CCanvas& canvas) {
    PaintCursorSalvage(canvas);
    const Sdf stone = SdfPlaced(SdfStar(4, 1, 0.62f), At(11.5f, 26), 5 * PIXEL);
    canvas.Brush().Draw(stone, PaintRgb(0xF0A020), OUTLINE, 1.5f * PIXEL);
}

void PaintCursorHorizontal(CCanvas& canvas) { PaintDoubleArrow(canvas, 0); }
void PaintCursorVertical(CCanvas& canvas) { PaintDoubleArrow(canvas, MATH_PI / 2); }
void PaintCursorRising(CCanvas& canvas) { PaintDoubleArrow(canvas, -MATH_PI / 4); }
void PaintCursorFalling(CCanvas& canvas) { PaintDoubleArrow(canvas, MATH_PI / 4); }

// A ring, so that the target stays legible.
void PaintCursorGamepad(CCanvas& canvas) {
    constexpr float radius = 0.68f;
    const Sdf ring = SdfRing({}, radius, 0.06f);
    CBrush brush = canvas.Brush();
    brush.Mark(SdfCircle({}, radius), TILE, 0.1f)
        .Glow(ring, TILE, 0.26f, 0.55f)
        .Draw(ring, BRASS, 0.04f, 0.06f);
    for (const Coord2f direction : {Coord2f{1, 0}, {0, 1}, {-1, 0}, {0, -1}})
        SetTile(brush, direction * radius, 0.19f);
    brush.Draw(SdfCircle({}, 0.05f), PAINT_LIGHT, 0.035f, 0.04f);
}

// Drawn at the lower right of another cursor.
void PaintCursorRefused(CCanvas& canvas) {
    const Sdf sign = SdfRing({}, 0.8f, 0.2f) | SdfLine({-0.5f, -0.5f}, {0.5f, 0.5f}, 0.2f);
    CSkin(canvas).Emblem(SdfPlaced(sign, {23, 23}, 7), SkinTinted(PaintRgb(0xE04038)), 0.6f);
}

// A magnifying glass, with a sign for what a click does to the map.
static void PaintLens(CCanvas& canvas, const Sdf& sign) {
    const Coord2f middle = At(11, 11);
    CBrush brush = canvas.Brush();
    brush.Draw(SdfLine(At(18, 18), At(27, 27), 2.1f * PIXEL), PaintRgb(0x7A2A22), OUTLINE, 2 * PIXEL)
        .Mark(SdfCircle(middle, 8 * PIXEL), PaintRgb(0xDDF2F4), 0.85f)
        .Draw(SdfRing(middle, 8.4f * PIXEL, 1.3f * PIXEL), BRASS, OUTLINE, 1.5f * PIXEL)
        .Draw(SdfPlaced(sign, middle, 4 * PIXEL), TILE, 0.8f * PIXEL, PIXEL);
}
void PaintCursorNearer(CCanvas& canvas) {
    PaintLens(canvas, SdfBox({-1, -0.3f, 1, 0.3f}) | SdfBox({-0.3f, -1, 0.3f, 1}));
}
void PaintCursorFarther(CCanvas& canvas) { PaintLens(canvas, SdfBox({-1, -0.3f, 1, 0.3f})); }

// A closed gauntlet, for dragging.
void PaintCursorDrag(CCanvas& canvas) {
    CBrush brush = canvas.Brush();
    for (const float x : {17.5f, 13.5f, 9.5f, 5.5f})
        brush.Draw(SdfLine(At(x, 6), At(x, 12), 1.9f * PIXEL), BRASS, OUTLINE, 1.5f * PIXEL);
    brush
        .Draw(SdfGrown(SdfPolygon({At(5, 11), At(18, 11), At(17, 18), At(7, 18)}), 2 * PIXEL), BRASS, OUTLINE,
              2 * PIXEL)
        .Draw(SdfLine(At(4, 14), At(11, 15.5f), 1.8f * PIXEL), BRASS, OUTLINE, 1.5f * PIXEL)
        .Draw(SdfPolygon({At(6, 21), At(18, 21), At(19, 26), At(5, 26)}), PAINT_STEEL, OUTLINE, PIXEL);
    SetTile(brush, At(14.5f, 15.5f), 2.4f * PIXEL);
}

// A path with a flag at its end.
void PaintCursorTravel(CCanvas& canvas) {
    DrawSmallArrow(canvas.Brush());
    canvas.Brush()
        .Draw(SdfLine(At(17, 13), At(17, 29), 0.8f * PIXEL), BRASS, OUTLINE, PIXEL)
        .Draw(SdfPolygon({At(18, 13), At(29, 16.5f), At(18, 21)}), PaintRgb(0xD8342C), OUTLINE, 1.5f * PIXEL);
}
