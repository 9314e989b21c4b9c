// The small controls of the party window.
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

constexpr uint32_t FIRST_INVITE = 6, READY = 19, NOT_READY = 20;

Sdf Plus() { return SdfBox({-0.28f, -1, 0.28f, 1}) | SdfBox({-1, -0.28f, 1, 0.28f}); }

Sdf Skull() {
    const Sdf head = SdfCircle({0, -0.25f}, 0.75f) | SdfBox({-0.42f, 0.2f, 0.42f, 0.95f}, 0.1f);
    return head - SdfCircle({-0.32f, -0.15f}, 0.2f) - SdfCircle({0.32f, -0.15f}, 0.2f) -
           SdfBox({-0.06f, 0.5f, 0.06f, 1});
}

}  // namespace

void PaintPartySigns(CCanvas& canvas) {
    for (uint32_t cell = FIRST_INVITE; const ESkinState state : {SKIN_NORMAL, SKIN_PRESSED, SKIN_DISABLED}) {
        CSkin skin(canvas, cell++);
        const SkinMetal& metal = state == SKIN_DISABLED ? SKIN_PEWTER : SKIN_GOLD;
        SkinButton(skin, SkinCutBox(skin.Inside(2), 3), state, SKIN_JADE)
            .Emblem(SdfPlaced(SkinPerson(), {9, 11.5f}, 5.2f), metal, 0.7f)
            .Emblem(SdfPlaced(Plus(), {15.8f, 7.2f}, 2.9f), metal, 0.5f);
    }
    CSkin ready(canvas, READY);
    ready.Emblem(ready.Center(SkinTick(), 7), SkinTinted(PaintRgb(0x6CD050), 0.5f, 0.6f));
    CSkin notReady(canvas, NOT_READY);
    notReady.Emblem(notReady.Center(SkinCross(), 6.3f), SkinTinted(PaintRgb(0xD84A44), 0.5f, 0.6f));
}

void PaintPartyModes(CCanvas& canvas) {
    uint32_t cell = 0;
    for (const bool isHard : {false, true})
        for (const ESkinState state : {SKIN_NORMAL, SKIN_HOVERED, SKIN_DISABLED}) {
            const bool isChosen = state == SKIN_HOVERED;
            CSkin skin(canvas, cell++);
            const Sdf plate = SkinCutBox(skin.Inside(2), 3);
            SkinButton(skin, plate, isChosen ? SKIN_PRESSED : state, isHard ? SKIN_GARNET : SKIN_TURQUOISE);
            if (isChosen) skin.InnerGlow(plate, SKIN_CANDLE, 5, 0.7f).Rim(plate, SKIN_GOLD);
            const SkinMetal& metal = isChosen                 ? SKIN_GOLD
                                     : state == SKIN_DISABLED ? SKIN_PEWTER
                                                              : SKIN_SILVER;
            skin.Emblem(isHard ? skin.Center(Skull(), 6.4f) : skin.Center(SkinCrossedSwords(), 6.6f), metal,
                        0.7f);
        }
}

void PaintPartyCalls(CCanvas& canvas) {
    uint32_t cell = 0;
    for (const bool isNewest : {false, true})
        for (const bool pointsLeft : {false, true}) {
            CSkin skin(canvas, cell++);
            const float tip = pointsLeft ? 2.0f : 30.0f, back = 32 - tip, neck = pointsLeft ? 10.0f : 22.0f;
            const Sdf plate = SdfPolygon({{back, 2}, {neck, 2}, {tip, 8}, {neck, 14}, {back, 14}});
            if (isNewest) skin.Halo(plate, SKIN_CANDLE, 2, 0.8f);
            skin.Shadow(plate, 1.5f)
                .Enamel(plate, isNewest ? SKIN_AMBER : SKIN_SLATE_LIGHT)
                .Rim(plate, isNewest ? SKIN_GOLD : SKIN_BRONZE, 1.2f);
        }
}

void PaintPartyCommanders(CCanvas& canvas) {
    for (const bool isOpen : {false, true}) {
        CSkin skin(canvas, isOpen);
        const Sdf plate = SkinCutBox(skin.Inside(1.5f), 3);
        SkinButton(skin, plate, SKIN_NORMAL, isOpen ? SKIN_TURQUOISE : SKIN_SLATE_LIGHT);
        if (isOpen) skin.Rim(plate, SKIN_GOLD);
    }
}

