// The deck builder's button.
#include "Sandbox/Content/Skin/SkinParts.h"

void PaintDeckToggle(CCanvas& canvas) {
    for (uint32_t cell = 0; const ESkinDirection direction : {SKIN_UP, SKIN_DOWN})
        for (const ESkinState state : {SKIN_NORMAL, SKIN_HOVERED}) {
            CSkin skin(canvas, cell++);
            SkinButton(skin, SkinCutBox(skin.Inside(2), 4), state);
            for (const float x : {-11.f, 0.f, 11.f})
                skin.Emblem(SdfPlaced(SkinArrow(direction), skin.GetMiddle() + Coord2f{x, 0}, 3.4f),
                            SKIN_GOLD, 0.6f);
        }
}
