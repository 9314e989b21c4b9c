// The buttons of the system window.
#include "Sandbox/Content/Skin/Skin.h"

void PaintCaptionButtons(CCanvas& canvas) {
    constexpr float length = 21;
    const Sdf cross = SkinCross();
    const Sdf window = [](Coord2f at) {
        return std::abs(std::max(std::abs(at.x), std::abs(at.y) * 1.2f) - 0.75f) - 0.2f;
    };
    const Sdf line = SkinCutBox({-0.9f, 0.4f, 0.9f, 0.85f}, 0.1f);
    CSkin skin(canvas);
    float left = 0;
    for (const Sdf* sign : {&cross, &window, &line})
        for (const bool isPushed : {false, true}) {
            const Sdf plate = SkinCutBox({left + 1, 1, left + length - 1, length - 1}, 3);
            skin.Enamel(plate, sign == &cross ? SKIN_GARNET : SKIN_LAPIS, isPushed)
                .Rim(plate, isPushed ? SKIN_GOLD : SKIN_BRASS)
                .Fill(SdfPlaced(*sign, {left + length / 2, length / 2 + isPushed}, 5), SKIN_IVORY);
            left += length;
        }
}
