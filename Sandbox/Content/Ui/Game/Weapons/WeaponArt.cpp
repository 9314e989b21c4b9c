// The slot of a weapon set, and its highlight while the set is in use.
#include "Sandbox/Content/Skin/SkinParts.h"

void PaintWeaponSlot(CCanvas& canvas) {
    CSkin atRest(canvas, 0), inUse(canvas, 1);
    const Sdf plate = SkinCutBox(atRest.Inside(4), 7);
    atRest.Shadow(plate, 3.5f, 0.7f)
        .Well(plate, 0.9f)
        .InnerGlow(plate, SKIN_SLATE_LIGHT, 14, 0.45f)
        .Rim(plate, SKIN_BRONZE, 2);
    inUse.Halo(plate, SKIN_CANDLE, 4, 0.7f)
        .Enamel(plate, SKIN_LAPIS * 0.55f)
        .InnerGlow(plate, SKIN_TURQUOISE, 16, 0.5f)
        .Rim(plate, SKIN_GOLD, 2.5f);
}
