// Shared by the small controls of the game's windows.
#include "Sandbox/Content/Skin/Skin.h"

void PaintButtonGlow(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf plate = SkinCutBox(skin.Inside(5), 3);
    skin.Fill(plate, SKIN_CANDLE, 0.14f).Halo(plate, SKIN_CANDLE, 4, 0.5f).Rim(plate, SKIN_GOLD);
}
