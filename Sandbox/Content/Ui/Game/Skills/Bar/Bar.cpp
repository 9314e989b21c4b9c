// The skill bar's trays.
#include "Sandbox/Content/Skin/Skin.h"

namespace {

// A tray that is open towards the screen's edge, with stones at its ends.
void PaintBar(CCanvas& canvas, bool isUpright, const SkinMetal& metal, const PaintColor& stone) {
    CSkin skin(canvas);
    const Sdf tray = SkinCutBox(isUpright ? skin.Inside(4, 3, 2, 3) : skin.Inside(3, 2, 3, 4), 6);
    skin.Shadow(tray, 2).Slate(tray).Rim(tray, metal);
    for (const float end : {10.f, 54.f})
        for (const float side : {13.f, 51.f})
            skin.Gem(isUpright ? Coord2f{side, end} : Coord2f{end, side}, 3, stone, metal);
}

}  // namespace

void PaintSkillBarLocked(CCanvas& canvas) { PaintBar(canvas, false, SKIN_BRONZE, SKIN_GARNET); }

void PaintSkillBarLockedUpright(CCanvas& canvas) { PaintBar(canvas, true, SKIN_BRONZE, SKIN_GARNET); }

void PaintSkillBarOpen(CCanvas& canvas) { PaintBar(canvas, false, SKIN_BRASS, SKIN_TURQUOISE); }

void PaintSkillBarOpenUpright(CCanvas& canvas) { PaintBar(canvas, true, SKIN_BRASS, SKIN_TURQUOISE); }

void PaintSkillBarModifier(CCanvas& canvas) {
    const Sdf corner = SdfPolygon({{0, 22}, {42, 64}, {0, 64}});
    CSkin(canvas).Slate(corner).Rim(corner, SKIN_BRONZE, 1);
}
