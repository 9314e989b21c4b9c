// The slots of items, and colour swatches.
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Vq/Const/ConstColor.h"

namespace {

// Cells are 52 × 64 units, but are drawn narrower.
Sdf Slot(uint32_t cell) {
    const float x = static_cast<float>(cell % 2) * 52, y = static_cast<float>(cell / 2) * 64;
    return SkinCutBox({x + 1, y + 7, x + 51, y + 63}, 4);
}

Coord2f CellMiddle(uint32_t cell, uint32_t columns, float size) {
    return Coord2f{static_cast<float>(cell % columns) + 0.5f, static_cast<float>(cell / columns) + 0.5f} *
           size;
}

void Outlined(CSkin& skin, const Sdf& shape, const PaintColor& color) {
    skin.Fill(SdfGrown(shape, 1.5f), SKIN_NIGHT, 0.9f).Fill(shape, color);
}

}  // namespace

void PaintItemBackgrounds(CCanvas& canvas) {
    CSkin skin(canvas);
    skin.Well(Slot(0), 0.5f).InnerGlow(Slot(0), SKIN_SLATE_LIGHT, 10, 0.3f);
    skin.Fill(Slot(1), PAINT_WHITE * 0.18f, 0.92f).InnerGlow(Slot(1), PAINT_WHITE, 12, 0.7f);
    skin.Slate(Slot(2), SKIN_GARNET * 0.55f).Slate(Slot(3), SKIN_LAPIS * 0.7f);
}

void PaintItemFrames(CCanvas& canvas) {
    CSkin skin(canvas);
    skin.Rim(Slot(0), SKIN_BRONZE).InnerGlow(Slot(1), SKIN_CANDLE, 5, 0.5f).Rim(Slot(1), SKIN_GOLD, 2);
    skin.Rim(Slot(2), SKIN_PEWTER).Rim(Slot(3), SKIN_BRASS);
}

void PaintItemDigits(CCanvas& canvas) {
    constexpr uint32_t COLUMNS = 6, MARK = 11;
    CSkin skin(canvas);
    for (uint32_t digit = 0; digit < 10; ++digit)
        Outlined(skin, SdfPlaced(SkinLetters(std::to_string(digit), 0.2f), CellMiddle(digit, COLUMNS, 20), 6),
                 SKIN_IVORY);
    skin.Gem(CellMiddle(MARK, COLUMNS, 20), 7);
}

void PaintItemKeys(CCanvas& canvas) {
    constexpr uint32_t DIGITS = 10, FUNCTION_KEYS = 12;
    CSkin skin(canvas);
    for (uint32_t cell = 0; cell < DIGITS + FUNCTION_KEYS; ++cell) {
        const std::string label =
            cell < DIGITS ? std::to_string((cell + 1) % 10) : "F" + std::to_string(cell - 9);
        const Coord2f middle = CellMiddle(cell, 5, 24);
        const Sdf plate = SkinCutBox({middle.x - 10, middle.y - 8, middle.x + 10, middle.y + 8}, 3);
        const float size = 8.5f / (static_cast<float>(label.size()) * 0.7f + 1.1f);
        skin.Slate(plate)
            .Rim(plate, SKIN_BRONZE, 1)
            .Fill(SdfPlaced(SkinLetters(label, 0.2f), middle, size), SKIN_IVORY);
    }
}

void PaintItemMark(CCanvas& canvas) {
    CSkin skin(canvas);
    SkinMedal(skin, SkinTick(), SKIN_JADE);
}

void PaintItemHidden(CCanvas& canvas) {
    const Coord2f middle = {23.5f, 35};
    const Sdf parcel = SkinCutBox({8, 21, 39, 49}, 2);
    CSkin(canvas)
        .Enamel(parcel, PAINT_LEATHER)
        .Emblem(SdfLine({middle.x, 22}, {middle.x, 48}, 1) | SdfLine({9, middle.y}, {38, middle.y}, 1))
        .Gem(middle, 3.5f, SKIN_GARNET);
}

// An hourglass.
void PaintItemLoading(CCanvas& canvas) {
    CSkin skin(canvas);
    skin.Slate(SkinCutBox(skin.Inside(3), 5))
        .Emblem(SdfPolygon({{20, 18}, {44, 18}, {34, 32}, {44, 46}, {20, 46}, {30, 32}}), SKIN_BRONZE);
}

// A patch of cloth in the colour from which dyes start.
void PaintSwatch(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf patch = SkinCutBox(skin.Inside(4), 8);
    skin.Each([&](Coord2f at, PaintTexel& texel) {
        const float weave =
            NoiseSmooth(at * (1.0f / 64), {32, 8}, 3) + NoiseSmooth(at * (1.0f / 64), {8, 32}, 4);
        texel = {PaintRgb(CONST_COLOR_DYE_BASE) * (1.02f + 0.08f * weave - (at.x + at.y) / 600),
                 skin.Cover(patch(at))};
    });
}

void PaintSwatchFrames(CCanvas& canvas) {
    for (const uint32_t isLit : {0, 1}) {
        CSkin skin(canvas, isLit);
        skin.Rim(SkinCutBox(skin.Inside(1), 4.5f), isLit ? SKIN_GOLD : SKIN_BRONZE, 2);
    }
}