void PaintPartyBattles(CCanvas& canvas) {
    const Sdf strawMan = SdfCircle({0, -0.62f}, 0.3f) | SdfBox({-0.95f, -0.22f, 0.95f, 0.0f}, 0.05f) |
                         SdfPolygon({{-0.42f, -0.26f}, {0.42f, -0.26f}, {0.3f, 0.5f}, {-0.3f, 0.5f}}) |
                         SdfBox({-0.08f, 0.4f, 0.08f, 1});
    const Sdf cup = SdfPolygon({{-0.62f, -0.9f},
                                {0.62f, -0.9f},
                                {0.42f, -0.05f},
                                {0.12f, 0.25f},
                                {-0.12f, 0.25f},
                                {-0.42f, -0.05f}}) |
                    SdfRing({-0.62f, -0.5f}, 0.28f, 0.07f) | SdfRing({0.62f, -0.5f}, 0.28f, 0.07f) |
                    SdfBox({-0.09f, 0.2f, 0.09f, 0.7f}) | SdfBox({-0.5f, 0.66f, 0.5f, 0.92f}, 0.04f);
    const std::pair<Sdf, const SkinMetal*> signs[] = {
        {SkinCrossedSwords(), &SKIN_SILVER}, {strawMan, &SKIN_BRASS}, {cup, &SKIN_GOLD}, {cup, &SKIN_PEWTER}};
    for (uint32_t cell = 0; const auto& [sign, metal] : signs) {
        CSkin skin(canvas, cell);
        const Sdf plate = SkinCutBox(skin.Inside(3), 8);
        skin.Shadow(plate, 3).Fill(plate, SKIN_SLATE).Rim(plate, SKIN_BRASS);
        skin.Shadow(skin.Center(sign, 20), 2).Emblem(skin.Center(sign, 20), *metal, 1.5f);
        if (++cell == std::size(signs))
            skin.Emblem(skin.Center(SdfLine({-1, 1}, {1, -1}, 0.09f), 22), SkinTinted(SKIN_GARNET), 1);
    }
}

// An incoming arrow, an outgoing one, and both.
void PaintPartyRequests(CCanvas& canvas) {
    const auto arrow = [](ESkinDirection direction, float y, float radius) {
        const bool pointsRight = direction == SKIN_RIGHT;
        const float tip = pointsRight ? 28.0f : 4.0f, back = 32 - tip,
                    neck = tip + (pointsRight ? -8.0f : 8.0f);
        return SdfPlaced(SkinArrow(direction), {neck + (pointsRight ? 3.0f : -3.0f), y}, radius) |
               SdfBox({std::min(back, neck), y - radius * 0.3f, std::max(back, neck), y + radius * 0.3f});
    };
    const SkinMetal in = SkinTinted(SKIN_JADE), out = SkinTinted(SKIN_AMBER);
    CSkin(canvas, 0).Emblem(arrow(SKIN_RIGHT, 8, 5.5f), in, 0.8f);
    CSkin(canvas, 1).Emblem(arrow(SKIN_LEFT, 8, 5.5f), out, 0.8f);
    CSkin(canvas, 2)
        .Emblem(arrow(SKIN_RIGHT, 4.3f, 3.6f), in, 0.6f)
        .Emblem(arrow(SKIN_LEFT, 11.7f, 3.6f), out, 0.6f);
}

void PaintPartyTeams(CCanvas& canvas) {
    constexpr float MARGIN = 4;  // around all except the chosen one
    const struct {
        float margin;
        const SkinMetal& metal;
    } frames[] = {{MARGIN, SKIN_BRONZE}, {0, SKIN_GOLD}, {MARGIN, SKIN_PEWTER}, {MARGIN, SKIN_SILVER}};
    uint32_t cell = 0;
    for (const auto& [margin, metal] : frames) {
        CSkin skin(canvas, cell++);
        const Sdf plate = SkinCutBox(skin.Inside(margin + 0.5f), 2);
        skin.Well(plate, 1).Rim(plate, metal);  // as wide as the team's colours leave free
    }
    for (const ESkinState state : {SKIN_NORMAL, SKIN_PRESSED}) {
        CSkin skin(canvas, cell++);
        SkinButton(skin, SkinCutBox(skin.Inside(MARGIN + 0.5f), 3), state).Emblem(skin.Center(Plus(), 6.5f));
    }
}
