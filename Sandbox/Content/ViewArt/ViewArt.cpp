// The game view's own pictures and sounds: the icons of replies, of what lies within reach and of touch
// buttons.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Audio/Synth.h"
#include "Sandbox/Content/Skin/SkinParts.h"

namespace {

// Signs reach from −1 to 1, with y down.

Sdf Exclamation() {
    return SdfGrown(SdfPolygon({{-0.16f, -0.9f}, {0.16f, -0.9f}, {0.04f, 0.22f}, {-0.04f, 0.22f}}), 0.1f) |
           SdfCircle({0, 0.78f}, 0.22f);
}

Sdf Question() {
    const Sdf hook = SdfRing({0, -0.42f}, 0.44f, 0.15f) - SdfBox({-1, -0.4f, 0, 0.4f});
    return hook | SdfLine({0, 0.02f}, {0, 0.26f}, 0.15f) | SdfCircle({0, 0.8f}, 0.2f);
}

Sdf Sword() {
    return SdfPolygon({{0, -1.2f}, {0.2f, -0.9f}, {0.17f, 0.5f}, {-0.17f, 0.5f}, {-0.2f, -0.9f}}) |
           SdfLine({-0.42f, 0.55f}, {0.42f, 0.55f}, 0.1f) | SdfLine({0, 0.55f}, {0, 1}, 0.09f) |
           SdfCircle({0, 1.05f}, 0.15f);
}

Sdf CrossedSwords() {
    return SdfPlaced(Sword(), {}, 0.95f, MATH_PI / 4) | SdfPlaced(Sword(), {}, 0.95f, -MATH_PI / 4);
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
Sdf Speech() {
    return SdfBox({-0.95f, -0.8f, 0.95f, 0.45f}, 0.4f) |
           SdfPolygon({{-0.55f, 0.3f}, {0.1f, 0.3f}, {-0.65f, 0.98f}});
}
Sdf Crosshair() {
    return (SdfRing({}, 0.66f, 0.11f) | SdfBox({-1, -0.1f, 1, 0.1f}) | SdfBox({-0.1f, -1, 0.1f, 1})) -
           SdfRing({}, 0.28f, 0.12f);
}

Sdf Book() {
    const auto page = [](float side) {
        return SdfPolygon(
            {{0.07f * side, -0.5f}, {0.95f * side, -0.72f}, {0.95f * side, 0.5f}, {0.07f * side, 0.75f}});
    };
    return page(-1) | page(1);
}

Sdf Cog() {
    Sdf cog = SdfCircle({}, 0.72f);
    for (int tooth = 0; tooth < 4; ++tooth)
        cog = cog | SdfPlaced(SdfBox({-0.17f, -1, 0.17f, 1}, 0.05f), {}, 1,
                              static_cast<float>(tooth) * MATH_PI / 4);
    return cog - SdfCircle({}, 0.3f);
}

Sdf Bag() {
    return SdfBox({-0.8f, -0.35f, 0.8f, 0.95f}, 0.45f) |
           SdfPolygon({{-0.5f, -0.95f}, {0.5f, -0.95f}, {0.25f, -0.5f}, {-0.25f, -0.5f}});
}

struct Badge {
    Sdf sign;
    PaintColor color;
};

// Each twice: as it is, and lit.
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
                {CrossedSwords(), SKIN_GARNET},
                {Shield(), SKIN_LAPIS},
                {SkinCross(), SKIN_GARNET},
                {Question(), SKIN_TURQUOISE},
                {Speech(), SKIN_LAPIS},
                {Book(), SKIN_AMETHYST},
                {Pennant(), SKIN_JADE}},
               PaintMedal);
}

void PaintRepliesSmall(CCanvas& canvas) {
    PaintPairs(canvas,
               {{Speech(), SKIN_CANDLE},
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

void PaintNearbyTalk(CCanvas& canvas) { PaintPairs(canvas, {{Speech(), SKIN_TURQUOISE}}, PaintMedal); }

void PaintNearbyGadget(CCanvas& canvas) {
    CSkin skin(canvas);
    SkinMedal(skin, Cog());
}

// A band of slate that dies away to the right.
void PaintNearbyGround(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf band = SdfBox({2, 4, 300, 60});
    skin.Slate(band, SKIN_SLATE, 0.85f).Rim(band, SKIN_BRONZE, 2).Fade([](Coord2f at) {
        return PaintStep(256, 150, at.x);
    });
}

void PaintClearTarget(CCanvas& canvas) {
    for (const ESkinState state : {SKIN_NORMAL, SKIN_HOVERED, SKIN_PRESSED}) {
        CSkin skin(canvas, state);
        SkinButton(skin, SkinCutBox(skin.Inside(2), 2), state)
            .Emblem(skin.Center(SkinCross(), 3.5f), SKIN_GOLD, 0.8f);
    }
}

void PaintClusterButtons(CCanvas& canvas) {
    const Badge badges[] = {{SkinChevron(SKIN_LEFT), SKIN_LAPIS},
                            {Crosshair(), SKIN_LAPIS},
                            {SkinChevron(SKIN_RIGHT), SKIN_LAPIS},
                            {CrossedSwords(), SKIN_GARNET}};
    for (uint32_t cell = 0; cell < std::size(badges); ++cell) {
        CSkin skin(canvas, cell);
        SkinMedal(skin, badges[cell].sign, badges[cell].color);
    }
}

void PaintTouchBag(CCanvas& canvas) {
    CSkin skin(canvas);
    SkinMedal(skin, Bag());
}

// A low bell, and the breath going out.
CSynth SynthFall() {
    CSynth fall(4);
    fall.AddTone({.envelope = {.decay = 0.9f}, .frequency = 73.4f, .partials = SYNTH_METAL});
    fall.AddNoise({.envelope = {.attack = 0.3f, .decay = 0.6f, .gain = 0.2f}, .frequency = 700, .glide = -1});
    return fall.AddRoom(2, 0.25f);
}

// It is also heard when a map is left, so it is no more than a breath.
CSynth SynthRise() {
    return CSynth(1.2f).AddNoise(
        {.envelope = {.attack = 0.45f, .decay = 0.16f}, .frequency = 300, .glide = 1.5f, .resonance = 2});
}
