// The start menu and its icons.
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

// Normal, lit, pressed, and both.
constexpr uint32_t STATES = 4;

CSkin& Face(CSkin& skin, const Sdf& shape, uint32_t state, const PaintColor& color) {
    constexpr ESkinState looks[STATES] = {SKIN_NORMAL, SKIN_HOVERED, SKIN_PRESSED, SKIN_PRESSED};
    SkinButton(skin, shape, looks[state], color);
    return state == STATES - 1 ? skin.Rim(shape, SKIN_GOLD) : skin;
}

Sdf Bag() {
    return SdfCircle({0, 0.3f}, 0.7f) |
           SdfPolygon({{-0.5f, -0.95f}, {0.5f, -0.95f}, {0.15f, -0.3f}, {-0.15f, -0.3f}});
}

Sdf Eye() {
    return ((SdfCircle({0, 0.65f}, 1.25f) & SdfCircle({0, -0.65f}, 1.25f)) - SdfCircle({}, 0.45f)) |
           SdfCircle({}, 0.22f);
}

Sdf Pair(const Sdf& sign) {
    return SdfPlaced(sign, {-0.5f, 0.15f}, 0.6f) | SdfPlaced(sign, {0.5f, -0.15f}, 0.6f);
}

}  // namespace

void PaintStartPopup(CCanvas& canvas) {
    CSkin skin(canvas);
    SkinWindow(skin, skin.Inside(4));
}

void PaintStartButton(CCanvas& canvas) {
    for (uint32_t state = 0; state < STATES; ++state) {
        CSkin skin(canvas, state);
        Face(skin, SkinCutBox(skin.Inside(22, 5.5f, 22, 5.5f), 6), state, SKIN_LAPIS);
    }
}

void PaintStartIcons(CCanvas& canvas) {
    const Sdf person = SkinPerson();
    const Sdf sheet = SdfBox({-0.7f, -0.95f, 0.7f, 0.95f}, 0.1f) - SdfLine({0, -0.55f}, {0, 0.1f}, 0.16f) -
                      SdfCircle({0, 0.55f}, 0.18f);
    const Sdf question = (SdfRing({0, -0.4f}, 0.45f, 0.17f) - SdfBox({-1, -0.35f, 0, 1})) |
                         SdfLine({0, 0.05f}, {0, 0.3f}, 0.17f) | SdfCircle({0, 0.82f}, 0.2f);
    const struct {
        uint32_t icon;
        Sdf sign;
        PaintColor color;
    } icons[] = {
        {0, person, SKIN_GARNET},
        {1, Bag(), SKIN_GARNET},
        {2, Pair(Bag()), SKIN_GARNET},
        {3, SdfStar(4, 1.15f, 0.38f), SKIN_GARNET},
        {5, sheet, SKIN_GARNET},
        {6, SdfRing({}, 0.85f, 0.13f) | SdfStar(4, 0.8f, 0.25f), SKIN_JADE * 0.7f},
        {7, SdfPolygon({{-0.8f, -0.9f}, {0.8f, -0.9f}, {0.8f, 0.2f}, {0, 1}, {-0.8f, 0.2f}}), SKIN_LAPIS},
        {8, SdfRing({-0.4f, 0}, 0.52f, 0.14f) | SdfRing({0.4f, 0}, 0.52f, 0.14f), SKIN_LAPIS},
        {9,
         (SdfRing({0, 0.1f}, 0.72f, 0.16f) - SdfBox({-0.4f, -1, 0.4f, 0})) |
             SdfLine({0, -0.9f}, {0, 0}, 0.16f),
         SKIN_SLATE_LIGHT},
        {10,
         SdfBox({-0.95f, 0.1f, -0.45f, 0.9f}) | SdfBox({-0.25f, -0.9f, 0.25f, 0.9f}) |
             SdfBox({0.45f, -0.35f, 0.95f, 0.9f}),
         SKIN_LAPIS},
        {11, (SdfStar(8, 1.1f, 0.65f) & SdfCircle({}, 0.98f)) - SdfCircle({}, 0.32f), SKIN_SLATE_LIGHT},
        {12,
         (SdfCircle({0, -0.3f}, 0.65f) | SdfPolygon({{-0.55f, 0}, {0.55f, 0}, {0, 1}})) -
             SdfCircle({0, -0.3f}, 0.25f),
         SKIN_JADE * 0.7f},
        {13, Pair(person), SKIN_LAPIS},
        {14, Eye(), SKIN_JADE * 0.7f},
        {15, Eye() | SdfLine({-0.8f, 0.8f}, {0.8f, -0.8f}, 0.13f), SKIN_JADE * 0.7f},
        {17, question, SKIN_SLATE_LIGHT},
    };
    for (const auto& [icon, sign, color] : icons)
        for (uint32_t state = 0; state < STATES; ++state) {
            CSkin skin(canvas, icon * STATES + state);
            Face(skin, SkinCutBox(skin.Inside(4), 4), state, color)
                .Emblem(skin.Center(sign, 7.5f), SKIN_GOLD, 0.8f);
        }
}
