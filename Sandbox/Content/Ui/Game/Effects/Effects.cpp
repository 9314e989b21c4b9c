// The icons of effects that don't come from a skill.
#include "Sandbox/Content/Skin/Skin.h"

namespace {

static void PaintEffect(CSkin skin, const Sdf& sign, const PaintColor& color) {
    const Sdf plate = SdfBox(skin.Inside(0)), placed = SdfPlaced(sign, skin.GetMiddle() - Coord2f{0, 5}, 17);
    skin.Enamel(plate, color).Halo(placed, SKIN_CANDLE, 9, 0.4f).Emblem(placed, SKIN_GOLD, 2);
}

}  // namespace

void PaintEffectCounter(CCanvas& canvas) { PaintEffect(CSkin(canvas), SdfStar(6, 1, 0.5f), SKIN_AMETHYST); }

void PaintEffectMoraleHigh(CCanvas& canvas) { PaintEffect(CSkin(canvas), SkinArrow(SKIN_UP), SKIN_JADE); }

void PaintEffectMoraleLow(CCanvas& canvas) { PaintEffect(CSkin(canvas), SkinArrow(SKIN_DOWN), SKIN_GARNET); }

void PaintEffectMission(CCanvas& canvas) {
    for (const bool isClear : {false, true}) {
        CSkin skin(canvas, isClear);
        PaintEffect(skin, isClear ? SdfStar(5, 1.1f, 0.5f) : SkinCross(), isClear ? SKIN_AMBER : SKIN_GARNET);
        skin.Rim(SdfBox(skin.Inside(1)), SKIN_BRASS, 3);
    }
}
