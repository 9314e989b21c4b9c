// The map for unexplored land: drawn in ink on parchment, with everything that is said to exist beyond the
// sea.
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Const/ConstWorldMap.h"

// The texture of one tile of the parchment.
ByteArray ChartInkTile(uint32_t world, Coord2u tile);
