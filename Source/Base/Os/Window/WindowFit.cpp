#include "Base/Os/Window/WindowFit.h"

#include <algorithm>

RectI WindowFitRect(const RectI& wanted, const WindowFit& fit) {
    const RectI& area = fit.workArea;
    const int32_t caption = fit.captionHeight;
    const int32_t width = std::min(wanted.Width(), std::max(area.Width(), fit.primaryWidth));
    const int32_t height = std::min(wanted.Height(), area.Height() - caption);
    int32_t x = area.x0;
    int32_t y = area.y0 + caption;
    if (!fit.resetPosition) {
        // The smallest bound wins where the caption is wider than the room, as on a tiny work area.
        x = std::min(std::max(wanted.x0, area.x0 + caption - width), area.x1 - caption);
        y = std::min(std::max(wanted.y0, area.y0 + caption), area.y1);
    }
    return {x, y, x + width, y + height};
}
