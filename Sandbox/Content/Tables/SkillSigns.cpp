#include "Sandbox/Content/Tables/SkillSigns.h"

#include "Base/Rtl/Math.h"

namespace {

Sdf Drop() {
    return SdfCircle({0, 0.22f}, 0.42f) | SdfPolygon({{0, -0.7f}, {0.36f, 0.02f}, {-0.36f, 0.02f}});
}
Sdf Heart() {
    return SdfCircle({-0.29f, -0.22f}, 0.34f) | SdfCircle({0.29f, -0.22f}, 0.34f) |
           SdfPolygon({{-0.56f, -0.01f}, {0, -0.2f}, {0.56f, -0.01f}, {0, 0.66f}});
}
Sdf Shield() {
    return SdfPolygon({{-0.55f, -0.52f},
                       {0, -0.68f},
                       {0.55f, -0.52f},
                       {0.5f, 0.15f},
                       {0.28f, 0.5f},
                       {0, 0.7f},
                       {-0.28f, 0.5f},
                       {-0.5f, 0.15f}});
}
Sdf Chevron(float x) {
    return SdfLine({x, -0.45f}, {x + 0.36f, 0}, 0.1f) | SdfLine({x + 0.36f, 0}, {x, 0.45f}, 0.1f);
}
Sdf Leaf() { return SdfCircle({-0.36f, 0}, 0.62f) & SdfCircle({0.36f, 0}, 0.62f); }

// Upright, with the handle at the bottom.
struct Weapon {
    Sdf handle, head;
};
Weapon GetWeapon(uint8_t attackCompat) {
    const Sdf haft = SdfLine({0, 0.85f}, {0, -0.5f}, 0.06f);
    switch (attackCompat) {
        case SKILL_WEAPON_HAMMER: return {haft, SdfBox({-0.44f, -0.74f, 0.44f, -0.28f}, 0.05f)};
        case SKILL_WEAPON_BOW:
            return {(SdfRing({0, 0.5f}, 0.78f, 0.065f) & SdfBox({-1, -1, 1, 0.2f})) |
                        SdfLine({-0.7f, 0.2f}, {0.7f, 0.2f}, 0.012f),
                    SdfLine({0, 0.7f}, {0, -0.6f}, 0.035f) |
                        SdfPolygon({{0, -0.98f}, {0.17f, -0.58f}, {-0.17f, -0.58f}})};
        case SKILL_WEAPON_KNIVES:
            return {SdfLine({0.04f, 0.72f}, {0.04f, 0.25f}, 0.1f),
                    SdfCircle({0.75f, -0.05f}, 1) & SdfBox({-1, -0.9f, 0.14f, 0.22f})};
        case SKILL_WEAPON_FLAIL:
            return {SdfLine({-0.25f, 0.8f}, {-0.25f, -0.5f}, 0.07f) |
                        SdfLine({-0.25f, -0.55f}, {0.25f, -0.45f}, 0.025f),
                    SdfPlaced(SdfStar(8, 0.4f, 0.27f), {0.36f, -0.2f})};
        case SKILL_WEAPON_GLAIVE:
            return {SdfLine({0, 0.95f}, {0, -0.2f}, 0.05f),
                    SdfCircle({-0.22f, -0.42f}, 0.56f) - SdfCircle({-0.78f, -0.5f}, 0.78f)};
        default:
            return {
                SdfLine({0, 0.85f}, {0, 0.45f}, 0.075f) | SdfLine({-0.3f, 0.45f}, {0.3f, 0.45f}, 0.06f),
                SdfPolygon({{0, -0.98f}, {0.15f, -0.68f}, {0.13f, 0.4f}, {-0.13f, 0.4f}, {-0.15f, -0.68f}})};
    }
}

Sdf GetEmblem(ESkillDeed deed, uint32_t variant) {
    switch (deed) {
        case SKILL_DEED_BOLT:
            return SdfPlaced(SdfCircle({0, -0.36f}, 0.33f) | SdfPolygon({{-0.32f, -0.3f},
                                                                         {0.32f, -0.3f},
                                                                         {0.26f, 0.5f},
                                                                         {0.1f, 0.18f},
                                                                         {0, 0.9f},
                                                                         {-0.1f, 0.18f},
                                                                         {-0.26f, 0.5f}}),
                             {0, 0}, 1, 0.8f + MATH_PI / 2 * static_cast<float>(variant % 4));
        case SKILL_DEED_BLAST: return SdfStar(7 + variant % 5, 0.8f, 0.36f) - SdfRing({0, 0}, 0.2f, 0.03f);
        case SKILL_DEED_SAP:
            return Heart() - (SdfLine({0.04f, -0.5f}, {-0.12f, -0.08f}, 0.06f) |
                              SdfLine({-0.12f, -0.08f}, {0.1f, 0.12f}, 0.05f) |
                              SdfLine({0.1f, 0.12f}, {-0.02f, 0.7f}, 0.04f));
        case SKILL_DEED_HINDER:
            return SdfPlaced(SdfOutline(SdfLine({-0.5f, 0}, {-0.2f, 0}, 0.24f), 0.07f) |
                                 SdfOutline(SdfLine({0.2f, 0}, {0.5f, 0}, 0.24f), 0.07f) |
                                 SdfLine({-0.26f, 0}, {0.26f, 0}, 0.07f),
                             {0, 0}, 1, -0.7f);
        case SKILL_DEED_HEAL: return Heart();
        case SKILL_DEED_MEND:
            return SdfLine({0, 0.68f}, {0, 0}, 0.055f) | SdfPlaced(Leaf(), {-0.34f, -0.08f}, 0.8f, -0.9f) |
                   SdfPlaced(Leaf(), {0.3f, -0.3f}, 0.9f, 0.75f);
        case SKILL_DEED_SHIELD: return Shield() - SdfOutline(SdfPlaced(Shield(), {0, 0}, 0.66f), 0.02f);
        case SKILL_DEED_BRACE:
            return (SdfBox({-0.4f, -0.3f, 0.4f, 0.64f}) | SdfBox({-0.54f, -0.64f, 0.54f, -0.2f})) -
                   (SdfBox({-0.29f, -1, -0.14f, -0.42f}) | SdfBox({0.14f, -1, 0.29f, -0.42f}) |
                    SdfLine({0, 0.3f}, {0, 1}, 0.15f));
        case SKILL_DEED_HASTE: return Chevron(-0.62f) | Chevron(-0.18f) | Chevron(0.26f);
        case SKILL_DEED_RALLY:
            return SdfLine({-0.48f, 0.7f}, {-0.48f, -0.66f}, 0.055f) |
                   SdfPolygon(
                       {{-0.36f, -0.62f}, {0.7f, -0.52f}, {0.36f, -0.22f}, {0.7f, 0.1f}, {-0.36f, 0.12f}});
        case SKILL_DEED_REFRESH: return Drop() - SdfPlaced(SdfStar(4, 0.3f, 0.09f), {0, 0.2f});
        case SKILL_DEED_WEATHER:
            return SdfLine({-0.42f, -0.06f}, {0.42f, -0.06f}, 0.24f) | SdfCircle({-0.05f, -0.3f}, 0.34f) |
                   SdfLine({-0.32f, 0.38f}, {-0.42f, 0.62f}, 0.045f) |
                   SdfLine({0.04f, 0.38f}, {-0.06f, 0.62f}, 0.045f) |
                   SdfLine({0.4f, 0.38f}, {0.3f, 0.62f}, 0.045f);
        case SKILL_DEED_REVIVE:
            return (SdfPlaced(SdfStar(12, 0.82f, 0.48f), {0, 0.26f}) & SdfBox({-1, -1, 1, 0.26f})) |
                   SdfLine({-0.66f, 0.48f}, {0.66f, 0.48f}, 0.055f);
        default:
            return SdfPlaced(SdfStar(3 + variant % 9, 0.72f, 0.42f), {0, 0}, 1, MATH_PI) -
                   (SdfLine({0, -0.24f}, {0, 0.06f}, 0.07f) | SdfCircle({0, 0.27f}, 0.08f));
    }
}

}  // namespace

