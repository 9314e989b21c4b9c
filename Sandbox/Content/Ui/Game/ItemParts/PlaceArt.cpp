// Places for items. An empty one shows what belongs there.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

// Signs reach from −1 to 1, with y down.

Sdf Helm() {
    return (SdfCircle({0, -0.1f}, 0.75f) | SdfBox({-0.75f, -0.1f, 0.75f, 0.8f}, 0.1f)) -
           (SdfBox({-0.5f, 0, 0.5f, 0.2f}, 0.06f) | SdfBox({-0.1f, 0.1f, 0.1f, 1}));
}
Sdf Chest(bool isWoman) {
    const float waist = isWoman ? 0.34f : 0.52f, hem = isWoman ? 0.62f : 0.5f;
    return SdfPolygon({{-0.95f, -0.45f},
                       {-0.4f, -0.9f},
                       {0, -0.6f},
                       {0.4f, -0.9f},
                       {0.95f, -0.45f},
                       {0.75f, 0},
                       {0.52f, -0.2f},
                       {waist, 0.3f},
                       {hem, 0.9f},
                       {-hem, 0.9f},
                       {-waist, 0.3f},
                       {-0.52f, -0.2f},
                       {-0.75f, 0}});
}
Sdf Gloves() {
    const Sdf glove = SdfBox({-0.3f, -0.85f, 0.25f, 0.2f}, 0.2f) |
                      SdfBox({-0.38f, 0.25f, 0.33f, 0.85f}, 0.05f) |
                      SdfLine({0.2f, 0}, {0.52f, -0.4f}, 0.13f);
    return SdfPlaced(glove, {-0.42f, 0.1f}, 0.85f) | SdfPlaced(glove, {0.5f, -0.1f}, 0.85f);
}
Sdf Legs(bool isWoman) {
    if (isWoman)
        return SdfPolygon({{-0.4f, -0.85f}, {0.4f, -0.85f}, {0.85f, 0.75f}, {0, 0.92f}, {-0.85f, 0.75f}}) -
               SdfLine({0.15f, -0.2f}, {0.32f, 0.9f}, 0.04f);
    return SdfPolygon({{-0.52f, -0.85f},
                       {0.52f, -0.85f},
                       {0.68f, 0.9f},
                       {0.2f, 0.9f},
                       {0, -0.2f},
                       {-0.2f, 0.9f},
                       {-0.68f, 0.9f}});
}
Sdf Boots(bool isWoman) {
    const float shaft = isWoman ? -0.95f : -0.7f;
    return SdfPolygon(
        {{-0.55f, shaft}, {0.1f, shaft}, {0.12f, 0.2f}, {0.75f, 0.45f}, {0.75f, 0.8f}, {-0.55f, 0.8f}});
}
Sdf Sword() {
    const Sdf sword =
        SdfPolygon({{0, -1.25f}, {0.17f, -0.95f}, {0.15f, 0.5f}, {-0.15f, 0.5f}, {-0.17f, -0.95f}}) |
        SdfLine({-0.42f, 0.55f}, {0.42f, 0.55f}, 0.09f) | SdfLine({0, 0.55f}, {0, 1}, 0.08f) |
        SdfCircle({0, 1.08f}, 0.14f);
    return SdfPlaced(sword, {}, 0.92f, MATH_PI / 5);
}
Sdf Shield() {
    return SdfPolygon(
               {{-0.75f, -0.75f}, {0, -0.92f}, {0.75f, -0.75f}, {0.68f, 0.2f}, {0, 0.95f}, {-0.68f, 0.2f}}) -
           SkinLozenge({0, -0.05f}, {0.22f, 0.34f});
}
Sdf Hat() {
    return SdfPolygon({{-0.45f, 0.45f}, {-0.1f, -0.75f}, {0.5f, -0.9f}, {0.28f, -0.5f}, {0.45f, 0.45f}}) |
           SdfPlaced(SdfCircle({}, 1), {0, 0.55f}, 0.24f) | SdfLine({-0.82f, 0.58f}, {0.82f, 0.58f}, 0.13f);
}
Sdf Costume(bool isWoman) {
    return Chest(isWoman) | SdfPolygon({{-0.5f, 0.2f}, {0.5f, 0.2f}, {0.9f, 1}, {-0.9f, 1}});
}
Sdf Cape() {
    return SdfPolygon({{-0.35f, -0.9f},
                       {0.35f, -0.9f},
                       {0.85f, 0.85f},
                       {0.42f, 0.68f},
                       {0, 0.9f},
                       {-0.42f, 0.68f},
                       {-0.85f, 0.85f}});
}

