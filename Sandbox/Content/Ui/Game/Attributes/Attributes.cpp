// The buttons that raise and lower an attribute, and the factions' emblems.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

void PaintFaction(CCanvas& canvas, const Sdf& sign, const PaintColor& color) {
    CSkin skin(canvas);
    SkinMedal(skin, sign, color);
}

Sdf Tile(Coord2f middle, float radians = 0) {
    return SdfPlaced(SdfBox({-0.4f, -0.4f, 0.4f, 0.4f}, 0.06f), middle, 1, radians);
}

}  // namespace

void PaintAttribSteps(CCanvas& canvas) {
    uint32_t cell = 0;
    for (const auto& [way, color] : {std::pair(1.f, SKIN_SLATE_LIGHT), {-1.f, SKIN_TURQUOISE}})
        for (const ESkinState state : {SKIN_NORMAL, SKIN_HOVERED, SKIN_PRESSED, SKIN_DISABLED}) {
            CSkin skin(canvas, cell++);
            const Sdf plate = SdfPolygon(
                {{-1, -0.8f * way}, {1, -0.8f * way}, {1, 0.5f * way}, {0, way}, {-1, 0.5f * way}});
            SkinButton(skin, skin.Center(plate, 13), state, color);
        }
}

// Three tiles are laid, and a fourth is being placed.
void PaintFaction0(CCanvas& canvas) {
    PaintFaction(
        canvas,
        Tile({-0.46f, -0.46f}) | Tile({-0.46f, 0.46f}) | Tile({0.46f, 0.46f}) | Tile({0.6f, -0.6f}, 0.35f),
        SKIN_TURQUOISE);
}

// A chisel splits a tile.
void PaintFaction1(CCanvas& canvas) {
    const Sdf half = SdfBox({-0.42f, -0.22f, 0.42f, 0.22f}, 0.05f);
    const Sdf chisel = SdfPolygon({{-0.16f, -0.7f},
                                   {0.16f, -0.7f},
                                   {0.16f, 0},
                                   {0.27f, 0.2f},
                                   {0, 0.6f},
                                   {-0.27f, 0.2f},
                                   {-0.16f, 0}}) |
                       SdfBox({-0.36f, -1.05f, 0.36f, -0.74f}, 0.08f);
    PaintFaction(
        canvas,
        chisel | SdfPlaced(half, {-0.56f, 0.62f}, 1, 0.35f) | SdfPlaced(half, {0.56f, 0.62f}, 1, -0.35f),
        SKIN_GARNET);
}

void PaintFaction2(CCanvas& canvas) { PaintFaction(canvas, SkinCrossedSwords(), SKIN_LAPIS); }

void PaintFaction3(CCanvas& canvas) {
    Sdf hall = SdfPolygon({{0, -0.95f}, {0.95f, -0.35f}, {-0.95f, -0.35f}}) |
               SdfBox({-0.9f, 0.65f, 0.9f, 0.9f}, 0.04f);
    for (const float x : {-0.6f, 0.0f, 0.6f}) hall = hall | SdfBox({x - 0.14f, -0.2f, x + 0.14f, 0.55f});
    PaintFaction(canvas, hall, SKIN_AMETHYST);
}
