// Footprints, shadows and streaks of characters.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Vq/Const/ConstColor.h"

namespace {

constexpr uint32_t PRINT_COLUMNS = 4, PRINT_CELLS = 8;

// The depth of a footprint, from 0 to 1. The earth around it is slightly raised.
float GetDepth(uint32_t cell, Coord2f at) {
    const uint32_t column = cell % PRINT_COLUMNS;
    const float size = column < 2 ? 1 : 0.84f, lean = column % 2 ? 0.1f : 0.02f;
    const Coord2f p = at * (1 / size);
    const float sole = MathLength(Coord2f{(p.x - lean + 0.08f * p.y) / 0.56f, (p.y + 0.55f) / 1.0f});
    const float heel = MathLength(Coord2f{p.x / 0.44f, (p.y - 1.05f) / 0.48f});
    const float edge = std::min(sole, heel);
    const float tread = 0.12f * std::sin(p.y * 16) * PaintStep(0.9f, 0.6f, sole);
    return PaintStep(1.08f, 0.8f, edge) * (0.88f + tread) -
           0.2f * PaintStep(0.95f, 1.1f, edge) * PaintStep(1.38f, 1.1f, edge);
}

}  // namespace

void PaintFootprintRelief(CCanvas& canvas) {
    for (uint32_t cell = 0; cell < PRINT_CELLS; ++cell) {
        CBrush brush = canvas.Brush(cell);
        const float step = brush.GetPixelSize(), shade = cell < PRINT_COLUMNS ? 0.075f : 0.05f;
        brush.Each([&](Coord2f at, PaintTexel& texel) {
            const auto getSlope = [&](Coord2f along) {
                return 0.5f + 0.3f * (GetDepth(cell, at + along) - GetDepth(cell, at - along));
            };
            texel = {{getSlope({step, 0}), getSlope({0, step}), 0.5f - shade * GetDepth(cell, at)}};
        });
    }
}

// The ground is multiplied by twice this value, so half grey has no effect.
void PaintFootprints(CCanvas& canvas) {
    for (uint32_t cell = 0; cell < PRINT_CELLS; ++cell)
        canvas.Brush(cell).Each([&](Coord2f at, PaintTexel& texel) {
            const float grey = 0.5f - (cell < PRINT_COLUMNS ? 0.14f : 0.08f) * GetDepth(cell, at);
            texel = {{grey, grey, grey}};
        });
}

void PaintBlobShadow(CCanvas& canvas) {
    canvas.Brush().Each([](Coord2f at, PaintTexel& texel) {
        const float dark = PaintStep(0.94f, 0.3f, MathLength(at));
        texel = {{dark, dark, dark}};
    });
}

// Brightest just inside the path of the weapon's tip, with fine threads.
void PaintStreak(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        const float body = PaintStep(0, 0.08f, at.y) * std::pow(PaintStep(1, 0.08f, at.y), 1.5f);
        const float threads = 0.75f + 0.25f * NoiseLayered(at, {1, 12}, 3);
        return PaintTexel{PaintRgb(CONST_COLOR_DYE_BASE), body * threads};
    });
}
