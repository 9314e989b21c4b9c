// The icon of the connection.
#include "Sandbox/Content/Skin/Skin.h"

// The number of bars shows the quality too, for players who can't distinguish the colours.
void PaintConnectionQuality(CCanvas& canvas) {
    constexpr uint32_t bars = 3;
    for (uint32_t cell = 0; const PaintColor& color : {SKIN_JADE, SKIN_AMBER, SKIN_GARNET}) {
        CSkin skin(canvas, cell);
        for (uint32_t bar = 0; bar < bars; ++bar) {
            const float step = static_cast<float>(bar), left = 1.5f + step * 4.5f;
            const Sdf shape = SkinCutBox({left, 10 - step * 4, left + 4, 14.5f}, 0.7f);
            skin.Shadow(shape, 1.2f, 0.9f).Enamel(shape, bar + cell < bars ? color : SKIN_ASH);
        }
        ++cell;
    }
}

// Drawn over the bars, in their free corner.
void PaintDownloading(CCanvas& canvas) {
    CSkin(canvas).Emblem(SdfPlaced(SkinArrow(SKIN_DOWN), {4.5f, 4.5f}, 4), SKIN_GOLD);
}
