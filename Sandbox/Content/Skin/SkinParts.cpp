#include "Sandbox/Content/Skin/SkinParts.h"

const SkinMetal& SkinGetMetal(ESkinState state) {
    return state == SKIN_DISABLED ? SKIN_PEWTER : state == SKIN_HOVERED ? SKIN_GOLD : SKIN_BRASS;
}

CSkin& SkinButton(CSkin& skin, const Sdf& shape, ESkinState state, const PaintColor& color) {
    if (state == SKIN_DISABLED) return skin.Fill(shape, SKIN_ASH * 0.7f, 0.85f).Rim(shape, SKIN_PEWTER, 1);
    if (state != SKIN_PRESSED) skin.Shadow(shape, 4, 0.75f);
    return skin.Enamel(shape, state == SKIN_HOVERED ? color * 1.4f : color, state == SKIN_PRESSED)
        .Rim(shape, SkinGetMetal(state), skin.GetSize().y < 24 ? 1 : 1.5f);
}

CSkin& SkinSlot(CSkin& skin, const Sdf& shape, const SkinMetal& metal) {
    return skin.Well(shape).Rim(shape, metal, 1);
}

CSkin& SkinMedal(CSkin& skin, const Sdf& sign, const PaintColor& color) {
    const float radius = std::min(skin.GetSize().x, skin.GetSize().y) * 0.44f;
    const Sdf disc = SdfCircle(skin.GetMiddle(), radius);
    return skin.Shadow(disc, radius / 8)
        .Enamel(disc, color)
        .Rim(disc, SKIN_BRASS, radius / 7)
        .Emblem(skin.Center(sign, radius * 0.62f), SKIN_GOLD, radius / 12);
}

CSkin& SkinWindow(CSkin& skin, const RectF& plate, float alpha) {
    constexpr float cut = 6, ornament = 31;
    const Sdf shape = SkinCutBox(plate, cut);
    skin.Shadow(shape, 8, 0.7f).Slate(shape, SKIN_SLATE, alpha);
    // The distances from the nearest corner.
    const auto fold = [=](Coord2f at) {
        return Coord2f{std::min(at.x - plate.x0, plate.x1 - at.x),
                       std::min(at.y - plate.y0, plate.y1 - at.y)};
    };
    const auto inCorners = [&](const Sdf& piece) -> Sdf {
        return [=](Coord2f at) { return piece(fold(at)); };
    };
    skin.Mosaic(shape, 3.2f, [&](Coord2f at) {
        const auto [x, y] = fold(at);
        return 0.7f * PaintStep(ornament, 2, x + y + 0.5f * std::min(x, y) - 11) *
               PaintStep(ornament, 24, std::max(x, y));
    });
    skin.Fill(SdfOutline(SdfGrown(shape, -4.5f), 0.4f), SKIN_BRASS.middle, 0.3f).Rim(shape, SKIN_BRASS, 2);
    // A fitting that gets thinner along both edges, and holds a stone.
    const Sdf arm =
        SdfPolygon({{2, -1.5f}, {15, -1.5f}, {18, -0.4f}, {29, 1}, {18, 2.4f}, {15, 3.5f}, {2, 3.5f}});
    skin.Emblem(inCorners([=](Coord2f at) {
                    return std::min(arm(at), arm({at.y, at.x}));
                }),
                SKIN_BRASS, 1.8f);
    for (const float y : {plate.y0 + 2, plate.y1 - 2})
        for (const float x : {plate.x0 + 2, plate.x1 - 2}) skin.Gem({x, y}, 6.5f);
    return skin;
}

CSkin& SkinBar(CSkin& skin, const PaintColor& color, float edge) {
    return skin.Each([&](Coord2f at, PaintTexel& texel) {
        const float down = at.y / skin.GetSize().y;
        const PaintColor body =
            color * (1.15f - 0.55f * PaintStep(0.15f, 0.8f, down) + 0.22f * PaintStep(0.75f, 1, down));
        const PaintColor full = PaintMix(body, PAINT_WHITE, 0.3f * PaintStep(0.42f, 0.05f, down));
        const PaintColor empty = PaintMix(SKIN_NIGHT, PaintMix(SKIN_SLATE, color, 0.16f), down * 0.8f);
        const float cover = skin.Cover(at.x - edge);
        texel = {PaintMix(empty, full, cover), PaintMix(0.88f, 1, cover)};
    });
}
