// The background of a doll, and the signs around it.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

constexpr Coord2f SIZE = {256, 256};
constexpr float MIDDLE = SIZE.x / 2, FLOOR = 198, SPRING = 84;

Sdf Ellipse(Coord2f middle, Coord2f radii) {
    return Sdf([=](Coord2f at) {
        const Coord2f from = {(at.x - middle.x) / radii.x, (at.y - middle.y) / radii.y};
        return (MathLength(from) - 1) * std::min(radii.x, radii.y);
    });
}
// An arch with a round top and its base on the floor.
Sdf Arch(float halfWidth, float height) {
    return (Ellipse({MIDDLE, SPRING}, {halfWidth, height}) & SdfBox({0, 0, SIZE.x, SPRING + 9})) |
           SdfBox({MIDDLE - halfWidth, SPRING, MIDDLE + halfWidth, FLOOR});
}

// A niche with a curtain, and a step for the figure in front of it. The light comes from above.
void PaintNiche(CCanvas& canvas, const PaintColor& wall, const PaintColor& cloth, const PaintColor& light) {
    CSkin skin(canvas);
    const Sdf all = SdfBox({-4, -4, SIZE.x + 4, SIZE.y + 4}), niche = Arch(70, 66);
    skin.Fill(all, wall);
    // Rows of stone, interrupted by the niche.
    for (int32_t row = 0; row < 8; ++row) {
        const float y = 25 * static_cast<float>(row);
        skin.Fill(SdfLine({0, y}, {SIZE.x, y}, 0.9f), SKIN_NIGHT, 0.55f)
            .Fill(SdfLine({0, y + 1.8f}, {SIZE.x, y + 1.8f}, 0.6f), SKIN_SLATE_LIGHT, 0.5f);
        for (float x = row % 2 ? 22 : 44; x < SIZE.x; x += 44)
            skin.Fill(SdfLine({x, y}, {x, y + 25}, 0.9f), SKIN_NIGHT, 0.55f);
    }
    skin.Shadow(niche, 12, 0.8f).Fill(niche, cloth);
    skin.Each([&](Coord2f at, PaintTexel& texel) {
        const float inside = skin.Cover(niche(at));
        if (inside <= 0) return;
        const float fold = 0.5f + 0.5f * std::sin((at.x - MIDDLE) * 0.3f + 1.2f * std::sin(at.y * 0.018f));
        const Coord2f fromLamp = {(at.x - MIDDLE) / 62, (at.y - 70) / 95};
        const float lit = std::exp(-MathDot(fromLamp, fromLamp));
        texel.color = PaintMix(texel.color, SKIN_NIGHT, inside * (0.62f * fold * (1 - 0.45f * lit)));
        texel.color = PaintMix(texel.color, light, inside * 0.38f * lit * (1 - 0.5f * fold));
    });
    // The curtain's hem, and the dark sides.
    skin.Fill(SdfBox({MIDDLE - 70, FLOOR - 9, MIDDLE + 70, FLOOR - 6}), SKIN_BRASS.middle, 0.75f)
        .InnerGlow(niche, SKIN_NIGHT, 20, 0.8f);
    const Sdf frame = Arch(73, 69) - Arch(69.5f, 65.5f);
    skin.Emblem(frame & SdfBox({0, 0, SIZE.x, FLOOR}), SKIN_BRASS, 1.2f);
    for (const float side : {-1.0f, 1.0f}) {
        const float x = MIDDLE + side * 71.5f;
        skin.Emblem(SkinCutBox({x - 6, SPRING - 5, x + 6, SPRING + 6}, 2), SKIN_BRASS, 1.2f)
            .Emblem(SkinCutBox({x - 7, FLOOR - 9, x + 7, FLOOR + 1}, 2), SKIN_BRASS, 1.2f);
    }
    skin.Gem({MIDDLE, SPRING - 67}, 8, cloth * 1.7f);

    // The floor extends to the viewer, and the step is lit.
    skin.Fill(SdfBox({0, FLOOR, SIZE.x, SIZE.y}), wall * 0.8f)
        .Fill(SdfLine({0, FLOOR}, {SIZE.x, FLOOR}, 1.2f), SKIN_NIGHT, 0.8f);
    for (int32_t line = -9; line <= 9; ++line) {
        const auto at = static_cast<float>(line);
        skin.Fill(SdfLine({MIDDLE + at * 16, FLOOR + 1}, {MIDDLE + at * 34, SIZE.y}, 0.7f), SKIN_NIGHT, 0.5f);
    }
    const Coord2f step = {MIDDLE, FLOOR + 17}, radii = {62, 17};
    skin.Fill(Ellipse(step + Coord2f{0, 8}, radii * 1.07f), SKIN_NIGHT, 0.75f)
        .Emblem(Ellipse(step + Coord2f{0, 4}, radii), SKIN_BRASS, 2)
        .Fill(Ellipse(step, radii * 0.96f), wall * 1.9f)
        .Fill(Ellipse(step, radii * 0.78f), PaintMix(wall * 1.6f, light, 0.3f))
        .Fill(Ellipse(step, radii * 0.62f), PaintMix(wall * 1.6f, light, 0.55f));
    // Dark sides make the items there easier to see.
    skin.Each([](Coord2f at, PaintTexel& texel) {
        const float side = PaintStep(0.6f, 1, std::abs(at.x - MIDDLE) / MIDDLE);
        texel.color = PaintMix(texel.color, SKIN_NIGHT, 0.5f * side);
    });
}

