// The icon of the game's window on the desktop.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

constexpr Coord2u WINDOW_ICON_DIMS = {64, 64};

TArray<uint32_t> WindowIconPaint();  // ARGB