void SkillSignDraw(CBrush& brush, const SkillData& skill, const PaintColor& color, uint32_t variant) {
    if (skill.deed == SKILL_DEED_NONE) return;
    const auto drawWithShadow = [&](const Sdf& shape, const PaintColor& paint) {
        brush.Glow(SdfPlaced(shape, {0.04f, 0.06f}), PAINT_INK, 0.22f, 0.55f)
            .Draw(shape, paint, 0.06f, 0.13f);
    };
    const bool isSecondPair = variant / 2 == 1;
    if (skill.type != SKILL_TYPE_ATTACK) {
        if (isSecondPair) brush.Mark(SdfRing({0, 0}, 0.8f, 0.045f), PAINT_LIGHT, 0.8f);
        return drawWithShadow(GetEmblem(skill.deed, variant), color);
    }

    const float radians = variant % 2 ? -0.75f : 0.75f;
    const Weapon weapon = GetWeapon(skill.attackCompat);
    // The arc of the weapon's swing.
    if (isSecondPair) brush.Mark(SdfCircle({0, 0}, 0.86f) - SdfCircle({0, 0.22f}, 0.88f), PAINT_LIGHT, 0.8f);
    drawWithShadow(SdfPlaced(weapon.handle, {0, 0}, 1, radians), PAINT_BRASS);
    drawWithShadow(SdfPlaced(weapon.head, {0, 0}, 1, radians), PAINT_STEEL);
    if (skill.deed == SKILL_DEED_WOUND)
        brush.Draw(SdfPlaced(Drop(), {0.7f * radians, 0.42f}, 0.45f), PAINT_RED, 0.05f);
}
