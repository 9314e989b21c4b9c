#include "Sandbox/Content/Paint/Canvas.h"

// A key on a round badge, for the left end of a button. It isn't the logo of any real platform.
void PaintPlatformIcon(CCanvas& canvas) {
    const auto side = static_cast<int32_t>(canvas.GetDims().y);
    const Sdf bow = SdfRing({-0.26f, 0.26f}, 0.22f, 0.09f);
    const Sdf blade = SdfLine({-0.08f, 0.08f}, {0.44f, -0.44f}, 0.08f);
    const Sdf teeth =
        SdfLine({0.38f, -0.38f}, {0.55f, -0.21f}, 0.07f) | SdfLine({0.18f, -0.18f}, {0.32f, -0.04f}, 0.07f);
    canvas.Brush({0, 0, side, side})
        .Draw(SdfCircle({}, 0.86f), PAINT_STEEL * 0.35f)
        .Draw(bow | blade | teeth, PAINT_GOLD, 0.05f, 0.08f);
}
