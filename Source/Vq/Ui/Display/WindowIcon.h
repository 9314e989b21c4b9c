// The picture by which the desktop knows the game's window.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

constexpr Coord2u WINDOW_ICON_DIMS = {64, 64};

TArray<uint32_t> WindowIconPaint();  // ARGB
