#include "Sandbox/Content/Skin/SkinWear.h"

#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/Skin.h"

Sdf SkinHelm() {
    return (SdfCircle({0, -0.1f}, 0.75f) | SdfBox({-0.75f, -0.1f, 0.75f, 0.8f}, 0.1f)) -
           (SdfBox({-0.5f, 0, 0.5f, 0.2f}, 0.06f) | SdfBox({-0.1f, 0.1f, 0.1f, 1}));
}

Sdf SkinChest(bool isWoman) {
    const float waist = isWoman ? 0.34f : 0.52f, hem = isWoman ? 0.62f : 0.5f;
    return SdfPolygon({{-0.95f, -0.45f},
                       {-0.4f, -0.9f},
                       {0, -0.6f},
                       {0.4f, -0.9f},
                       {0.95f, -0.45f},
                       {0.75f, 0},
                       {0.52f, -0.2f},
                       {waist, 0.3f},
                       {hem, 0.9f},
                       {-hem, 0.9f},
                       {-waist, 0.3f},
                       {-0.52f, -0.2f},
                       {-0.75f, 0}});
}

Sdf SkinGloves() {
    const Sdf glove = SdfBox({-0.3f, -0.85f, 0.25f, 0.2f}, 0.2f) |
                      SdfBox({-0.38f, 0.25f, 0.33f, 0.85f}, 0.05f) |
                      SdfLine({0.2f, 0}, {0.52f, -0.4f}, 0.13f);
    return SdfPlaced(glove, {-0.42f, 0.1f}, 0.85f) | SdfPlaced(glove, {0.5f, -0.1f}, 0.85f);
}

Sdf SkinLegs(bool isWoman) {
    if (isWoman)
        return SdfPolygon({{-0.4f, -0.85f}, {0.4f, -0.85f}, {0.85f, 0.75f}, {0, 0.92f}, {-0.85f, 0.75f}}) -
               SdfLine({0.15f, -0.2f}, {0.32f, 0.9f}, 0.04f);
    return SdfPolygon({{-0.52f, -0.85f},
                       {0.52f, -0.85f},
                       {0.68f, 0.9f},
                       {0.2f, 0.9f},
                       {0, -0.2f},
                       {-0.2f, 0.9f},
                       {-0.68f, 0.9f}});
}

Sdf SkinBoots(bool isWoman) {
    const float shaft = isWoman ? -0.95f : -0.7f;
    return SdfPolygon(
        {{-0.55f, shaft}, {0.1f, shaft}, {0.12f, 0.2f}, {0.75f, 0.45f}, {0.75f, 0.8f}, {-0.55f, 0.8f}});
}

Sdf SkinSword() {
    const Sdf sword =
        SdfPolygon({{0, -1.25f}, {0.17f, -0.95f}, {0.15f, 0.5f}, {-0.15f, 0.5f}, {-0.17f, -0.95f}}) |
        SdfLine({-0.42f, 0.55f}, {0.42f, 0.55f}, 0.09f) | SdfLine({0, 0.55f}, {0, 1}, 0.08f) |
        SdfCircle({0, 1.08f}, 0.14f);
    return SdfPlaced(sword, {}, 0.92f, MATH_PI / 5);
}

Sdf SkinShield() {
    return SdfPolygon(
               {{-0.75f, -0.75f}, {0, -0.92f}, {0.75f, -0.75f}, {0.68f, 0.2f}, {0, 0.95f}, {-0.68f, 0.2f}}) -
           SkinLozenge({0, -0.05f}, {0.22f, 0.34f});
}
