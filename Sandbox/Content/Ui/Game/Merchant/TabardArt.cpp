// The controls for designing a guild's cape.
#include "Sandbox/Content/Skin/SkinParts.h"

namespace {

Sdf Double(ESkinDirection direction) {
    return SdfPlaced(SkinChevron(direction), {-0.4f, 0}, 0.85f) |
           SdfPlaced(SkinChevron(direction), {0.4f, 0}, 0.85f);
}
Sdf Lens() { return SdfRing({-0.2f, -0.2f}, 0.6f, 0.14f) | SdfLine({0.28f, 0.28f}, {0.85f, 0.85f}, 0.17f); }

}  // namespace

void PaintVnArrows(CCanvas& canvas) {
    uint32_t cell = 0;
    for (const Sdf& sign :
         {Double(SKIN_LEFT), SkinChevron(SKIN_LEFT), SkinChevron(SKIN_RIGHT), Double(SKIN_RIGHT), Lens()})
        for (const ESkinState state : {SKIN_NORMAL, SKIN_PRESSED}) {
            CSkin skin(canvas, cell++);
            SkinButton(skin, SkinCutBox(skin.Inside(1), 3), state)
                .Emblem(skin.Center(sign, state == SKIN_PRESSED ? 4.8f : 5.2f), SKIN_SILVER, 0.8f);
        }
}

void PaintVnEmblemCell(CCanvas& canvas) {
    const auto getShape = [](const CSkin& skin) { return SkinCutBox(skin.Inside(2), 5); };
    CSkin rim(canvas, 0), light(canvas, 1), ground(canvas, 2);
    rim.Rim(getShape(rim), SKIN_BRONZE);
    light.InnerGlow(getShape(light), SKIN_CANDLE, 14, 0.9f).Rim(getShape(light), SKIN_GOLD, 2.5f);
    ground.Well(getShape(ground));
}
