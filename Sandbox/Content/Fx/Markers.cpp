// What the maps show of the sandbox's places.
#include "Sandbox/Content/Paint/Canvas.h"

// An arch.
void PaintMarkerWay(CCanvas& canvas) {
    const Sdf outside = SdfCircle({0, -0.15f}, 0.66f) | SdfBox({-0.66f, -0.15f, 0.66f, 0.78f});
    const Sdf passage = SdfCircle({0, -0.05f}, 0.32f) | SdfBox({-0.32f, -0.05f, 0.32f, 1});
    canvas.Brush().Draw(outside - passage, PAINT_PAPER, 0.12f);
}

void PaintMarkerSight(CCanvas& canvas) { canvas.Brush().Draw(SdfStar(4, 0.85f, 0.36f), PAINT_GOLD, 0.12f); }
