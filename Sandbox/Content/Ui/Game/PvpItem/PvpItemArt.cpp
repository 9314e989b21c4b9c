// The signs of the kinds of equipment.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinWear.h"

// A glaive with the same slant as the sword next to it.
static Sdf Glaive() {
    const Sdf blade =
        SdfPolygon({{0.04f, -1.3f}, {0.34f, -0.95f}, {0.36f, -0.5f}, {0.08f, -0.22f}, {-0.1f, -0.3f}});
    return SdfPlaced(
        blade | SdfLine({0, -0.35f}, {0, 1.2f}, 0.08f) | SdfLine({-0.22f, -0.2f}, {0.22f, -0.2f}, 0.09f), {},
        0.92f, MATH_PI / 5);
}

void PaintPvpItemTypes(CCanvas& canvas) {
    const Sdf signs[] = {Glaive(),         SkinSword(),  SkinShield(),    SkinHelm(),
                         SkinChest(false), SkinGloves(), SkinLegs(false), SkinBoots(false)};
    for (uint32_t cell = 0; const SkinMetal& metal : {SKIN_PEWTER, SKIN_SILVER, SKIN_GOLD})
        for (const Sdf& sign : signs) {
            const bool isChosen = cell >= 2 * std::size(signs);
            CSkin skin(canvas, cell++);
            const Sdf placed = skin.Center(sign, 11);
            if (isChosen) skin.Halo(placed, SKIN_CANDLE, 3, 0.5f);
            skin.Shadow(placed, 2).Emblem(placed, metal, 1.2f);
        }
}
