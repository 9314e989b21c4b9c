// The icons of matches: a medal for each kind, with an additional sign for matches of the fair.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

// Signs, from −1 to 1

Sdf Column() {
    return SdfBox({-0.75f, 0.65f, 0.75f, 0.95f}) | SdfPolygon({{-0.4f, 0.6f},
                                                               {-0.4f, -0.7f},
                                                               {-0.1f, -0.4f},
                                                               {0.12f, -0.95f},
                                                               {0.4f, -0.55f},
                                                               {0.4f, 0.6f}});
}
Sdf Stairs() {
    return SdfPolygon({{-1, -0.9f},
                       {-0.35f, -0.9f},
                       {-0.35f, -0.3f},
                       {0.3f, -0.3f},
                       {0.3f, 0.3f},
                       {0.95f, 0.3f},
                       {0.95f, 0.9f},
                       {-1, 0.9f}});
}
Sdf Seal() { return SdfStar(12, 1, 0.78f) - SdfRing({}, 0.5f, 0.09f); }
Sdf Sword() {
    return SdfPolygon({{0, -1.1f}, {0.16f, -0.8f}, {0.16f, 0.4f}, {-0.16f, 0.4f}, {-0.16f, -0.8f}}) |
           SdfBox({-0.6f, 0.38f, 0.6f, 0.58f}) | SdfBox({-0.1f, 0.5f, 0.1f, 1.05f});
}
Sdf Pennant() {
    return SdfBox({-0.8f, -1, -0.6f, 1}) | SdfPolygon({{-0.5f, -0.95f}, {1, -0.4f}, {-0.5f, 0.15f}});
}
Sdf Cup() {
    return SdfPolygon({{-0.6f, -0.9f}, {0.6f, -0.9f}, {0.4f, 0.05f}, {-0.4f, 0.05f}}) |
           SdfRing({-0.62f, -0.5f}, 0.26f, 0.08f) | SdfRing({0.62f, -0.5f}, 0.26f, 0.08f) |
           SdfBox({-0.1f, 0, 0.1f, 0.6f}) | SdfBox({-0.45f, 0.6f, 0.45f, 0.9f});
}
Sdf Lantern() {
    return (SdfBox({-0.5f, -0.45f, 0.5f, 0.75f}, 0.2f) - SdfCircle({0, 0.15f}, 0.24f)) |
           SdfBox({-0.65f, 0.75f, 0.65f, 0.95f}) | SdfBox({-0.65f, -0.62f, 0.65f, -0.42f}) |
           SdfRing({0, -0.78f}, 0.2f, 0.08f);
}
Sdf Horseshoe() {
    return (SdfRing({0, -0.15f}, 0.62f, 0.2f) - SdfBox({-0.4f, 0.1f, 0.4f, 1.2f})) |
           SdfBox({-0.82f, 0, -0.42f, 0.9f}) | SdfBox({0.42f, 0, 0.82f, 0.9f});
}
Sdf Bell() {
    return SdfPolygon({{-0.25f, -0.8f},
                       {0.25f, -0.8f},
                       {0.5f, -0.4f},
                       {0.55f, 0.2f},
                       {0.9f, 0.6f},
                       {-0.9f, 0.6f},
                       {-0.55f, 0.2f},
                       {-0.5f, -0.4f}}) |
           SdfCircle({0, 0.78f}, 0.2f);
}
Sdf Wheel() {
    return SdfRing({}, 0.85f, 0.13f) | SdfLine({-0.8f, 0}, {0.8f, 0}, 0.09f) |
           SdfLine({0, -0.8f}, {0, 0.8f}, 0.09f) | SdfCircle({}, 0.24f);
}
Sdf Moon() { return SdfCircle({-0.1f, 0}, 0.95f) - SdfCircle({0.35f, -0.2f}, 0.8f); }
Sdf Fish() {
    return (SdfCircle({-0.15f, 0.55f}, 1) & SdfCircle({-0.15f, -0.55f}, 1)) |
           SdfPolygon({{0.45f, 0}, {1.05f, -0.5f}, {1.05f, 0.5f}});
}
Sdf Acorn() {
    return (SdfCircle({0, 0.1f}, 0.65f) & SdfBox({-1, 0, 1, 1})) |
           SdfBox({-0.8f, -0.45f, 0.8f, -0.08f}, 0.18f) | SdfLine({0, -0.5f}, {0.15f, -0.95f}, 0.09f);
}
Sdf Drum() {
    return (SdfBox({-0.8f, -0.35f, 0.8f, 0.75f}, 0.1f) - SdfLine({-0.7f, 0.55f}, {0, -0.1f}, 0.06f) -
            SdfLine({0.7f, 0.55f}, {0, -0.1f}, 0.06f)) |
           SdfLine({-0.9f, -0.95f}, {-0.1f, -0.5f}, 0.09f) | SdfLine({0.9f, -0.95f}, {0.1f, -0.5f}, 0.09f);
}
Sdf Mask() {
    return SdfBox({-0.95f, -0.45f, 0.95f, 0.45f}, 0.4f) - SdfCircle({-0.42f, 0}, 0.2f) -
           SdfCircle({0.42f, 0}, 0.2f) - SdfCircle({0, 0.6f}, 0.3f);
}

}  // namespace

void PaintObserveIcons(CCanvas& canvas) {
    const struct {
        uint32_t cell;
        Sdf sign;
        PaintColor color;
    } medals[] = {
        {0, SkinCrossedSwords(), SKIN_LAPIS},
        {1, Column(), SKIN_JADE},
        {2, Stairs(), SKIN_AMETHYST},
        {3, Seal(), SKIN_TURQUOISE},
        {30, Sword(), SKIN_GARNET},
        // Matches of the fair:
        {22, Pennant(), SKIN_GARNET},
        {23, Cup(), SKIN_LAPIS},
        {24, Lantern(), SKIN_AMETHYST},
        {4, Horseshoe(), SKIN_JADE},
        {5, Bell(), SKIN_GARNET},
        {6, Wheel(), SKIN_LAPIS},
        {7, Moon(), SKIN_AMETHYST},
        {8, Fish(), SKIN_TURQUOISE},
        {9, Acorn(), SKIN_JADE},
        {10, Drum(), SKIN_GARNET},
        {11, SdfStar(8, 1, 0.45f), SKIN_LAPIS},
        {12, SkinHeart(), SKIN_GARNET},
        {29, Mask(), SKIN_AMETHYST},
        {28, SkinPerson(), SKIN_TURQUOISE},
    };
    for (const auto& [cell, sign, color] : medals) {
        CSkin skin(canvas, cell);
        SkinMedal(skin, sign, color);
    }
}
