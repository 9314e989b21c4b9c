// The buttons of the commanders' windows.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

Sdf Shield() {
    return SdfPolygon({{-0.85f, -0.85f},
                       {0, -1},
                       {0.85f, -0.85f},
                       {0.8f, 0.1f},
                       {0.5f, 0.65f},
                       {0, 1.05f},
                       {-0.5f, 0.65f},
                       {-0.8f, 0.1f}});
}

Sdf Paw() {
    Sdf paw = SdfBox({-0.5f, 0.05f, 0.5f, 0.8f}, 0.34f);
    for (const Coord2f toe : {Coord2f{-0.74f, -0.1f}, {-0.29f, -0.55f}, {0.29f, -0.55f}, {0.74f, -0.1f}})
        paw = paw | SdfCircle(toe, 0.24f);
    return paw;
}

// Three scratches of a claw.
Sdf Claws() {
    const Sdf stroke = SdfPolygon({{0.2f, -1}, {0.1f, -0.1f}, {-0.3f, 1}, {-0.2f, -0.1f}});
    return SdfPlaced(stroke, {-0.6f, 0.1f}, 0.85f) | stroke | SdfPlaced(stroke, {0.6f, -0.1f}, 0.85f);
}

// An arrow that goes up to something and back.
Sdf TurnBack() {
    const Sdf bow = SdfRing({0, -0.3f}, 0.5f, 0.17f) & SdfBox({-1, -1.2f, 1, -0.3f});
    return bow | SdfBox({0.33f, -0.32f, 0.67f, 0.95f}) | SdfBox({-0.67f, -0.32f, -0.33f, 0.3f}) |
           SdfPolygon({{-1, 0.2f}, {0, 0.2f}, {-0.5f, 0.95f}});
}

Sdf Crosshair() {
    Sdf cross = SdfRing({}, 0.62f, 0.13f) | SdfCircle({}, 0.17f);
    for (const Coord2f way : {Coord2f{1, 0}, {-1, 0}, {0, 1}, {0, -1}})
        cross = cross | SdfLine(way * 0.45f, way, 0.1f);
    return cross;
}

// The chosen button is coloured and lit.
void PaintButton(CCanvas& canvas, uint32_t cell, ESkinState state, const PaintColor& color, const Sdf& sign) {
    CSkin skin(canvas, cell);
    const Sdf plate = SkinCutBox(skin.Inside(2), 4);
    const bool isLit = state == SKIN_PRESSED;
    SkinButton(skin, plate, isLit ? SKIN_HOVERED : state, isLit ? color : SKIN_SLATE_LIGHT);
    if (isLit) skin.InnerGlow(plate, SKIN_CANDLE, 5, 0.5f).Rim(plate, SKIN_GOLD);
    skin.Emblem(skin.Center(sign, 9), isLit ? SKIN_GOLD : state == SKIN_DISABLED ? SKIN_PEWTER : SKIN_SILVER);
}

void PaintModes(CCanvas& canvas, const Sdf& fight, const Sdf& guard) {
    uint32_t cell = 0;
    for (const auto& [color, sign] :
         {std::pair(SKIN_GARNET, fight), {SKIN_TURQUOISE, guard}, {SKIN_JADE, TurnBack()}})
        for (const ESkinState state : {SKIN_NORMAL, SKIN_PRESSED})
            PaintButton(canvas, cell++, state, color, sign);
}

}  // namespace

void PaintCommanderModes(CCanvas& canvas) { PaintModes(canvas, SkinCrossedSwords(), Shield()); }

void PaintCommanderPetModes(CCanvas& canvas) {
    PaintModes(canvas, Claws(), Shield() - SdfPlaced(Paw(), {0, -0.1f}, 0.55f));
}

void PaintCommanderTarget(CCanvas& canvas) {
    uint32_t cell = 0;
    for (const ESkinState state : {SKIN_NORMAL, SKIN_PRESSED, SKIN_DISABLED})
        PaintButton(canvas, cell++, state, SKIN_GARNET, Crosshair());
    PaintButton(canvas, cell, SKIN_NORMAL, SKIN_AMBER,
                SdfPlaced(SkinArrow(SKIN_DOWN), {0, -0.25f}, 0.75f) | SdfBox({-0.9f, 0.7f, 0.9f, 0.95f}));
}
