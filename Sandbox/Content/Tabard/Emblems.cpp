#include "Sandbox/Content/Tabard/Emblems.h"

#include "Base/Rtl/Math.h"

namespace {

// Mirrors a right half.
Sdf Both(Sdf half) {
    return [=](Coord2f at) { return half({std::abs(at.x), at.y}); };
}
// Repeats a shape at the top `count` times around the centre.
Sdf Round(Sdf top, uint32_t count) {
    return [=, step = 2 * MATH_PI / float(count)](Coord2f at) {
        const float radians = std::remainder(std::atan2(at.x, -at.y), step), radius = MathLength(at);
        return top({radius * std::sin(radians), -radius * std::cos(radians)});
    };
}
Sdf Leaf(Coord2f at, float size, float radians) {
    return SdfPlaced(SdfCircle({-0.8f, 0}, 1.25f) & SdfCircle({0.8f, 0}, 1.25f), at, size, radians);
}
Sdf Wave(float y) {
    return Sdf([=](Coord2f at) { return 0.8f * std::abs(at.y - y - 0.13f * std::sin(7.5f * at.x)) - 0.1f; }) &
           SdfBox({-0.8f, -1, 0.8f, 1});
}

Sdf GetCharge(uint32_t index) {
    switch (index) {
        case EMBLEM_SUN:
            return SdfCircle({0, 0}, 0.4f) | (SdfStar(12, 0.95f, 0.58f) - SdfCircle({0, 0}, 0.5f));
        case EMBLEM_MOON: return SdfCircle({0, 0}, 0.8f) - SdfCircle({0, -0.32f}, 0.64f);
        case EMBLEM_STAR: return SdfStar(5, 0.95f, 0.4f);
        case EMBLEM_TOWER:
            return Both((SdfBox({-1, -0.4f, 0.42f, 0.8f}) | SdfBox({-1, -0.8f, 0.58f, -0.3f})) -
                        (SdfBox({0.14f, -1, 0.32f, -0.55f}) | SdfLine({0, 0.4f}, {0, 1}, 0.17f))) &
                   SdfBox({-1, -1, 1, 1});
        case EMBLEM_BELL:
            return Both(
                SdfCircle({0, -0.28f}, 0.42f) | SdfRing({0, -0.75f}, 0.12f, 0.05f) |
                SdfPolygon({{-0.2f, -0.3f}, {0.42f, -0.3f}, {0.5f, 0.25f}, {0.75f, 0.55f}, {-0.2f, 0.55f}}) |
                SdfCircle({0, 0.72f}, 0.14f));
        case EMBLEM_KEY:
            return SdfRing({0, -0.52f}, 0.28f, 0.1f) | SdfLine({0, -0.2f}, {0, 0.82f}, 0.09f) |
                   SdfBox({0, 0.3f, 0.36f, 0.46f}) | SdfBox({0, 0.6f, 0.44f, 0.78f});
        case EMBLEM_HAMMERS:
            return SdfPlaced(SdfLine({0, -0.5f}, {0, 0.85f}, 0.07f) | SdfBox({-0.3f, -0.85f, 0.3f, -0.5f}),
                             {0, 0}, 1, 0.7f) |
                   SdfPlaced(SdfLine({0, -0.5f}, {0, 0.85f}, 0.07f) | SdfBox({-0.3f, -0.85f, 0.3f, -0.5f}),
                             {0, 0}, 1, -0.7f);
        case EMBLEM_SWORD:
            return SdfPolygon({{0, -1}, {0.17f, -0.7f}, {0.14f, 0.4f}, {-0.14f, 0.4f}, {-0.17f, -0.7f}}) |
                   SdfLine({-0.42f, 0.42f}, {0.42f, 0.42f}, 0.08f) | SdfLine({0, 0.4f}, {0, 0.85f}, 0.08f);
        case EMBLEM_ANCHOR:
            return Both(SdfRing({0, -0.72f}, 0.15f, 0.06f) | SdfLine({0, -0.55f}, {0, 0.7f}, 0.08f) |
                        SdfLine({0, -0.35f}, {0.36f, -0.35f}, 0.07f) |
                        (SdfCircle({0, 0.15f}, 0.72f) - SdfCircle({0, -0.12f}, 0.76f)));
        case EMBLEM_WAVES: return Wave(-0.45f) | Wave(0) | Wave(0.45f);
        case EMBLEM_FLAME:
            return Both(SdfCircle({0, 0.38f}, 0.48f) | Leaf({0, -0.15f}, 0.85f, 0) |
                        Leaf({0.42f, 0.05f}, 0.5f, 0.3f)) -
                   Leaf({0, 0.45f}, 0.36f, 0);
        case EMBLEM_CORN:
            return Both(SdfLine({0, -0.3f}, {0, 0.9f}, 0.05f) | Leaf({0, -0.66f}, 0.3f, 0) |
                        Leaf({0.26f, -0.3f}, 0.3f, 0.8f) | Leaf({0.28f, 0.04f}, 0.32f, 0.8f) |
                        Leaf({0.3f, 0.38f}, 0.34f, 0.8f));
        case EMBLEM_BLOSSOM: return SdfCircle({0, 0}, 0.16f) | Round(SdfCircle({0, -0.55f}, 0.3f), 5);
        case EMBLEM_WHEEL:
            return SdfRing({0, 0}, 0.7f, 0.1f) | SdfCircle({0, 0}, 0.2f) |
                   Round(SdfLine({0, 0}, {0, -0.9f}, 0.06f), 8);
        case EMBLEM_CROWN:
            return Both(SdfPolygon({{-0.1f, -0.45f},
                                    {0, -0.65f},
                                    {0.3f, -0.05f},
                                    {0.78f, -0.45f},
                                    {0.6f, 0.35f},
                                    {-0.1f, 0.35f}}) |
                        SdfLine({0, 0.55f}, {0.55f, 0.55f}, 0.09f));
        case EMBLEM_EYE:
            return (Leaf({0, 0}, 0.98f, MATH_PI / 2) - SdfRing({0, 0}, 0.26f, 0.08f)) |
                   (Round(SdfLine({0, -0.62f}, {0, -0.85f}, 0.05f), 12) & SdfBox({-0.6f, -1, 0.6f, 1}));
        case EMBLEM_FISH:
            return (Leaf({-0.15f, 0}, 0.8f, MATH_PI / 2) |
                    SdfPolygon({{0.4f, 0}, {0.9f, -0.4f}, {0.78f, 0}, {0.9f, 0.4f}}) |
                    SdfPolygon({{-0.3f, -0.3f}, {0.15f, -0.6f}, {0.15f, -0.2f}})) -
                   SdfCircle({-0.55f, -0.06f}, 0.07f);
        case EMBLEM_SWALLOW:
            return Both(
                Leaf({0, -0.15f}, 0.5f, 0) | SdfCircle({0, -0.55f}, 0.15f) |
                SdfPolygon({{0, -0.35f}, {0.5f, -0.55f}, {0.98f, 0.05f}, {0.45f, -0.12f}, {0, 0.1f}}) |
                SdfPolygon({{0, 0.1f}, {0.12f, 0.15f}, {0.34f, 0.9f}, {0, 0.48f}}));
        case EMBLEM_TREE:
            return Both(
                SdfCircle({0, -0.5f}, 0.38f) | SdfCircle({0.42f, -0.15f}, 0.36f) |
                SdfPolygon({{-0.1f, -0.2f}, {0.1f, -0.2f}, {0.12f, 0.6f}, {0.42f, 0.85f}, {-0.1f, 0.85f}}));
        case EMBLEM_BOLT:
            return SdfPolygon({{0.35f, -0.95f},
                               {0.12f, -0.2f},
                               {0.52f, -0.2f},
                               {-0.35f, 0.95f},
                               {-0.1f, 0.16f},
                               {-0.52f, 0.16f}});
        case EMBLEM_TILES:
            return Round(SdfPolygon({{0, -0.95f}, {0.4f, -0.53f}, {0, -0.12f}, {-0.4f, -0.53f}}), 4);
        case EMBLEM_PAW:
        default:
            return Both(SdfCircle({0.16f, 0.4f}, 0.34f) | SdfCircle({0, 0.2f}, 0.3f) |
                        Leaf({0.22f, -0.5f}, 0.36f, 0.15f) | Leaf({0.62f, -0.12f}, 0.33f, 0.5f));
    }
}

Sdf Shield() {
    return Both(SdfPolygon(
        {{-0.3f, -0.75f}, {0.75f, -0.75f}, {0.7f, 0.2f}, {0.42f, 0.65f}, {0, 0.95f}, {-0.3f, 0.6f}}));
}

}  // namespace

Sdf EmblemGetShape(uint32_t index) {
    const Sdf charge = GetCharge(index % EMBLEM_CHARGES);
    const auto small = [&](float scale, Coord2f at = {0, 0}) { return SdfPlaced(charge, at, scale); };
    switch (index / EMBLEM_CHARGES) {
        case 0: return charge;
        case 1: return small(0.7f) | SdfRing({0, 0}, 0.88f, 0.06f);
        case 2: return Shield() - small(0.6f, {0, -0.05f});
        case 3:
            return small(0.44f, {-0.48f, -0.42f}) | small(0.44f, {0.48f, -0.42f}) | small(0.44f, {0, 0.45f});
        case 4: return small(0.58f) | Round(Leaf({0, -0.83f}, 0.2f, 1.1f), 12);
        case 5: return SdfStar(16, 1, 0.8f) - small(0.66f);
        case 6:
            return small(0.52f) |
                   SdfOutline(SdfPolygon({{0, -0.94f}, {0.94f, 0}, {0, 0.94f}, {-0.94f, 0}}), 0.05f);
        default: return small(0.66f, {0, -0.3f}) | Both(SdfLine({0, 0.85f}, {0.8f, 0.42f}, 0.09f));
    }
}
