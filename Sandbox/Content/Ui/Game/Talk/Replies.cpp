// The icons of replies.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

// Signs extend from −1 to 1, with y pointing down.

Sdf Exclamation() {
    return SdfGrown(SdfPolygon({{-0.16f, -0.9f}, {0.16f, -0.9f}, {0.04f, 0.22f}, {-0.04f, 0.22f}}), 0.1f) |
           SdfCircle({0, 0.78f}, 0.22f);
}

Sdf Question() {
    const Sdf hook = SdfRing({0, -0.42f}, 0.44f, 0.15f) - SdfBox({-1, -0.4f, 0, 0.4f});
    return hook | SdfLine({0, 0.02f}, {0, 0.26f}, 0.15f) | SdfCircle({0, 0.8f}, 0.2f);
}

Sdf Shield() {
    return SdfGrown(
        SdfPolygon(
            {{-0.65f, -0.7f}, {0, -0.85f}, {0.65f, -0.7f}, {0.58f, 0.25f}, {0, 0.88f}, {-0.58f, 0.25f}}),
        0.1f);
}

Sdf Hammer() {
    return SdfPlaced(SdfBox({-0.65f, -0.9f, 0.65f, -0.3f}, 0.08f) | SdfLine({0, -0.3f}, {0, 1}, 0.14f), {}, 1,
                     MATH_PI / 5);
}

Sdf Coins() {
    return (SdfCircle({0.35f, -0.3f}, 0.6f) - SdfCircle({-0.25f, 0.3f}, 0.78f)) |
           (SdfCircle({-0.25f, 0.3f}, 0.66f) - SkinLozenge({-0.25f, 0.3f}, {0.25f, 0.25f}));
}

Sdf Compass() { return SdfStar(4, 1.1f, 0.26f) | SdfPlaced(SdfStar(4, 0.7f, 0.22f), {}, 1, MATH_PI / 4); }

Sdf Pennant() {
    return SdfLine({-0.6f, -0.9f}, {-0.6f, 0.95f}, 0.1f) |
           SdfPolygon({{-0.4f, -0.85f}, {0.9f, -0.85f}, {0.5f, -0.35f}, {0.9f, 0.15f}, {-0.4f, 0.15f}});
}

Sdf Book() {
    const auto page = [](float side) {
        return SdfPolygon(
            {{0.07f * side, -0.5f}, {0.95f * side, -0.72f}, {0.95f * side, 0.5f}, {0.07f * side, 0.75f}});
    };
    return page(-1) | page(1);
}

struct Badge {
    Sdf sign;
    PaintColor color;
};

// Each in two states: normal and lit.
void PaintPairs(CCanvas& canvas, std::initializer_list<Badge> badges,
                void (*paint)(CSkin& skin, const Badge& badge, bool isLit)) {
    uint32_t cell = 0;
    for (const Badge& badge : badges)
        for (const bool isLit : {false, true}) {
            CSkin skin(canvas, cell++);
            paint(skin, badge, isLit);
        }
}

void PaintMedal(CSkin& skin, const Badge& badge, bool isLit) {
    SkinButton(skin, SdfCircle(skin.GetMiddle(), 13), isLit ? SKIN_HOVERED : SKIN_NORMAL, badge.color)
        .Emblem(skin.Center(badge.sign, 8), SKIN_GOLD);
}

void PaintSign(CSkin& skin, const Badge& badge, bool isLit) {
    const Sdf sign = skin.Center(badge.sign, 6);
    if (isLit) skin.Halo(sign, badge.color, 2);
    skin.Emblem(sign, isLit ? SKIN_GOLD : SKIN_BRASS, 0.9f);
}

}  // namespace

void PaintRepliesLarge(CCanvas& canvas) {
    PaintPairs(canvas,
               {{Exclamation(), SKIN_TURQUOISE},
                {SkinTick(), SKIN_JADE},
                {SdfStar(5, 1.1f, 0.48f), SKIN_AMETHYST},
                {Hammer(), SKIN_LAPIS},
                {Coins(), SKIN_LAPIS},
                {Compass(), SKIN_LAPIS},
                {SkinCrossedSwords(), SKIN_GARNET},
                {Shield(), SKIN_LAPIS},
                {SkinCross(), SKIN_GARNET},
                {Question(), SKIN_TURQUOISE},
                {SkinSpeech(), SKIN_LAPIS},
                {Book(), SKIN_AMETHYST},
                {Pennant(), SKIN_JADE}},
               PaintMedal);
}

void PaintRepliesSmall(CCanvas& canvas) {
    PaintPairs(canvas,
               {{SkinSpeech(), SKIN_CANDLE},
                {SkinCross(), SKIN_GARNET},
                {Exclamation(), SKIN_TURQUOISE},
                {SkinChevron(SKIN_RIGHT), SKIN_CANDLE},
                {Question(), SKIN_TURQUOISE},
                {SkinTick(), SKIN_JADE},
                {SdfLine({-0.8f, 0}, {0.8f, 0}, 0.22f), SKIN_GARNET},
                {SkinChevron(SKIN_LEFT), SKIN_CANDLE},
                {SdfPlaced(SkinArrow(SKIN_UP), {}, 1, MATH_PI / 4), SKIN_TURQUOISE},
                {SdfStar(5, 1.1f, 0.48f), SKIN_AMBER},
                {SdfRing({}, 0.7f, 0.22f), SKIN_AMETHYST}},
               PaintSign);
}
