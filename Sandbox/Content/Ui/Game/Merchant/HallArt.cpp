// The icons of a guild hall's services, each on a medal.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

// Signs extend from −1 to 1, with y pointing down.

Sdf Cauldron() {
    Sdf pot = (SdfCircle({0, 0.15f}, 0.72f) - SdfBox({-1, -1, 1, -0.2f})) |
              SdfBox({-0.82f, -0.32f, 0.82f, -0.14f}, 0.07f);
    for (const float x : {-0.45f, 0.45f}) pot = pot | SdfLine({x, 0.6f}, {x * 1.15f, 0.95f}, 0.08f);
    for (const float x : {-0.3f, 0.1f, 0.45f}) pot = pot | SdfLine({x, -0.5f}, {x - 0.12f, -0.9f}, 0.07f);
    return pot;
}
Sdf Anvil() {
    return SdfPolygon({{-1, -0.45f},
                       {0.9f, -0.45f},
                       {0.9f, -0.1f},
                       {0.35f, 0.1f},
                       {0.3f, 0.4f},
                       {0.65f, 0.75f},
                       {-0.55f, 0.75f},
                       {-0.2f, 0.4f},
                       {-0.25f, 0.1f},
                       {-0.6f, -0.05f}});
}
Sdf Drop() {
    return SdfCircle({0, 0.32f}, 0.58f) | SdfPolygon({{0, -0.98f}, {0.52f, 0.08f}, {-0.52f, 0.08f}});
}
Sdf Anchor() {
    const Sdf arc = SdfRing({0, 0.1f}, 0.72f, 0.11f) - SdfBox({-1, -1, 1, 0.25f});
    return arc | SdfLine({0, -0.5f}, {0, 0.82f}, 0.11f) | SdfRing({0, -0.74f}, 0.19f, 0.08f) |
           SdfLine({-0.42f, -0.32f}, {0.42f, -0.32f}, 0.09f);
}
Sdf Chest() {
    const Sdf lid = SdfBox({-0.85f, -0.65f, 0.85f, -0.08f}, 0.28f) - SdfBox({-1, -0.18f, 1, 0});
    const Sdf body = SdfBox({-0.85f, -0.04f, 0.85f, 0.72f}, 0.07f);
    return (lid | body) - SdfCircle({0, 0.22f}, 0.14f) - SdfBox({-0.06f, 0.22f, 0.06f, 0.5f});
}
Sdf Stall() {
    Sdf roof = SdfPolygon({{-0.65f, -0.8f}, {0.65f, -0.8f}, {0.95f, -0.2f}, {-0.95f, -0.2f}});
    for (const float x : {-0.71f, -0.24f, 0.24f, 0.71f}) roof = roof | SdfCircle({x, -0.2f}, 0.23f);
    for (const float x : {-0.22f, 0.22f}) roof = roof - SdfLine({x * 0.9f, -0.8f}, {x * 2, -0.1f}, 0.04f);
    return roof | SdfLine({-0.72f, 0}, {-0.72f, 0.85f}, 0.07f) | SdfLine({0.72f, 0}, {0.72f, 0.85f}, 0.07f) |
           SdfBox({-0.85f, 0.42f, 0.85f, 0.62f}, 0.04f);
}
Sdf Telescope() {
    const Sdf tube =
        SdfBox({-0.95f, -0.17f, -0.2f, 0.17f}, 0.04f) | SdfBox({-0.15f, -0.23f, 0.9f, 0.23f}, 0.04f);
    return SdfPlaced(tube, {0, -0.25f}, 0.9f, -0.5f) | SdfLine({0, 0}, {-0.4f, 0.95f}, 0.07f) |
           SdfLine({0, 0}, {0.4f, 0.95f}, 0.07f) | SdfPlaced(SdfStar(4, 1, 0.3f), {-0.55f, -0.65f}, 0.25f);
}
Sdf Book() {
    Sdf book =
        SdfPolygon(
            {{0, -0.5f}, {0.95f, -0.7f}, {0.95f, 0.55f}, {0, 0.75f}, {-0.95f, 0.55f}, {-0.95f, -0.7f}}) -
        SdfLine({0, -0.6f}, {0, 0.8f}, 0.05f);
    for (const float y : {-0.3f, 0.0f, 0.3f})
        for (const float side : {-1.0f, 1.0f})
            book = book - SdfLine({side * 0.22f, y + 0.03f}, {side * 0.75f, y - 0.09f}, 0.045f);
    return book;
}
Sdf Sprig() {
    const Sdf leaf = SdfCircle({-0.36f, 0}, 0.62f) & SdfCircle({0.36f, 0}, 0.62f);
    return SdfPlaced(leaf, {0, -0.5f}, 0.85f) | SdfPlaced(leaf, {-0.48f, 0.12f}, 0.75f, -1) |
           SdfPlaced(leaf, {0.48f, 0.12f}, 0.75f, 1) | SdfLine({0, -0.2f}, {0, 0.98f}, 0.07f);
}
Sdf Burst() {
    Sdf burst = SdfCircle({}, 0.14f);
    constexpr uint32_t rays = 10;
    for (uint32_t ray = 0; ray < rays; ++ray) {
        const float angle = 2 * MATH_PI * float(ray) / float(rays), length = ray % 2 ? 0.68f : 0.88f;
        const Coord2f way = {std::cos(angle), std::sin(angle)};
        burst = burst | SdfLine(way * 0.3f, way * (length - 0.15f), 0.055f) | SdfCircle(way * length, 0.1f);
    }
    return burst;
}
Sdf Banner() {
    return SdfBox({-0.8f, -0.95f, 0.8f, -0.78f}, 0.05f) |
           (SdfPolygon({{-0.6f, -0.7f}, {0.6f, -0.7f}, {0.6f, 0.9f}, {0, 0.5f}, {-0.6f, 0.9f}}) -
            SdfPlaced(SdfStar(4, 1, 0.4f), {0, -0.12f}, 0.36f));
}
Sdf Lute() {
    const Sdf body = SdfCircle({0, 0.4f}, 0.52f) | SdfCircle({0, 0.05f}, 0.34f);
    const Sdf lute = (body - SdfCircle({0, 0.22f}, 0.16f)) | SdfLine({0, -0.2f}, {0, -0.8f}, 0.09f) |
                     SdfLine({0, -0.8f}, {0.28f, -0.95f}, 0.1f);
    return SdfPlaced(lute, {}, 1, 0.5f);
}

}  // namespace

void PaintVnHall(CCanvas& canvas) {
    const std::pair<Sdf, PaintColor> signs[] = {
        {Cauldron(), SKIN_GARNET},
        {Anvil(), SKIN_ASH},
        {Drop(), SKIN_AMETHYST},
        {Anchor(), SKIN_LAPIS},
        {Chest(), SKIN_JADE},
        {Stall(), SKIN_TURQUOISE},
        {SkinCrossedSwords(), SKIN_GARNET},
        {Telescope(), SKIN_LAPIS},
        {SkinBell(), SKIN_AMETHYST},
        {Book(), SKIN_TURQUOISE},
        {Sprig(), SKIN_JADE},
        {Burst(), SKIN_ASH},
        {Banner(), SKIN_GARNET},
        {Lute(), SKIN_AMETHYST},
    };
    uint32_t cell = 0;
    for (const auto& [sign, color] : signs) {
        CSkin skin(canvas, cell++);
        SkinMedal(skin, sign, color);
    }
}