Sdf Eye() {
    const Sdf lid = SdfCircle({0, 0.75f}, 1.25f) & SdfCircle({0, -0.75f}, 1.25f);
    return (lid - SdfCircle({}, 0.42f)) | SdfCircle({}, 0.22f);
}
Sdf House() {
    return SdfPolygon({{0, -0.95f},
                       {1, -0.05f},
                       {0.7f, -0.05f},
                       {0.7f, 0.85f},
                       {-0.7f, 0.85f},
                       {-0.7f, -0.05f},
                       {-1, -0.05f}}) -
           SdfBox({-0.2f, 0.25f, 0.2f, 0.9f});
}

}  // namespace

void PaintEquipmentOwn(CCanvas& canvas) {
    PaintNiche(canvas, PaintRgb(0x1C2B46), PaintRgb(0x2D5AA8), PaintRgb(0xF4DCA8));
}
void PaintEquipmentHero(CCanvas& canvas) {
    PaintNiche(canvas, PaintRgb(0x262A36), PaintRgb(0x8E3038), PaintRgb(0xF4CFA0));
}

// For the visibility of a piece: always, while travelling, in towns, never.
void PaintVisibilitySigns(CCanvas& canvas) {
    const Sdf signs[] = {Eye(), SkinCrossedSwords(), House(), Eye()};
    for (uint32_t cell = 0; cell < 2 * std::size(signs); ++cell) {
        const bool isLit = cell % 2, isNever = cell / 2 == 3;
        CSkin skin(canvas, cell);
        const Sdf sign = skin.Center(signs[cell / 2], 7);
        if (isLit) skin.Halo(sign, SKIN_CANDLE, 2.5f, 0.5f);
        skin.Emblem(sign, isNever ? SKIN_PEWTER : SKIN_GOLD, 0.9f);
        if (isNever) skin.Emblem(SdfLine({6, 18}, {18, 6}, 1.2f), SkinTinted(SKIN_GARNET), 0.9f);
    }
}

// Drawn over the cursor's lower right.
void PaintToolDye(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf drop = SdfCircle({21.5f, 23.5f}, 6.5f) | SdfPolygon({{21.5f, 10}, {27, 20}, {16, 20}});
    skin.Shadow(drop, 1.5f, 1).Emblem(drop, SKIN_SILVER, 2.5f).Fill(SdfCircle({19.3f, 22}, 1.5f), SKIN_IVORY);
}
void PaintToolSoap(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf bar = SdfBox({13.5f, 19, 30, 29}, 3.5f);
    skin.Shadow(bar, 1.5f, 1).Emblem(bar, SkinTinted(PaintRgb(0xE8B0C0)), 2.5f);
    for (const auto& [middle, radius] :
         {std::pair{Coord2f{18, 15}, 3.2f}, {Coord2f{24.5f, 13.5f}, 2.4f}, {Coord2f{28, 17}, 1.8f}})
        skin.Emblem(SdfCircle(middle, radius), SkinTinted(PaintRgb(0x9CD4F0)), 1.5f);
}
