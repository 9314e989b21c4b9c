// The signs of storage's panes, and of the materials.
#include "Sandbox/Content/Shape/Portrait.h"
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Things/Makers.h"
#include "Vq/Const/ConstItem.h"

namespace {

// Signs extend from −1 to 1, and leave room for a digit in the centre.

Sdf Chest() {
    const Sdf lid = SdfBox({-1, -0.9f, 1, -0.28f}, 0.3f) | SdfBox({-1, -0.55f, 1, -0.28f});
    return lid | SdfBox({-0.95f, -0.14f, 0.95f, 0.85f});
}
Sdf Shelf() {
    const Sdf boards = SdfBox({-0.95f, -0.95f, 0.95f, -0.72f}) | SdfBox({-0.95f, 0.72f, 0.95f, 0.95f});
    return boards | SdfBox({-0.95f, -0.95f, -0.7f, 0.95f}) | SdfBox({0.7f, -0.95f, 0.95f, 0.95f});
}
Sdf Crate() {
    return SdfBox({-0.95f, -0.95f, 0.95f, 0.95f}) - SdfLine({-1, -0.5f}, {1, -0.5f}, 0.07f) -
           SdfLine({-1, 0.62f}, {1, 0.62f}, 0.07f);
}
Sdf Shed() {
    return SdfPolygon({{0, -1},
                       {1, -0.2f},
                       {0.8f, -0.2f},
                       {0.8f, 0.9f},
                       {-0.8f, 0.9f},
                       {-0.8f, -0.2f},
                       {-1, -0.2f}}) -
           (SdfBox({-0.3f, 0.1f, 0.3f, 1}) - SdfLine({-0.3f, 0.1f}, {0.3f, 0.9f}, 0.06f));
}
Sdf Bars() {
    const Sdf bar = SdfPolygon({{-0.3f, -0.28f}, {0.3f, -0.28f}, {0.46f, 0.28f}, {-0.46f, 0.28f}});
    return SdfPlaced(bar, {0, -0.42f}) | SdfPlaced(bar, {-0.52f, 0.42f}) | SdfPlaced(bar, {0.52f, 0.42f});
}

void PaintPane(CCanvas& canvas, uint32_t cell, const Sdf& sign, const SkinMetal& metal, char digit) {
    CSkin skin(canvas, cell);
    const Sdf placed = skin.Center(sign, 11.5f);
    skin.Shadow(placed, 2.5f).Emblem(placed, metal, 1.2f);
    if (!digit) return;
    const Sdf numeral = SdfPlaced(SkinLetters({&digit, 1}, 0.24f), {16, 18.5f}, 5.6f);
    skin.Fill(SdfGrown(numeral, 1.1f), SKIN_NIGHT, 0.85f).Fill(numeral, SKIN_IVORY);
}

CCanvas Photograph(const HeldThing& thing, uint32_t edge) {
    const CSculpture sculpture = thing.sculpt();
    return PortraitPaint(sculpture.GetMesh().Turned(thing.pose), sculpture.Bake({.keepsAlpha = true}),
                         {edge, edge})
        .picture;
}

}  // namespace

void PaintStorageTabs(CCanvas& canvas) {
    constexpr uint32_t CRATES = 4, SHELVES = 8, SHED = 12, ANNIVERSARY = 16, MATERIALS = 17;
    for (uint32_t number = 0; number < 4; ++number) {
        const char digit = static_cast<char>('1' + number);
        PaintPane(canvas, number, Chest(), SKIN_GOLD, digit);
        PaintPane(canvas, CRATES + number, Crate(), SKIN_BRONZE, digit);
        PaintPane(canvas, SHELVES + number, Shelf(), SKIN_BRASS, digit);
    }
    PaintPane(canvas, SHED, Shed(), SKIN_BRASS, 0);
    PaintPane(canvas, ANNIVERSARY, Chest(), SkinTinted(SKIN_GARNET), 0);
    CSkin(canvas, ANNIVERSARY).Emblem(SdfPlaced(SdfStar(5, 1, 0.45f), {16, 19}, 6), SKIN_GOLD, 1);
    PaintPane(canvas, MATERIALS, Bars(), SKIN_SILVER, 0);
}

// The pictures of the materials' models, at a quarter of their size.
void PaintElements(CCanvas& canvas) {
    constexpr int32_t EDGE = 16, SCALE = 4, ROW = 8;
    for (uint32_t element = 0; const HeldThing& thing : ListMaterials()) {
        const CCanvas large = Photograph(thing, EDGE * SCALE);
        const auto cell = static_cast<int32_t>(ConstItemGetElement(element++).cell);
        for (int32_t y = 0; y < EDGE; ++y)
            for (int32_t x = 0; x < EDGE; ++x) {
                PaintTexel& texel = canvas.At(cell % ROW * EDGE + x, cell / ROW * EDGE + y);
                PaintColor sum = {};
                float alpha = 0;
                for (int32_t part = 0; part < SCALE * SCALE; ++part) {
                    const PaintTexel& from = large.At(x * SCALE + part % SCALE, y * SCALE + part / SCALE);
                    sum = sum + from.color * from.alpha;
                    alpha += from.alpha;
                }
                texel = {alpha > 0 ? sum * (1 / alpha) : SKIN_NIGHT, alpha / (SCALE * SCALE)};
            }
    }
}

void PaintElementGround(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf tile = SkinCutBox(skin.Inside(0), 2);
    skin.Well(tile, 0.9f).InnerGlow(tile, SKIN_SLATE_LIGHT, 5, 0.5f).Rim(tile, SKIN_BRONZE, 1);
}

// Some possible results of salvaging.
void PaintSalvage(CCanvas& canvas) {
    constexpr int32_t CELL = 3 * 128, EDGE = 76;
    constexpr struct {
        EItemElementForm form;
        uint32_t stuff;
        Coord2i corner;
    } HEAP[] = {
        {ITEM_FORM_TIMBER, 1, {26, 4}}, {ITEM_FORM_CLOTH, 3, {2, 46}}, {ITEM_FORM_INGOT, 1, {50, 48}}};
    const TArray<HeldThing> things = ListMaterials();
    for (const auto& [form, stuff, corner] : HEAP) {
        const CCanvas picture = Photograph(things[ConstItemGetElementOf(form, stuff)], EDGE);
        for (int32_t y = 0; y < EDGE; ++y)
            for (int32_t x = 0; x < EDGE; ++x) {
                const PaintTexel& from = picture.At(x, y);
                canvas.At(CELL + corner.x + x, corner.y + y).Cover(from.color, from.alpha);
            }
    }
}
