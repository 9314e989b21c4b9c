// Overlays for the icons of skills and tabards.
#include "Sandbox/Content/Skin/SkinParts.h"

void PaintSkillOverlays(CCanvas& canvas) {
    constexpr float side = 56;
    constexpr uint32_t columns = 4;
    CSkin skin(canvas);
    const auto cell = [](uint32_t index, float margin) {
        const float x = side * static_cast<float>(index % columns),
                    y = side * static_cast<float>(index / columns);
        return RectF{x + margin, y + margin, x + side - margin, y + side - margin};
    };
    const auto frame = [&](uint32_t index, const SkinMetal& metal, const PaintColor& glow, float width) {
        const Sdf shape = SkinCutBox(cell(index, 1), 4);
        skin.Fill(SdfBox(cell(index, 0)) - shape, SKIN_NIGHT)
            .InnerGlow(shape, glow, 10, 0.8f)
            .Rim(shape, metal, width);
    };
    const auto mark = [&](uint32_t index, const PaintColor& stone, ESkinDirection way) {
        frame(index, {stone * 0.4f, stone * 1.2f, PaintMix(stone, PAINT_WHITE, 0.6f)}, stone, 3);
        const RectF inside = cell(index, 11);
        skin.Emblem(SdfPlaced(SkinArrow(way), {inside.x1, inside.y0}, 6), SKIN_SILVER);
    };
    frame(0, SKIN_BRASS, SKIN_NIGHT, 2);

    const RectF middle = cell(1, side / 2);
    skin.Well(SdfBox(cell(1, 0)), 1)
        .Fill(SdfOutline(SkinLozenge({middle.x0, middle.y0}, {12, 12}), 0.7f), SKIN_SLATE_LIGHT);
    frame(1, SKIN_BRONZE, SKIN_NIGHT, 2);

    frame(2, SKIN_GOLD, SKIN_CANDLE, 3.5f);
    const RectF corners = cell(2, 6);
    for (const float x : {corners.x0, corners.x1})
        for (const float y : {corners.y0, corners.y1}) skin.Gem({x, y}, 4.8f, SKIN_GARNET, SKIN_GOLD);

    mark(3, SKIN_AMETHYST, SKIN_DOWN);
    mark(4, SKIN_JADE, SKIN_UP);
}

// Only the upper left 56 × 56 texels are visible.
void PaintSkillUnknown(CCanvas& canvas) {
    const Sdf hook = SdfRing({28, 21}, 8, 2.4f) - SdfBox({0, 21, 28, 40});
    CSkin skin(canvas);
    skin.Slate(SdfBox(skin.Inside(-1)), SKIN_SLATE_LIGHT, 1)
        .Emblem(hook | SdfLine({28, 29}, {28, 34}, 2.4f) | SdfCircle({28, 43}, 3), SKIN_BRASS, 2);
}

// Rotated, like the cape.
void PaintTabardFolds(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        const float down = 1 - at.x, fold = std::sin((at.y - 0.5f) * (30 - 10 * down));
        return PaintTexel{PAINT_WHITE * (0.92f - 0.1f * at.y + (0.04f + 0.1f * down) * fold)};
    });
}
