// Slots for items. An empty slot shows which item belongs there.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"
#include "Sandbox/Content/Skin/SkinWear.h"

namespace {

// Signs extend from −1 to 1, with y pointing down.

Sdf Hat() {
    return SdfPolygon({{-0.45f, 0.45f}, {-0.1f, -0.75f}, {0.5f, -0.9f}, {0.28f, -0.5f}, {0.45f, 0.45f}}) |
           SdfPlaced(SdfCircle({}, 1), {0, 0.55f}, 0.24f) | SdfLine({-0.82f, 0.58f}, {0.82f, 0.58f}, 0.13f);
}
Sdf Costume(bool isWoman) {
    return SkinChest(isWoman) | SdfPolygon({{-0.5f, 0.2f}, {0.5f, 0.2f}, {0.9f, 1}, {-0.9f, 1}});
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
        {0, SkinHelm()},
        {1, SkinChest(isWoman)},
        {2, SkinGloves()},
        {3, SkinLegs(isWoman)},
        {5, SkinBoots(isWoman)},
        {6, SkinSword()},
        {7, SkinShield()},
        {9, Hat()},
        {10, SkinBackpack()},
        {11, SkinBag()},
        {12, SkinPouch()},
        {NO_CAPE, Cape()},
        {18, Cape()},
        {14, Costume(isWoman)},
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
