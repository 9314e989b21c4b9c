#include "Sandbox/Content/Skin/SkinSigns.h"

#include "Base/Rtl/Math.h"

Sdf SkinPerson() {
    return SdfCircle({0, -0.45f}, 0.42f) | (SdfCircle({0, 0.9f}, 0.85f) & SdfBox({-1, 0, 1, 0.9f}));
}

Sdf SkinSpeech() {
    return SdfBox({-0.95f, -0.8f, 0.95f, 0.45f}, 0.4f) |
           SdfPolygon({{-0.55f, 0.3f}, {0.1f, 0.3f}, {-0.65f, 0.98f}});
}

Sdf SkinCrossedSwords() {
    const Sdf sword = SdfPolygon({{0, -1.2f}, {0.2f, -0.9f}, {0.17f, 0.5f}, {-0.17f, 0.5f}, {-0.2f, -0.9f}}) |
                      SdfLine({-0.42f, 0.55f}, {0.42f, 0.55f}, 0.1f) | SdfLine({0, 0.55f}, {0, 1}, 0.09f) |
                      SdfCircle({0, 1.05f}, 0.15f);
    return SdfPlaced(sword, {}, 0.95f, MATH_PI / 4) | SdfPlaced(sword, {}, 0.95f, -MATH_PI / 4);
}

Sdf SkinHourglass() {
    return SdfPolygon({{-0.7f, -0.9f}, {0.7f, -0.9f}, {0.12f, 0}, {0.7f, 0.9f}, {-0.7f, 0.9f}, {-0.12f, 0}});
}

Sdf SkinCircling() {
    return (SdfRing({}, 0.68f, 0.17f) - SdfBox({0, -1, 1, -0.1f})) |
           SdfPolygon({{-0.1f, -1.05f}, {0.5f, -0.66f}, {-0.1f, -0.27f}});
}

Sdf SkinCrown() {
    return SdfPolygon(
        {{-0.9f, 0.7f}, {-1, -0.5f}, {-0.45f, 0.05f}, {0, -0.85f}, {0.45f, 0.05f}, {1, -0.5f}, {0.9f, 0.7f}});
}

Sdf SkinHeart() {
    return SdfCircle({-0.42f, -0.3f}, 0.5f) | SdfCircle({0.42f, -0.3f}, 0.5f) |
           SdfPolygon({{-0.86f, -0.05f}, {0.86f, -0.05f}, {0, 0.95f}});
}

Sdf SkinBell() {
    return SdfPolygon({{-0.3f, -0.6f},
                       {0, -0.78f},
                       {0.3f, -0.6f},
                       {0.44f, 0.15f},
                       {0.78f, 0.55f},
                       {-0.78f, 0.55f},
                       {-0.44f, 0.15f}}) |
           SdfCircle({0, 0.74f}, 0.17f) | SdfCircle({0, -0.86f}, 0.12f);
}

Sdf SkinBackpack() {
    return (SdfBox({-0.62f, -0.5f, 0.62f, 0.88f}, 0.2f) - SdfLine({-0.6f, 0.1f}, {0.6f, 0.1f}, 0.05f)) |
           SdfBox({-0.8f, 0.2f, 0.8f, 0.7f}, 0.12f) | (SdfRing({0, -0.55f}, 0.26f, 0.08f));
}

Sdf SkinBag() {
    return SdfPlaced(SdfCircle({}, 1), {0, 0.28f}, 0.64f) |
           SdfPolygon(
               {{-0.5f, -0.85f}, {0.5f, -0.85f}, {0.2f, -0.42f}, {0.4f, 0}, {-0.4f, 0}, {-0.2f, -0.42f}});
}

Sdf SkinPouch() {
    return SdfBox({-0.95f, -0.6f, 0.95f, -0.32f}, 0.04f) |
           (SdfBox({-0.5f, -0.25f, 0.5f, 0.75f}, 0.22f) - SdfLine({-0.45f, 0.15f}, {0.45f, 0.15f}, 0.05f));
}
