// The chat's button and tabs.
#include "Sandbox/Content/Skin/SkinParts.h"

void PaintChatButton(CCanvas& canvas) {
    const Sdf speech =
        SkinCutBox({-1, -0.8f, 1, 0.45f}, 0.3f) | SdfPolygon({{-0.55f, 0.3f}, {0.05f, 0.3f}, {-0.6f, 1}});
    for (const bool isOpen : {false, true}) {
        CSkin skin(canvas, isOpen);
        SkinButton(skin, SkinCutBox(skin.Inside(3), 5), SKIN_NORMAL)
            .Emblem(skin.Center(isOpen ? SkinChevron(SKIN_DOWN) : speech, 7.5f), SKIN_GOLD);
    }
}

void PaintChatTab(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf tab = SkinCutBox(skin.Inside(1), 5);
    skin.Enamel(tab, SKIN_LAPIS).Rim(tab, SKIN_GOLD, 1);
}
