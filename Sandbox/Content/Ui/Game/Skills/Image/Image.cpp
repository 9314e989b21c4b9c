// Frames and overlays for the icons of skills.
#include "Base/Rtl/Angle.h"
#include "Sandbox/Content/Skin/Skin.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

constexpr PaintColor NEUTRAL = {0.5f, 0.5f, 0.5f};  // has no effect in a texture that multiplies twofold

// From 0 at the edge of a square with sides of 64 to 32 at its centre.
float GetDepth(Coord2f at) { return 32 - std::max(std::abs(at.x - 32), std::abs(at.y - 32)); }

Sdf Pips(uint32_t count) {
    Sdf pips = [](Coord2f) { return 9.f; };
    for (uint32_t pip = 0; pip < count; ++pip)
        pips = pips | SkinLozenge({(static_cast<float>(pip) - (static_cast<float>(count) - 1) / 2) * 0.7f, 0},
                                  {0.3f, 0.75f});
    return pips;
}

Sdf Weapon(uint32_t image) {
    const Sdf haft = SdfLine({0, -0.8f}, {0, 1}, 0.08f);
    const Sdf sword =
        SdfPolygon({{0, -1}, {0.17f, -0.7f}, {0.15f, 0.45f}, {-0.15f, 0.45f}, {-0.17f, -0.7f}}) |
        SdfLine({-0.42f, 0.5f}, {0.42f, 0.5f}, 0.09f) | haft;
    const Sdf bow = (SdfRing({-0.9f, 0}, 1.25f, 0.09f) & SdfBox({-0.12f, -1, 1, 1})) |
                    SdfLine({-0.1f, -0.95f}, {-0.1f, 0.95f}, 0.03f);
    const Sdf spear = haft | SkinLozenge({0, -0.65f}, {0.22f, 0.4f});
    const auto crossed = [](const Sdf& a, const Sdf& b, float size) {
        return SdfPlaced(a, {}, size, 0.6f) | SdfPlaced(b, {}, size, -0.6f);
    };
    const Sdf hammer = haft | SdfBox({-0.5f, -0.95f, 0.5f, -0.4f}, 0.08f);
    const Sdf weapons[] = {
        bow,
        sword,
        haft | SdfPolygon({{0, -1.05f}, {0.45f, -0.65f}, {0.35f, -0.1f}, {0, -0.2f}}),
        hammer,
        SdfPlaced(sword, {-0.33f, 0}, 0.7f) | SdfPlaced(sword, {0.33f, 0}, 0.7f),
        crossed(sword, hammer, 0.9f),
        spear,
        crossed(bow, spear, 0.9f),
        SdfLine({-0.3f, 1}, {-0.3f, -0.8f}, 0.08f) | SdfLine({-0.3f, -0.8f}, {0.3f, -0.4f}, 0.04f) |
            SdfCircle({0.35f, -0.15f}, 0.28f),
    };
    return weapons[image];
}

void PaintComboMarks(CCanvas& canvas, float x, const PaintColor& ground) {
    const Sdf signs[] = {Pips(1), Pips(2), SkinArrow(SKIN_UP), Pips(3), SkinArrow(SKIN_DOWN), Weapon(1)};
    for (uint32_t cell = 0; cell < std::size(signs); ++cell) {
        const Sdf plate = SkinCutBox({x - 8, 3, x + 8, 17}, 3);
        CSkin(canvas, cell)
            .Shadow(plate, 2)
            .Fill(plate, ground)
            .Rim(plate, SKIN_BRASS, 1)
            .Fill(SdfPlaced(signs[cell], {x, 10}, 5), SKIN_IVORY);
    }
}

}  // namespace

// Each normal frame is followed by the elite one, which is golden with stones.
void PaintSkillBorders(CCanvas& canvas) {
    constexpr uint32_t COLORS[] = {0x8A7A58, 0x4E9C49, 0xDFB13E, 0xA8D438, 0xC83DA0, 0xBE9F49};
    for (uint32_t cell = 0; cell < 2 * std::size(COLORS); ++cell) {
        CSkin skin(canvas, cell);
        const PaintColor color = PaintRgb(COLORS[cell / 2]);
        const Sdf outer = SkinCutBox(skin.Inside(1), 3);
        skin.InnerGlow(outer, SKIN_NIGHT, 6, 0.55f).Fill(SdfBox(skin.Inside(-2)) - outer, SKIN_NIGHT);
        if (cell % 2 == 0) {
            skin.Rim(outer, SkinTinted(color), cell ? 2.5f : 1.5f);
            continue;
        }
        skin.Rim(outer, SKIN_GOLD, 3.5f).Rim(SkinCutBox(skin.Inside(4.5f), 2), SkinTinted(color), 1);
        for (const Coord2f corner : {Coord2f{6, 6}, {50, 6}, {6, 50}, {50, 50}})
            skin.Gem(corner, 4, SKIN_GARNET, SKIN_GOLD);
    }
}

