// The icons of places on the sandbox's maps.
#include "Sandbox/Content/Paint/Canvas.h"

// An arch.
void PaintMarkerWay(CCanvas& canvas) {
    const Sdf outside = SdfCircle({0, -0.15f}, 0.66f) | SdfBox({-0.66f, -0.15f, 0.66f, 0.78f});
    const Sdf passage = SdfCircle({0, -0.05f}, 0.32f) | SdfBox({-0.32f, -0.05f, 0.32f, 1});
    canvas.Brush().Draw(outside - passage, PAINT_PAPER, 0.12f);
}

// An anvil.
void PaintMarkerForge(CCanvas& canvas) {
    const Sdf face = SdfBox({-0.7f, -0.42f, 0.5f, -0.08f}), foot = SdfBox({-0.42f, 0.3f, 0.42f, 0.56f});
    canvas.Brush().Draw(face | SdfBox({-0.16f, -0.1f, 0.16f, 0.4f}) | foot, PAINT_PAPER, 0.12f);
}

// A rock with teeth, in the red that the game replaces by a marker's colour.
void PaintMarkerDanger(CCanvas& canvas) {
    const Sdf eyes = SdfCircle({-0.32f, -0.12f}, 0.17f) | SdfCircle({0.32f, -0.12f}, 0.17f);
    const Sdf teeth = SdfBox({-0.36f, 0.42f, -0.2f, 0.95f}) | SdfBox({-0.08f, 0.42f, 0.08f, 0.95f}) |
                      SdfBox({0.2f, 0.42f, 0.36f, 0.95f});
    const Sdf head = SdfCircle({0, -0.12f}, 0.68f) | SdfBox({-0.46f, 0.2f, 0.46f, 0.78f});
    canvas.Brush().Draw(head - eyes - teeth, PaintRgb(0xC04040), 0.12f);
}

void PaintMarkerSight(CCanvas& canvas) { canvas.Brush().Draw(SdfStar(4, 0.85f, 0.36f), PAINT_GOLD, 0.12f); }