Sdf Ground() { return SkinCutBox({1, 1, 51, 63}, 4); }

void PaintPlaces(CCanvas& canvas, bool isWoman) {
    const SkinMetal faint = SkinTinted(PaintRgb(0x8296B4));
    constexpr uint32_t CURRENT_BAG = 13, WORN = 16, NO_CAPE = 17;
    const std::pair<uint32_t, Sdf> signs[] = {
        {0, Helm()},       {1, Chest(isWoman)}, {2, Gloves()}, {3, Legs(isWoman)},     {5, Boots(isWoman)},
        {6, Sword()},      {7, Shield()},       {9, Hat()},    {10, SkinBackpack()},   {11, SkinBag()},
        {12, SkinPouch()}, {NO_CAPE, Cape()},   {18, Cape()},  {14, Costume(isWoman)},
    };
    for (const auto& [cell, sign] : signs) {
        CSkin skin(canvas, cell);
        skin.Well(Ground()).InnerGlow(Ground(), SKIN_SLATE_LIGHT, 10, 0.3f);
        const Sdf placed = SdfPlaced(sign, {26, 32}, 19);
        if (cell == NO_CAPE)
            skin.Fill(SdfOutline(placed, 1), faint.middle, 0.7f);
        else
            skin.Emblem(placed, faint);
    }
    CSkin current(canvas, CURRENT_BAG), worn(canvas, WORN);
    current.Enamel(Ground(), SKIN_LAPIS).InnerGlow(Ground(), SKIN_CANDLE, 9, 0.6f);
    worn.Well(Ground()).InnerGlow(Ground(), SKIN_TURQUOISE, 12, 0.35f);
}

}  // namespace

void PaintPlacesMan(CCanvas& canvas) { PaintPlaces(canvas, false); }
void PaintPlacesWoman(CCanvas& canvas) { PaintPlaces(canvas, true); }

void PaintGold(CCanvas& canvas) {
    for (uint32_t cell = 0; const SkinMetal& metal : {SKIN_SILVER, SKIN_GOLD}) {
        CSkin skin(canvas, cell++);
        const Sdf coin = skin.Center(SdfCircle({}, 1), 12);
        skin.Shadow(coin, 3, 0.5f).Emblem(coin, metal, 2);
        skin.Fill(skin.Center(SdfRing({}, 1, 0.07f), 9), metal.dark, 0.55f)
            .Emblem(skin.Center(SdfStar(4, 1, 0.42f), 7), metal, 1.5f);
    }
}

void PaintTrash(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf bin = SdfPolygon({{6, 10}, {26, 10}, {23.5f, 30}, {8.5f, 30}});
    skin.Shadow(bin, 2).Emblem(bin, SKIN_BRONZE, 2);
    for (const float x : {11.5f, 16.0f, 20.5f})
        skin.Fill(SdfLine({x, 14}, {16 + (x - 16) * 0.8f, 27}, 0.8f), SKIN_NIGHT, 0.75f);
    skin.Emblem(SdfBox({4, 5.5f, 28, 9}, 1.5f) | SdfBox({13, 2, 19, 6}, 1.5f), SKIN_BRASS);
}
