// Edit boxes, drop lists, sliders and scroll bars.
#include "Sandbox/Content/Skin/SkinParts.h"

namespace {

// Open at the top, where it touches its owner.
void PaintPopup(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf box = SkinCutBox(skin.Inside(1, -10, 1, 1), 3);
    skin.Slate(box, SKIN_SLATE * 0.75f, 0.98f).Rim(box, SKIN_BRASS, 1);
}

void PaintDropBox(CCanvas& canvas, ESkinState state) {
    CSkin skin(canvas);
    const Sdf box = SkinCutBox(skin.Inside(4, 6, 4, 5), 4), button = box & SdfBox(skin.Inside(99, 0, 0, 0));
    const bool isDisabled = state == SKIN_DISABLED;
    skin.Shadow(box, 4).Enamel(box, isDisabled ? SKIN_ASH * 0.6f : SKIN_SLATE * 1.25f, state == SKIN_PRESSED);
    if (!isDisabled) skin.Enamel(button, SKIN_LAPIS, state == SKIN_PRESSED);
    skin.Rim(button, SkinGetMetal(state), 1).Rim(box, SkinGetMetal(state));
    // Flat, since the middle third is stretched.
    const float tip = state == SKIN_PRESSED ? -2.3f : 2.3f;
    skin.Emblem(SdfPolygon({{106.5f, 16.5f - tip}, {116.5f, 16.5f - tip}, {111.5f, 16.5f + tip}}),
                isDisabled ? SKIN_PEWTER : SKIN_GOLD, 0.6f);
}

void PaintGroove(CCanvas& canvas, const SkinMetal& metal) {
    CSkin skin(canvas);
    SkinSlot(skin, SkinCutBox(skin.Inside(2, 5, 2, 5), 2), metal);
}

void PaintThumb(CCanvas& canvas, const PaintColor& stone, const SkinMetal& metal) {
    CSkin skin(canvas);
    const Sdf shape = SkinLozenge(skin.GetMiddle(), {10, 10});
    skin.Shadow(shape, 5).Gem(skin.GetMiddle(), 10, stone, metal);
}

void PaintArrows(CCanvas& canvas, ESkinDirection near, ESkinDirection far) {
    for (uint32_t cell = 0; cell < 4; ++cell) {
        CSkin skin(canvas, cell);
        SkinButton(skin, SkinCutBox(skin.Inside(1), 3), cell < 2 ? SKIN_NORMAL : SKIN_PRESSED,
                   SKIN_SLATE_LIGHT)
            .Emblem(skin.Center(SkinArrow(cell % 2 ? far : near), 4), SKIN_GOLD, 0.6f);
    }
}

void PaintScrollGroove(CCanvas& canvas, const RectF& groove) {
    const Sdf shape = SdfBox(groove);
    CSkin(canvas).Fill(shape, SKIN_NIGHT, 0.7f).Fill(SdfOutline(shape, 0.5f), SKIN_SLATE_LIGHT, 0.7f);
}

void PaintScrollRod(CCanvas& canvas, const RectF& rod) {
    CSkin(canvas).Emblem(SkinCutBox(rod, 2.5f), SKIN_BRASS, 3);
}

}  // namespace

void PaintEdit(CCanvas& canvas) {
    CSkin skin(canvas);
    SkinSlot(skin, SkinCutBox(skin.Inside(1), 2));
}
void PaintEditFocus(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf box = SkinCutBox(skin.Inside(1), 2);
    skin.Well(box, 0.95f)
        .InnerGlow(box, SKIN_LAPIS, 5, 0.8f)
        .Rim(box, SKIN_GOLD, 1)
        .Halo(box, SKIN_CANDLE, 2, 0.6f);
}
void PaintCompletions(CCanvas& canvas) { PaintPopup(canvas); }

void PaintDropList(CCanvas& canvas) { PaintDropBox(canvas, SKIN_NORMAL); }
void PaintDropListOpen(CCanvas& canvas) { PaintDropBox(canvas, SKIN_PRESSED); }
void PaintDropListDisabled(CCanvas& canvas) { PaintDropBox(canvas, SKIN_DISABLED); }
void PaintDropListPopup(CCanvas& canvas) { PaintPopup(canvas); }

void PaintSliderTrack(CCanvas& canvas) { PaintGroove(canvas, SKIN_BRASS); }
void PaintSliderTrackDisabled(CCanvas& canvas) { PaintGroove(canvas, SKIN_PEWTER); }
void PaintSliderThumb(CCanvas& canvas) { PaintThumb(canvas, SKIN_TURQUOISE, SKIN_BRASS); }
void PaintSliderThumbDisabled(CCanvas& canvas) { PaintThumb(canvas, SKIN_ASH, SKIN_PEWTER); }

void PaintScrollArrows(CCanvas& canvas) { PaintArrows(canvas, SKIN_UP, SKIN_DOWN); }
void PaintScrollArrowsLying(CCanvas& canvas) { PaintArrows(canvas, SKIN_LEFT, SKIN_RIGHT); }
void PaintScrollTrack(CCanvas& canvas) { PaintScrollGroove(canvas, {3.5f, -8, 12.5f, 24}); }
void PaintScrollTrackLying(CCanvas& canvas) { PaintScrollGroove(canvas, {-8, 3.5f, 24, 12.5f}); }
void PaintScrollThumb(CCanvas& canvas) { PaintScrollRod(canvas, {4, 1, 12, 15}); }
void PaintScrollThumbLying(CCanvas& canvas) { PaintScrollRod(canvas, {1, 4, 15, 12}); }
