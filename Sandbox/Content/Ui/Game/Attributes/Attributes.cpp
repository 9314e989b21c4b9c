// The buttons that raise and lower an attribute.
#include "Sandbox/Content/Skin/SkinParts.h"

void PaintAttribSteps(CCanvas& canvas) {
    uint32_t cell = 0;
    for (const auto& [way, color] : {std::pair(1.f, SKIN_SLATE_LIGHT), {-1.f, SKIN_TURQUOISE}})
        for (const ESkinState state : {SKIN_NORMAL, SKIN_HOVERED, SKIN_PRESSED, SKIN_DISABLED}) {
            CSkin skin(canvas, cell++);
            const Sdf plate = SdfPolygon(
                {{-1, -0.8f * way}, {1, -0.8f * way}, {1, 0.5f * way}, {0, way}, {-1, 0.5f * way}});
            SkinButton(skin, skin.Center(plate, 13), state, color);
        }
}
