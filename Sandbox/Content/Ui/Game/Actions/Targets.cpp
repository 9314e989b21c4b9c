// Icons of things within reach, and the buttons that select them.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

Sdf Crosshair() {
    return (SdfRing({}, 0.66f, 0.11f) | SdfBox({-1, -0.1f, 1, 0.1f}) | SdfBox({-0.1f, -1, 0.1f, 1})) -
           SdfRing({}, 0.28f, 0.12f);
}

Sdf Cog() {
    Sdf cog = SdfCircle({}, 0.72f);
    for (int tooth = 0; tooth < 4; ++tooth)
        cog = cog | SdfPlaced(SdfBox({-0.17f, -1, 0.17f, 1}, 0.05f), {}, 1,
                              static_cast<float>(tooth) * MATH_PI / 4);
    return cog - SdfCircle({}, 0.3f);
}

}  // namespace

void PaintNearbyTalk(CCanvas& canvas) {
    for (const ESkinState state : {SKIN_NORMAL, SKIN_HOVERED}) {
        CSkin skin(canvas, state);
        SkinButton(skin, SdfCircle(skin.GetMiddle(), 13), state, SKIN_TURQUOISE)
            .Emblem(skin.Center(SkinSpeech(), 8), SKIN_GOLD);
    }
}

void PaintNearbyGadget(CCanvas& canvas) {
    CSkin skin(canvas);
    SkinMedal(skin, Cog());
}

// A band of slate that fades to the right.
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
    const std::pair<Sdf, PaintColor> badges[] = {{SkinChevron(SKIN_LEFT), SKIN_LAPIS},
                                                 {Crosshair(), SKIN_LAPIS},
                                                 {SkinChevron(SKIN_RIGHT), SKIN_LAPIS},
                                                 {SkinCrossedSwords(), SKIN_GARNET}};
    for (uint32_t cell = 0; const auto& [sign, color] : badges) {
        CSkin skin(canvas, cell++);
        SkinMedal(skin, sign, color);
    }
}