void PaintSkillEmpty(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf all = SdfBox(skin.Inside(-2));
    skin.Fill(all, SKIN_SLATE)
        .Well(all, 0.6f)
        .Fill(SdfOutline(SkinLozenge(skin.GetMiddle(), {9, 9}), 0.7f), SKIN_SLATE_LIGHT);
}

void PaintSkillChosen(CCanvas& canvas) {
    CSkin(canvas).Emblem(SdfPlaced(SkinTick(), {40, 40}, 12), SkinTinted(SKIN_JADE));
}

void PaintSkillSelected(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf edge = SkinCutBox(skin.Inside(1), 3);
    skin.InnerGlow(edge, SKIN_CANDLE, 10, 0.8f).Rim(edge, SKIN_GOLD, 2);
}

void PaintSkillWaiting(CCanvas& canvas) {
    CSkin skin(canvas);
    skin.Fill(SdfBox(skin.Inside(3)), SKIN_SLATE).Emblem(skin.Center(SkinHourglass(), 12), SKIN_PEWTER);
}

void PaintSkillFailed(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf icon = SkinCutBox(skin.Inside(2), 3);
    skin.Fill(icon, SKIN_NIGHT, 0.45f).InnerGlow(icon, SKIN_GARNET, 9, 0.7f);
}

void PaintSkillHover(CCanvas& canvas) {
    CSkin(canvas).Each([](Coord2f at, PaintTexel& texel) {
        texel = {PaintMix(PaintColor{0.85f, 0.8f, 0.66f}, NEUTRAL * 1.2f, PaintStep(2, 12, GetDepth(at)))};
    });
}

// A gloss from the upper left.
void PaintSkillReady(CCanvas& canvas) {
    CSkin(canvas).Each([](Coord2f at, PaintTexel& texel) {
        texel = {NEUTRAL * (1.35f - 0.35f * PaintStep(10, 70, at.x + at.y))};
    });
}

// Two lights that move around the edge, by half a turn per loop.
void PaintSkillPending(CCanvas& canvas) {
    for (uint32_t cell = 0; cell < 16; ++cell)
        CSkin(canvas, cell).Each([&](Coord2f at, PaintTexel& texel) {
            const float angle = MathHeading(at - Coord2f{32, 32}) - MATH_PI * static_cast<float>(cell) / 16;
            const float light = std::pow(std::cos(angle), 6.f) * (1 - PaintStep(5, 20, GetDepth(at)));
            texel = {PaintMix(NEUTRAL * 0.85f, PaintColor{1, 0.95f, 0.7f}, light)};
        });
}

// Flames at the level of the charge.
void PaintSkillCharge(CCanvas& canvas) {
    constexpr PaintColor SHADE = {0.34f, 0.32f, 0.36f}, FLAME = {1, 0.62f, 0.3f}, CHARGED = {1, 0.9f, 0.8f};
    for (uint32_t cell = 0; cell < 16; ++cell)
        CSkin(canvas, cell).Each([&](Coord2f at, PaintTexel& texel) {
            const float time = 2 * MATH_PI * static_cast<float>(cell) / 16;
            const float edge =
                5.5f + 2 * std::sin(at.x * 0.35f + time) + 1.5f * std::sin(at.x * 0.6f - 2 * time);
            const PaintColor lit = PaintMix(FLAME, CHARGED, PaintStep(edge, edge + 14, at.y));
            texel = {PaintMix(SHADE, lit, PaintStep(edge - 1, edge + 1, at.y))};
        });
}

void PaintSkillProvides(CCanvas& canvas) { PaintComboMarks(canvas, 21, SKIN_SLATE_LIGHT); }

void PaintSkillRequires(CCanvas& canvas) { PaintComboMarks(canvas, 11, SKIN_GARNET * 0.7f); }

// Pennants
void PaintSkillWeapons(CCanvas& canvas) {
    const Sdf pennant = SdfPolygon({{2, 2}, {19, 2}, {19, 28}, {10.5f, 34}, {2, 28}});
    for (uint32_t image = 0; image < 9; ++image)
        CSkin(canvas, image)
            .Fill(pennant, SKIN_GARNET * 0.7f)
            .Rim(pennant, SKIN_BRASS, 1)
            .Fill(SdfPlaced(Weapon(image), {10.5f, 16}, 10), SKIN_IVORY);
}

void PaintSkillBurst(CCanvas& canvas) {
    const Sdf star = SdfPlaced(SdfStar(8, 1, 0.18f), {25, 29}, 19), ring = SdfRing({90, 88}, 27, 0.6f);
    CSkin(canvas)
        .Halo(star, SKIN_AMBER, 5)
        .Fill(star, SKIN_CANDLE)
        .Halo(ring, SKIN_AMBER, 9, 0.6f)
        .Fill(ring, SKIN_CANDLE);
}
