// Where a window with a frame may stand on its monitor.
#pragma once

#include "Base/Rtl/Coord.h"

struct WindowFit {
    RectI workArea;         // of the monitor that the window is on
    int32_t primaryWidth;   // of the primary monitor's work area
    int32_t captionHeight;  // the frame's upper border
    bool resetPosition;
};

// Fits a drawable area: it is no larger than the work area, and enough of its frame stays on it to pull it
// back.
RectI WindowFitRect(const RectI& wanted, const WindowFit& fit);
