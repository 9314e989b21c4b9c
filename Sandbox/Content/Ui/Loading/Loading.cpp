// The band below the loading screen's texts.
#include "Sandbox/Content/Skin/Skin.h"

void PaintLoadingBand(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        return PaintTexel{PaintMix(SKIN_SLATE, SKIN_NIGHT, at.y), 0.82f + 0.16f * at.y};
    });
}
