// The menu of the skill lists.
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

Sdf Tiles(uint32_t columns, uint32_t rows) {
    constexpr float GAP = 0.14f;
    const Coord2f size = {2.f / static_cast<float>(columns), 2.f / static_cast<float>(rows)};
    Sdf tiles = [](Coord2f) { return 9.f; };
    for (uint32_t tile = 0; tile < columns * rows; ++tile) {
        const float x = static_cast<float>(tile % columns) * size.x - 1;
        const float y = static_cast<float>(tile / columns) * size.y - 1;
        tiles = tiles | SdfBox({x + GAP, y + GAP, x + size.x - GAP, y + size.y - GAP});
    }
    return tiles;
}

Sdf Steps() {
    return SdfBox({-0.95f, 0.2f, -0.45f, 0.9f}) | SdfBox({-0.25f, -0.3f, 0.25f, 0.9f}) |
           SdfBox({0.45f, -0.9f, 0.95f, 0.9f});
}

Sdf Book() {
    const auto page = [](float side) {
        return SdfPolygon({{0.1f * side, -0.5f}, {side, -0.8f}, {side, 0.55f}, {0.1f * side, 0.85f}});
    };
    return page(-1) | page(1);
}

Sdf Person() {
    return SdfCircle({0, -0.5f}, 0.45f) | (SdfCircle({0, 0.95f}, 0.85f) & SdfBox({-1, 0, 1, 0.95f}));
}

Sdf Shapes() {
    return SdfPolygon({{0, -1}, {0.55f, -0.1f}, {-0.55f, -0.1f}}) | SdfCircle({-0.55f, 0.55f}, 0.43f) |
           SdfBox({0.15f, 0.15f, 0.95f, 0.95f});
}

Sdf Card() { return SdfBox({-0.6f, -0.9f, 0.6f, 0.9f}, 0.1f); }

Sdf MarkedCard() { return Card() - SkinLozenge({}, {0.3f, 0.5f}); }

Sdf Cards() {
    const auto front = [](const Sdf& card) { return SdfPlaced(card, {0.3f, 0.05f}, 0.95f, 0.25f); };
    return (SdfPlaced(Card(), {-0.35f, 0}, 0.95f, -0.25f) - SdfGrown(front(Card()), 0.16f)) |
           front(MarkedCard());
}

}  // namespace

void PaintSkillMenuGrounds(CCanvas& canvas) {
    for (const ESkinState state : {SKIN_NORMAL, SKIN_HOVERED, SKIN_PRESSED, SKIN_DISABLED}) {
        CSkin skin(canvas, state);
        const Sdf plate = SkinCutBox(skin.Inside(4), 3);
        if (state == SKIN_HOVERED)
            skin.Halo(plate, SKIN_CANDLE, 3, 0.5f)
                .InnerGlow(plate, SKIN_CANDLE, 4, 0.3f)
                .Rim(plate, SKIN_GOLD);
        else
            SkinButton(skin, plate, state);
    }
}

void PaintSkillMenuSigns(CCanvas& canvas) {
    const Sdf star = SdfStar(5, 1.1f, 0.48f), tile = SkinCutBox({-0.8f, -0.8f, 0.8f, 0.8f}, 0.3f);
    const Sdf signs[] = {
        tile - SdfPlaced(star, {}, 0.65f),  // all skills
        tile,                               // the plain ones
        star,                               // the elite ones
        SkinTick(),                         // with those that are known
        SkinCross(),                        // without them
        Steps(),                            // by attribute
        Book(),                             // by chapter
        SkinLozenge({}, {0.7f, 1}),         // by cost
        Person(),                           // by profession
        SkinCircling(),                     // by recharge
        Shapes(),                           // by type
        SkinHourglass(),                    // by activation
        Tiles(2, 2),                        // large icons
        Tiles(3, 3),                        // small icons
        Tiles(1, 3),                        // rows
        Cards(),                            // the whole deal
        MarkedCard(),                       // one's own deck
    };
    for (uint32_t cell = 0; const Sdf& sign : signs)
        for (const SkinMetal& metal : {SKIN_GOLD, SKIN_SILVER, SKIN_PEWTER}) {
            CSkin skin(canvas, cell++);
            skin.Emblem(skin.Center(sign, 7.2f), metal, 0.7f);
        }
}
