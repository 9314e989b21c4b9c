// The background and the frame of a doll, and the cursor for rotating it.
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Skin/Skin.h"

void PaintDollGround(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        return PaintTexel{SKIN_SLATE * (0.45f + 0.35f * NoiseLayered(at, {3, 3}, 7))};
    });
}

void PaintDollMist(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        return PaintTexel{PAINT_WHITE, 0.38f * PaintStep(0.2f, 0.9f, NoiseLayered(at, {2, 3}, 11))};
    });
}

// An arrow in a circle.
void PaintCursorTurn(CCanvas& canvas) {
    const Sdf arc = SdfRing({16, 16}, 9.5f, 1.8f) - SdfPolygon({{16, 16}, {32, 2}, {32, 16}});
    CSkin(canvas).Emblem(arc | SdfPolygon({{19.5f, 18}, {31, 18}, {25.5f, 10.5f}}), SKIN_GOLD);
}

// The frame's middle third is transparent.
void PaintDollSelected(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf frame = SkinCutBox(skin.Inside(4), 4);
    skin.Halo(frame, SKIN_CANDLE, 4, 0.9f).InnerGlow(frame, SKIN_CANDLE, 4, 0.5f).Rim(frame, SKIN_GOLD, 2);
}

// Multiplied by two with what is below: half white leaves that as it is.
void PaintDollHighlight(CCanvas& canvas) {
    canvas.Fill([](Coord2f) { return PaintTexel{PAINT_WHITE * 0.5f}; });
    CSkin skin(canvas);
    const Sdf frame = SkinCutBox(skin.Inside(4), 4);
    skin.Halo(frame, PAINT_WHITE, 4, 0.7f).InnerGlow(frame, PAINT_WHITE, 6, 1);
}
