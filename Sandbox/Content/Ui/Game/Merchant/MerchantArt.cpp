// The buttons that choose whose items a merchant shows.
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

Sdf Shirt() {
    return SdfPolygon({{-0.95f, -0.5f},
                       {-0.4f, -0.85f},
                       {0, -0.6f},
                       {0.4f, -0.85f},
                       {0.95f, -0.5f},
                       {0.75f, 0},
                       {0.5f, -0.15f},
                       {0.5f, 0.85f},
                       {-0.5f, 0.85f},
                       {-0.5f, -0.15f},
                       {-0.75f, 0}});
}

}  // namespace

// Unselected bags are dull, and the selected one is lit from behind.
void PaintVnBags(CCanvas& canvas) {
    uint32_t cell = 0;
    const auto numbered = [](const Sdf& bag, const char* number) {
        return bag - SdfPlaced(SkinLetters(number, 0.3f), {0, 0.3f}, 0.3f);
    };
    for (const Sdf& sign :
         {SkinBackpack(), SkinPouch(), numbered(SkinBag(), "1"), numbered(SkinBag(), "2"), Shirt()})
        for (const bool isChosen : {false, true})
            for (const bool isPressed : {false, true}) {
                CSkin skin(canvas, cell++);
                const Sdf plate = SkinCutBox(skin.Inside(2), 4);
                skin.Enamel(plate, isChosen ? SKIN_LAPIS : SKIN_SLATE, isPressed)
                    .Rim(plate, isChosen ? SKIN_BRASS : SKIN_PEWTER);
                if (isChosen) skin.InnerGlow(plate, SKIN_CANDLE, 8, 0.5f);
                skin.Emblem(skin.Center(sign, isPressed ? 9.0f : 9.6f), isChosen ? SKIN_GOLD : SKIN_PEWTER);
            }
}

void PaintVnSkillPoint(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf star = skin.Center(SdfStar(5, 1, 0.45f), 7.2f);
    skin.Shadow(star, 1.5f).Emblem(star, SkinTinted(SKIN_TURQUOISE), 1);
}
