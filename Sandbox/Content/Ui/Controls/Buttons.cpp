// Buttons, their marks, and tabs.
#include "Sandbox/Content/Skin/SkinParts.h"

namespace {

constexpr RectF FACE = {3, 4, 29, 26}, SMALL_FACE = {1, 2, 29, 30};
// Darker than the stones, so that white captions are legible.
constexpr PaintColor MAIN = PaintRgb(0x17777C), FESTIVE = PaintRgb(0xA8651A);

void PaintFace(CCanvas& canvas, const RectF& face, ESkinState state, const PaintColor& color) {
    CSkin skin(canvas);
    const Sdf shape = SkinCutBox(face, face == FACE ? 4.5f : 3);
    SkinButton(skin, shape, state, state == SKIN_PRESSED ? color * 0.62f : color);
    if (state == SKIN_PRESSED) skin.Rim(shape, SKIN_BRONZE);
}

void PaintTabFace(CCanvas& canvas, float top, const PaintColor& color, const SkinMetal& metal) {
    CSkin skin(canvas);
    const Sdf tab = SkinCutBox(skin.Inside(1, top, 1, -20), 5);
    skin.Enamel(tab, color).Rim(tab, metal, 1);
}

}  // namespace

void PaintButton(CCanvas& canvas) { PaintFace(canvas, FACE, SKIN_NORMAL, SKIN_LAPIS); }
void PaintButtonDown(CCanvas& canvas) { PaintFace(canvas, FACE, SKIN_PRESSED, SKIN_LAPIS); }
void PaintButtonDisabled(CCanvas& canvas) { PaintFace(canvas, FACE, SKIN_DISABLED, SKIN_LAPIS); }
void PaintButtonMain(CCanvas& canvas) { PaintFace(canvas, FACE, SKIN_NORMAL, MAIN); }
void PaintButtonMainDown(CCanvas& canvas) { PaintFace(canvas, FACE, SKIN_PRESSED, MAIN); }
void PaintButtonFestive(CCanvas& canvas) { PaintFace(canvas, FACE, SKIN_NORMAL, FESTIVE); }
void PaintButtonFestiveDown(CCanvas& canvas) { PaintFace(canvas, FACE, SKIN_PRESSED, FESTIVE); }
void PaintButtonSmall(CCanvas& canvas) { PaintFace(canvas, SMALL_FACE, SKIN_NORMAL, SKIN_SLATE_LIGHT); }
void PaintButtonSmallDown(CCanvas& canvas) { PaintFace(canvas, SMALL_FACE, SKIN_PRESSED, SKIN_SLATE_LIGHT); }
void PaintButtonSmallDisabled(CCanvas& canvas) {
    PaintFace(canvas, SMALL_FACE, SKIN_DISABLED, SKIN_SLATE_LIGHT);
}

// Multiplies the button by twice its value, so middle grey has no effect.
void PaintHoverGlow(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        const float glow = PaintStep(0.03f, 0.25f, std::min(at.x, 1 - at.x)) * PaintStep(0.1f, 0.25f, at.y) *
                           PaintStep(0.86f, 0.7f, at.y);
        return PaintTexel{PaintMix(PAINT_WHITE * 0.5f, PaintColor{0.82f, 0.78f, 0.72f}, glow)};
    });
}

// Unchecked and checked, each also pressed; then checked and unchecked while disabled.
void PaintCheckMarks(CCanvas& canvas) {
    constexpr std::pair<bool, ESkinState> cells[] = {{false, SKIN_NORMAL},  {false, SKIN_PRESSED},
                                                     {true, SKIN_NORMAL},   {true, SKIN_PRESSED},
                                                     {true, SKIN_DISABLED}, {false, SKIN_DISABLED}};
    uint32_t cell = 0;
    for (const auto& [isChecked, state] : cells) {
        CSkin skin(canvas, cell++);
        const Sdf shape = SkinCutBox(skin.Inside(2), 2.5f);
        skin.Well(shape, 1);
        if (state == SKIN_PRESSED) skin.Enamel(shape, SKIN_LAPIS);
        skin.Rim(shape, SkinGetMetal(state));
        if (isChecked)
            skin.Emblem(SdfPlaced(SkinTick(), {10, 8}, 6.5f),
                        state == SKIN_DISABLED ? SKIN_PEWTER : SKIN_GOLD, 0.8f);
    }
}

void PaintExpandMarks(CCanvas& canvas) {
    for (uint32_t cell = 0; cell < 4; ++cell) {
        CSkin skin(canvas, cell);
        SkinButton(skin, SkinCutBox(skin.Inside(1), 3), cell % 2 ? SKIN_HOVERED : SKIN_NORMAL,
                   SKIN_SLATE_LIGHT)
            .Emblem(skin.Center(SkinArrow(cell < 2 ? SKIN_RIGHT : SKIN_DOWN), 4), SKIN_GOLD, 0.6f);
    }
}

void PaintLargeMarks(CCanvas& canvas) {
    CSkin cross(canvas, 0), tick(canvas, 1), broken(canvas, 3);
    cross.Emblem(cross.Center(SkinCross(), 10), SKIN_PEWTER, 2);
    broken.Emblem(broken.Center(SkinCross(), 10), {SKIN_GARNET * 0.5f, SKIN_GARNET * 1.3f, SKIN_IVORY}, 2);
    tick.Emblem(tick.Center(SkinTick(), 12), SKIN_GOLD, 2);
}

void PaintImageButton(CCanvas& canvas) {
    uint32_t cell = 0;
    for (const ESkinState state : {SKIN_NORMAL, SKIN_HOVERED, SKIN_DISABLED}) {
        CSkin skin(canvas, cell++);
        SkinButton(skin, SkinCutBox(skin.Inside(2, 1, 2, 2), 4), state)
            .Emblem(skin.Center(SkinArrow(SKIN_DOWN), 4), SkinGetMetal(state), 0.6f);
    }
}

void PaintTab(CCanvas& canvas) { PaintTabFace(canvas, 5, SKIN_SLATE * 1.2f, SKIN_BRONZE); }
void PaintTabSelected(CCanvas& canvas) { PaintTabFace(canvas, 2, SKIN_LAPIS, SKIN_GOLD); }
void PaintTabPanel(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf box = SkinCutBox(skin.Inside(1), 3);
    skin.Well(box, 0.5f).Rim(box, SKIN_BRASS, 1);
}
