// The signs of a skill's costs and times.
#include "Sandbox/Content/Skin/Skin.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

Sdf Drop() { return SdfCircle({0, 0.35f}, 0.6f) | SdfPolygon({{0, -1}, {0.52f, 0.05f}, {-0.52f, 0.05f}}); }

Sdf Bolt() {
    return SdfPolygon(
        {{0.35f, -1}, {-0.6f, 0.15f}, {-0.05f, 0.15f}, {-0.35f, 1}, {0.6f, -0.2f}, {0.08f, -0.2f}});
}

}  // namespace

void PaintSkillStats(CCanvas& canvas) {
    const struct {
        uint32_t cell;
        Sdf sign;
        PaintColor color;
    } signs[] = {
        {0, SkinChevron(SKIN_LEFT), PaintRgb(0x58A8F0)},
        {1, SkinLozenge({}, {0.7f, 1}), PaintRgb(0x58A8F0)},
        {2, SkinHourglass(), SKIN_CANDLE},
        {3, SkinCircling(), PaintRgb(0x9CD890)},
        {4, Bolt(), SKIN_AMBER},
        {7, Drop(), PaintRgb(0xE04038)},
        {10, SkinLozenge({}, {0.7f, 1}), PaintRgb(0x9098A8)},
    };
    for (const auto& [cell, sign, color] : signs) {
        CSkin skin(canvas, cell);
        skin.Emblem(skin.Center(sign, 6.3f), SkinTinted(color), 0.8f);
    }
}
