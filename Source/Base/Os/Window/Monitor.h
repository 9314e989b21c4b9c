// Monitors, for those who place windows.
#pragma once

#include "Base/Os/Window/Window.h"

// The one that shows most of the rectangle, or else the nearest. There must be one.
uint32_t MonitorFind(const TArray<WindowMonitor>& monitors, const RectI& rect);
