// The pictures and sounds of character creation.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Audio/Synth.h"
#include "Sandbox/Content/Skin/SkinParts.h"

// An arched niche in a mosaic wall, lit behind the character's head.
void PaintCardNiche(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf wall = SdfBox(skin.Inside(-2));
    const Sdf niche = SdfCircle({128, 140}, 108) | SdfBox({20, 140, 236, 600});
    skin.Fill(wall, SKIN_SLATE * 0.7f).Mosaic(wall - niche, 11, [](Coord2f) { return 0.55f; });
    skin.Each([&](Coord2f at, PaintTexel& texel) {
        const float light = PaintStep(300, 20, MathLength(at - Coord2f{128, 150}));
        texel.Cover(PaintMix(SKIN_SLATE * 0.6f, SKIN_TURQUOISE * 0.8f, light), skin.Cover(niche(at)));
    });
    skin.InnerGlow(niche, SKIN_NIGHT, 22, 0.7f).Rim(niche, SKIN_BRASS, 4);
}

void PaintCreateLabel(CCanvas& canvas) {
    CSkin skin(canvas);
    skin.Slate(SkinCutBox(skin.Inside(1, 2, -20, 2), 6), SKIN_SLATE, 0.92f)
        .Fill(SdfBox({8, 29, 256, 30}), SKIN_BRASS.middle)
        .Fade([](Coord2f at) { return PaintStep(250, 130, at.x); })
        .Gem({12, 16}, 5.5f);
}

void PaintCreateCell(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf plate = SkinCutBox(skin.Inside(1), 2);
    skin.Fill(plate, SKIN_SLATE_LIGHT * 1.25f)
        .InnerGlow(plate, SKIN_NIGHT, 20, 0.7f)
        .Rim(plate, SKIN_BRONZE, 1.2f);
}

void PaintCreateStep(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf plate = SkinCutBox(skin.Inside(3, 2, 3, 2), 8);
    skin.Enamel(plate, SKIN_LAPIS).Rim(plate, SKIN_GOLD);
}

// A completed step is a stone in its setting, and a future one the setting alone.
void PaintCreateStepMarks(CCanvas& canvas) {
    CSkin done(canvas, 1), ahead(canvas, 2);
    done.Gem(done.GetMiddle(), 10);
    SkinSlot(ahead, SkinLozenge(ahead.GetMiddle(), {10, 10}), SKIN_BRASS);
}

// A line of light from the character's head to the handle.
void PaintCreateArm(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf thread = SdfLine({0, 16}, {450, 16}, 0.8f);
    skin.Halo(thread, SKIN_NIGHT, 3, 0.5f).Fill(thread, SKIN_CANDLE).Fade([](Coord2f at) {
        return PaintStep(0, 60, at.x);
    });
    const Sdf grip = SdfPolygon({{430, 16}, {446, 5}, {504, 5}, {508, 9}, {508, 23}, {504, 27}, {446, 27}});
    SkinButton(skin, grip, SKIN_NORMAL, SKIN_TURQUOISE)
        .Emblem(SdfPlaced(SkinArrow(SKIN_UP), {466, 16}, 6) | SdfPlaced(SkinArrow(SKIN_DOWN), {486, 16}, 6),
                SKIN_GOLD);
}

// Drawn narrow and as high as the screen.
void PaintCreateRod(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        const auto line = static_cast<uint32_t>(at.y * 512);
        const bool isNotch = line % 8 == 0 && at.x < (line % 40 ? 0.4f : 0.75f);
        const float round = std::sin(MATH_PI * (0.15f + 0.8f * at.x));
        return PaintTexel{isNotch ? SKIN_BRASS.dark : PaintMix(SKIN_BRASS.dark, SKIN_BRASS.middle, round)};
    });
}

void PaintCreateMarker(CCanvas& canvas) {
    CSkin skin(canvas);
    SkinSlot(skin, SkinCutBox(skin.Inside(1), 4), SKIN_BRASS);
}

// The mouse's right button and its wheel are lit.
void PaintCreateMouse(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf body = SdfBox({9, 30, 55, 104}, 21), wheel = SdfBox({28.5f, 40, 35.5f, 56}, 3.4f);
    skin.Shadow(body, 4)
        .Enamel(body, SKIN_SLATE_LIGHT)
        .Enamel(body & SdfBox({32, 0, 64, 64}), SKIN_TURQUOISE);
    skin.Fill(SdfLine({10, 64}, {54, 64}, 0.6f) | SdfLine({32, 31}, {32, 64}, 0.6f), SKIN_BRASS.middle)
        .Rim(body);
    skin.Emblem(
        wheel | SdfPlaced(SkinArrow(SKIN_LEFT), {18, 17}, 7) | SdfPlaced(SkinArrow(SKIN_RIGHT), {46, 17}, 7),
        SKIN_GOLD);
}

// By equipment slot, beginning with the chest.
void PaintCreatePieces(CCanvas& canvas) {
    const Sdf chest = SdfPolygon({{-0.9f, -0.5f},
                                  {-0.35f, -0.85f},
                                  {0, -0.55f},
                                  {0.35f, -0.85f},
                                  {0.9f, -0.5f},
                                  {0.75f, 0},
                                  {0.5f, -0.15f},
                                  {0.5f, 0.85f},
                                  {-0.5f, 0.85f},
                                  {-0.5f, -0.15f},
                                  {-0.75f, 0}});
    const Sdf legs = SdfPolygon({{-0.5f, -0.85f},
                                 {0.5f, -0.85f},
                                 {0.65f, 0.9f},
                                 {0.2f, 0.9f},
                                 {0, -0.2f},
                                 {-0.2f, 0.9f},
                                 {-0.65f, 0.9f}});
    const Sdf helm =
        (SdfCircle({0, 0}, 0.75f) | SdfBox({-0.75f, 0, 0.75f, 0.75f})) - SdfBox({-0.4f, 0, 0.4f, 1});
    const Sdf boot = SdfPolygon(
        {{-0.6f, -0.85f}, {0.1f, -0.85f}, {0.1f, 0.2f}, {0.8f, 0.5f}, {0.8f, 0.85f}, {-0.6f, 0.85f}});
    const Sdf glove =
        SdfBox({-0.45f, -0.85f, 0.35f, 0.85f}, 0.3f) | SdfLine({0.2f, 0.3f}, {0.7f, -0.2f}, 0.17f);
    for (uint32_t cell = 2; const Sdf& sign : {chest, legs, helm, boot, glove}) {
        CSkin skin(canvas, cell++);
        skin.Emblem(skin.Center(sign, 14));
    }
}

CSynth SynthCreateNotch() {
    return CSynth(0.08f).AddTone({.envelope = {.decay = 0.008f}, .frequency = 1175, .partials = SYNTH_WOOD});
}

// A quill on paper.
CSynth SynthCreateTyped() {
    return CSynth(0.1f).AddNoise(
        {.envelope = {.attack = 0.012f, .decay = 0.012f}, .frequency = 4200, .glide = -5, .resonance = 2});
}
