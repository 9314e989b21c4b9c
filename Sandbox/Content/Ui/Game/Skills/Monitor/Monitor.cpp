// The light around a skill that has succeeded or been interrupted.
#include "Sandbox/Content/Skin/Skin.h"

namespace {

void PaintEdgeLight(CCanvas& canvas, const PaintColor& color) {
    CSkin skin(canvas);
    skin.InnerGlow(SdfBox(skin.Inside(0)), color, 4, 1);
}

}  // namespace

void PaintSkillFlashDone(CCanvas& canvas) { PaintEdgeLight(canvas, SKIN_CANDLE); }

void PaintSkillFlashBroken(CCanvas& canvas) { PaintEdgeLight(canvas, PaintRgb(0xFF8070)); }

void PaintSkillGlowBroken(CCanvas& canvas) { PaintEdgeLight(canvas, SKIN_GARNET); }
