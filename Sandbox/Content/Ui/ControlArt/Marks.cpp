// The controls' small pictures: enamel in brass, like the cursors.
#include <numbers>

#include "Sandbox/Content/Skin/Skin.h"

namespace {

void DrawPlaque(CSkin skin, const Sdf& outline, const PaintColor& enamel, const Sdf& sign) {
    const float radius = skin.GetSize().y / 2;
    const Sdf shape = skin.Center(outline, radius);
    skin.Shadow(shape, 4).Enamel(shape, enamel).Rim(shape, SKIN_BRASS, 3.5f);
    skin.Emblem(skin.Center(sign, radius), {SKIN_BRASS.middle, SKIN_IVORY, PAINT_WHITE}, 1.5f);
}

}  // namespace

// The icons also differ in shape, for players who can't distinguish the colours.
void PaintMessageIcons(CCanvas& canvas) {
    const Sdf letterI = SdfCircle({0, -0.40f}, 0.115f) | SdfBox({-0.10f, -0.17f, 0.10f, 0.44f}, 0.02f) |
                        SdfBox({-0.19f, -0.17f, 0, -0.06f}, 0.03f) |
                        SdfBox({-0.21f, 0.36f, 0.21f, 0.47f}, 0.03f);
    DrawPlaque(CSkin(canvas, 0), SdfCircle({}, 0.85f), SKIN_LAPIS, letterI);

    const Sdf triangle = SdfGrown(SdfPolygon({{0, -0.72f}, {0.76f, 0.64f}, {-0.76f, 0.64f}}), 0.14f);
    const Sdf exclamation =
        SdfGrown(SdfPolygon({{-0.05f, -0.28f}, {0.05f, -0.28f}, {0.01f, 0.18f}, {-0.01f, 0.18f}}), 0.045f) |
        SdfCircle({0, 0.43f}, 0.085f);
    DrawPlaque(CSkin(canvas, 1), triangle, SKIN_AMBER * 0.9f, exclamation);

    constexpr float sixteenthTurn = std::numbers::pi_v<float> / 8;
    const Sdf octagon = SdfPlaced(SdfGrown(SdfStar(4, 0.84f, 0.84f), 0.06f), {}, 1, sixteenthTurn);
    const Sdf cross =
        SdfLine({-0.3f, -0.3f}, {0.3f, 0.3f}, 0.1f) | SdfLine({-0.3f, 0.3f}, {0.3f, -0.3f}, 0.1f);
    DrawPlaque(CSkin(canvas, 2), octagon, SKIN_GARNET, cross);
}

// Low in its picture, since the picture is drawn slightly above its line.
void PaintBullet(CCanvas& canvas) { CSkin(canvas).Gem({10.5f, 10.5f}, 4.2f, SKIN_AMBER, SKIN_GOLD); }
