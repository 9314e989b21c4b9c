// The icons of the item types that upgrades are for: a sign for each kind of weapon, and for armour.
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

// Signs extend from −1 to 1, with y pointing down. Most weapons are upright here, and are rotated when they
// are painted.

Sdf Shaft(float top = -0.95f, float width = 0.09f) { return SdfLine({0, top}, {0, 0.95f}, width); }

Sdf Armor() {
    return SdfPolygon({{-0.45f, -0.9f},
                       {-0.2f, -0.65f},
                       {0.2f, -0.65f},
                       {0.45f, -0.9f},
                       {0.95f, -0.6f},
                       {0.7f, -0.1f},
                       {0.55f, -0.15f},
                       {0.6f, 0.9f},
                       {-0.6f, 0.9f},
                       {-0.55f, -0.15f},
                       {-0.7f, -0.1f},
                       {-0.95f, -0.6f}}) -
           SdfLine({0, -0.4f}, {0, 0.7f}, 0.05f);
}
Sdf Sword() {
    return SdfPolygon({{0, -1}, {0.15f, -0.75f}, {0.13f, 0.4f}, {-0.13f, 0.4f}, {-0.15f, -0.75f}}) |
           SdfBox({-0.42f, 0.4f, 0.42f, 0.54f}, 0.05f) | SdfLine({0, 0.5f}, {0, 0.85f}, 0.08f) |
           SdfCircle({0, 0.9f}, 0.13f);
}
Sdf WarHammer() { return Shaft(-0.6f) | SdfBox({-0.6f, -0.95f, 0.6f, -0.35f}, 0.1f); }
Sdf Glaive() {
    return Shaft(0) | SdfPolygon({{-0.14f, 0.1f},
                                  {-0.22f, -0.5f},
                                  {0.05f, -1},
                                  {0.42f, -1.05f},
                                  {0.3f, -0.75f},
                                  {0.42f, -0.4f},
                                  {0.16f, 0.1f}});
}
Sdf Bow() {
    return (SdfRing({-0.55f, 0}, 0.98f, 0.1f) - SdfBox({-2, -2, -0.15f, 2})) |
           SdfLine({-0.13f, -0.9f}, {-0.13f, 0.9f}, 0.04f) | SdfLine({-0.6f, 0}, {0.8f, 0}, 0.05f) |
           SdfPolygon({{0.95f, 0}, {0.6f, -0.17f}, {0.6f, 0.17f}});
}
Sdf Staff() { return Shaft(-0.1f) | SdfRing({0, -0.52f}, 0.42f, 0.11f) | SdfCircle({0, -0.52f}, 0.17f); }
Sdf Knives() {
    const Sdf knife = SdfPolygon({{0, -0.95f}, {0.16f, -0.5f}, {0.14f, 0.2f}, {-0.14f, 0.2f}}) |
                      SdfBox({-0.28f, 0.2f, 0.28f, 0.32f}, 0.03f) | SdfLine({0, 0.3f}, {0, 0.8f}, 0.09f);
    return SdfPlaced(knife, {-0.42f, 0}, 0.95f, -0.25f) | SdfPlaced(knife, {0.42f, 0}, 0.95f, 0.25f);
}
Sdf Flail() {
    Sdf flail = SdfLine({-0.55f, -0.5f}, {-0.55f, 0.95f}, 0.1f) | SdfCircle({0.5f, 0.25f}, 0.32f);
    for (const Coord2f link : {Coord2f{-0.28f, -0.68f}, {0.08f, -0.62f}, {0.38f, -0.34f}})
        flail = flail | SdfRing(link, 0.14f, 0.05f);
    return flail;
}
// Javelins are always carried in pairs or more.
Sdf Javelins() {
    const Sdf javelin = Shaft(-0.5f, 0.07f) | SdfPolygon({{0, -1}, {0.2f, -0.45f}, {-0.2f, -0.45f}});
    return javelin | SdfPlaced(javelin, {-0.46f, 0.08f}, 0.92f, -0.4f) |
           SdfPlaced(javelin, {0.46f, 0.08f}, 0.92f, 0.4f);
}
Sdf Motto() {
    Sdf scroll = SdfBox({-0.75f, -0.7f, 0.75f, 0.7f}, 0.12f);
    for (const float y : {-0.35f, 0.0f, 0.35f}) scroll = scroll - SdfLine({-0.5f, y}, {0.5f, y}, 0.06f);
    return scroll;
}
Sdf Focus() {
    return SdfPolygon(
               {{-0.7f, -0.8f}, {0, -0.98f}, {0.7f, -0.8f}, {0.62f, 0.2f}, {0, 0.98f}, {-0.62f, 0.2f}}) -
           SdfRing({0, -0.1f}, 0.3f, 0.07f);
}
Sdf Rod() {
    return Shaft(0, 0.11f) | SdfPolygon({{0, -1.1f},
                                         {0.17f, -0.57f},
                                         {0.65f, -0.4f},
                                         {0.17f, -0.23f},
                                         {0, 0.3f},
                                         {-0.17f, -0.23f},
                                         {-0.65f, -0.4f},
                                         {-0.17f, -0.57f}});
}

}  // namespace

void PaintVnItemTypes(CCanvas& canvas) {
    constexpr float tilted = 0.6f;
    const std::pair<Sdf, float> signs[] = {{Armor(), 0},       {Sword(), tilted}, {WarHammer(), tilted},
                                           {Glaive(), tilted}, {Bow(), 0},        {Staff(), tilted},
                                           {Knives(), 0},      {Flail(), 0},      {Javelins(), 0},
                                           {Motto(), 0},       {Focus(), 0},      {Rod(), tilted}};
    uint32_t cell = 0;
    for (const auto& [sign, turn] : signs)
        for (const ESkinState state : {SKIN_NORMAL, SKIN_PRESSED}) {
            CSkin skin(canvas, cell++);
            SkinButton(skin, skin.Center(SdfCircle({}, 1), 14), state, SKIN_LAPIS)
                .Emblem(skin.Center(SdfPlaced(sign, {}, 1, turn), state == SKIN_PRESSED ? 8.4f : 9.0f),
                        SKIN_SILVER);
        }
}
