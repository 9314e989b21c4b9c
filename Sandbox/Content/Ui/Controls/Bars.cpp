// The fills and frames of bars.
#include "Sandbox/Content/Skin/SkinParts.h"

namespace {

constexpr float ACTION_EDGE = 183, FILL_EDGE = 5.8f, STAT_EDGE = 5;

// The fill gets brighter towards its edge.
void PaintAction(CCanvas& canvas, const PaintColor& color) {
    CSkin skin(canvas);
    SkinBar(skin, color, ACTION_EDGE).Each([&](Coord2f at, PaintTexel& texel) {
        const float behind = ACTION_EDGE - at.x;
        const float glow = behind < 0 ? PaintStep(-3, 0, behind)
                                      : std::exp(-behind / 22) * 0.55f + std::exp(-behind / 2) * 0.45f;
        texel.Cover(PaintMix(color * 1.7f, PAINT_WHITE, glow * glow), glow);
    });
}

void PaintStat(CCanvas& canvas, const PaintColor& color) {
    CSkin skin(canvas);
    SkinBar(skin, color, STAT_EDGE);
}

void PaintFlash(CCanvas& canvas, const PaintColor& color) {
    CSkin skin(canvas);
    const Sdf box = SdfBox(skin.Inside(3), 2);
    skin.Halo(box, color, 3, 1).Fill(box, color, 0.5f).InnerGlow(box, color, 8, 1);
}

// The fill ends `left` and `right` units inside the picture. If there is room, there is a cap outside it.
void PaintCappedFrame(CCanvas& canvas, float left, float right) {
    CSkin skin(canvas);
    const Sdf box = SdfBox(skin.Inside(std::max(left - 1, 0.0f), 0.5f, std::max(right - 1, 0.0f), 0.5f));
    skin.InnerGlow(box, SKIN_NIGHT, 4, 0.7f).Rim(box);
    const Sdf caps =
        skin.AllCorners(SdfPolygon({{7.5f, 0.5f}, {5, 0.5f}, {5, 4}, {1, 10.5f}, {1, 20}, {7.5f, 20}}));
    skin.Emblem(caps & SdfBox({left > 0 ? 0.0f : 16, 0, right > 0 ? 32.0f : 16, 32}), SKIN_BRASS, 2);
}

void PaintOutline(CCanvas& canvas, const SkinMetal& metal, const PaintColor& glow, float strength) {
    CSkin skin(canvas);
    const Sdf box = SkinCutBox(skin.Inside(0.5f), 1.5f);
    skin.InnerGlow(box, glow, 5, strength).Rim(box, metal);
}

}  // namespace

void PaintActionAmber(CCanvas& canvas) { PaintAction(canvas, SKIN_AMBER * 0.85f); }
void PaintActionTurquoise(CCanvas& canvas) { PaintAction(canvas, SKIN_TURQUOISE * 0.9f); }
void PaintActionRed(CCanvas& canvas) { PaintAction(canvas, SKIN_GARNET); }
void PaintActionViolet(CCanvas& canvas) { PaintAction(canvas, SKIN_AMETHYST); }
void PaintActionFlashFailed(CCanvas& canvas) { PaintFlash(canvas, SKIN_GARNET * 1.4f); }
void PaintActionFlashDone(CCanvas& canvas) { PaintFlash(canvas, SKIN_CANDLE); }
void PaintActionFrame(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf box = SkinCutBox(skin.Inside(1, 0.5f, 2, 1), 2.5f);
    skin.InnerGlow(box, SKIN_NIGHT, 5, 0.7f).Rim(box, SKIN_BRASS, 2);
}

// The following pictures are pale, and are tinted with the bar's colours.
void PaintFillBody(CCanvas& canvas) {
    CSkin skin(canvas);
    SkinBar(skin, PAINT_WHITE * 0.85f, FILL_EDGE);
}
void PaintFillMarker(CCanvas& canvas) {
    CSkin(canvas).Each([](Coord2f at, PaintTexel& texel) {
        texel = {PAINT_WHITE, 0.8f * PaintStep(2, 0, std::abs(at.x - FILL_EDGE))};
    });
}
void PaintFillFrame(CCanvas& canvas) {
    CSkin skin(canvas);
    skin.Rim(SkinCutBox(skin.Inside(1), 2), SKIN_SILVER, 2);
}

void PaintStatBleeding(CCanvas& canvas) { PaintStat(canvas, PaintRgb(0xC85C6C)); }
void PaintStatHexed(CCanvas& canvas) { PaintStat(canvas, SKIN_AMETHYST); }
void PaintStatDisabled(CCanvas& canvas) { PaintStat(canvas, SKIN_ASH * 1.4f); }
void PaintStatEnergy(CCanvas& canvas) { PaintStat(canvas, PaintRgb(0x2F72CC)); }
void PaintStatExperience(CCanvas& canvas) { PaintStat(canvas, SKIN_TURQUOISE * 0.9f); }
void PaintStatHealth(CCanvas& canvas) { PaintStat(canvas, SKIN_GARNET * 1.1f); }
void PaintStatStanding(CCanvas& canvas) { PaintStat(canvas, SKIN_AMBER * 0.8f); }
void PaintStatPoisoned(CCanvas& canvas) { PaintStat(canvas, SKIN_JADE * 0.9f); }
void PaintStatBlank(CCanvas& canvas) { PaintStat(canvas, SKIN_SLATE); }
// In the colour that dyes start from.
void PaintStatTeam(CCanvas& canvas) { PaintStat(canvas, PaintRgb(0xC04040)); }
// Transparent where the bar can reach, and grey beyond.
void PaintStatLimit(CCanvas& canvas) {
    CSkin skin(canvas);
    SkinBar(skin, SKIN_ASH * 1.7f, skin.GetSize().x).Fade([&](Coord2f at) {
        return skin.Cover(STAT_EDGE - at.x);
    });
}

void PaintStatFrame(CCanvas& canvas) { PaintCappedFrame(canvas, 7, 7); }
void PaintStatFrameOpenRight(CCanvas& canvas) { PaintCappedFrame(canvas, 7, 0); }
void PaintStatFrameOpenLeft(CCanvas& canvas) { PaintCappedFrame(canvas, 0, 7); }
void PaintStatFrameThin(CCanvas& canvas) { PaintOutline(canvas, SKIN_BRONZE, SKIN_NIGHT, 0.7f); }
void PaintStatHovered(CCanvas& canvas) { PaintOutline(canvas, SKIN_SILVER, PAINT_WHITE, 0.4f); }
void PaintStatSelected(CCanvas& canvas) { PaintOutline(canvas, SKIN_GOLD, SKIN_CANDLE, 0.7f); }
void PaintStatBoth(CCanvas& canvas) { PaintOutline(canvas, SKIN_GOLD, PAINT_WHITE, 1); }

void PaintRateArrows(CCanvas& canvas) {
    for (const uint32_t isRising : {0, 1}) {
        CSkin skin(canvas, isRising);
        skin.Emblem(skin.Center(SkinChevron(isRising ? SKIN_RIGHT : SKIN_LEFT), 4.5f), SKIN_SILVER, 0.5f);
    }
}
