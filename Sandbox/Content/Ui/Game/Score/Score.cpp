// The icons of score boxes. Teams tint them, so they use the colour that dyes start from.
#include "Sandbox/Content/Skin/Skin.h"
#include "Sandbox/Content/Skin/SkinSigns.h"
#include "Vq/Const/ConstColor.h"

namespace {

// Signs, from −1 to 1

Sdf Banner() {
    return SdfBox({-0.75f, -1, -0.58f, 1}) |
           SdfPolygon({{-0.5f, -0.95f}, {0.9f, -0.95f}, {0.5f, -0.45f}, {0.9f, 0.05f}, {-0.5f, 0.05f}});
}
Sdf Shield() { return SdfPolygon({{-0.8f, -0.85f}, {0.8f, -0.85f}, {0.8f, 0.15f}, {0, 1}, {-0.8f, 0.15f}}); }
Sdf Gate() {
    const Sdf arch = SdfCircle({0, -0.1f}, 0.9f) | SdfBox({-0.9f, -0.1f, 0.9f, 0.95f});
    return arch - (SdfCircle({0, 0}, 0.5f) | SdfBox({-0.5f, 0, 0.5f, 1}));
}
Sdf Skull() {
    return (SdfCircle({0, -0.2f}, 0.78f) | SdfBox({-0.42f, 0.2f, 0.42f, 0.9f}, 0.1f)) -
           SdfCircle({-0.32f, -0.12f}, 0.22f) - SdfCircle({0.32f, -0.12f}, 0.22f);
}
Sdf Tower() {
    return SdfPolygon({{-0.5f, 0.95f}, {-0.38f, -0.4f}, {0.38f, -0.4f}, {0.5f, 0.95f}}) |
           (SdfBox({-0.62f, -0.95f, 0.62f, -0.35f}) - SdfBox({-0.3f, -1, -0.12f, -0.7f}) -
            SdfBox({0.12f, -1, 0.3f, -0.7f}));
}
Sdf Chest() { return SdfBox({-0.9f, -0.6f, 0.9f, 0.75f}, 0.15f) - SdfBox({-0.9f, -0.12f, 0.9f, 0.02f}); }
Sdf Flame() {
    return SdfPolygon({{0.1f, -1.05f},
                       {0.6f, -0.2f},
                       {0.7f, 0.4f},
                       {0.35f, 0.95f},
                       {-0.35f, 0.95f},
                       {-0.7f, 0.35f},
                       {-0.45f, -0.2f},
                       {-0.2f, 0.1f}});
}

}  // namespace

void PaintScoreIcons(CCanvas& canvas) {
    const struct {
        uint32_t cell;
        Sdf sign;
    } icons[] = {
        {0, Banner()},
        {1, Shield()},
        {2, SkinCrossedSwords()},
        {3, SkinCrown()},
        {4, Skull()},
        {5, Gate()},
        {6, Tower()},
        {7, Chest()},
        {8, SkinHeart()},
        {9, Flame()},
        {10, SdfStar(5, 1, 0.45f)},
        {14, SkinPerson()},
        {16, SkinHourglass()},
        {17, SkinLozenge({}, {0.8f, 1})},
    };
    const SkinMetal metal = SkinTinted(PaintRgb(CONST_COLOR_DYE_BASE));
    for (const auto& [cell, sign] : icons) {
        CSkin skin(canvas, cell);
        const Sdf shape = skin.Center(sign, 19);
        skin.Shadow(shape, 4).Emblem(shape, metal, 3);
    }
}
