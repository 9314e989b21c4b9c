// The worlds as people imagine them: drawn in ink on parchment, with all that is said to lie beyond the sea.
// It shows where one hasn't been.
#pragma once

#include "Vq/Const/ConstWorldMap.h"

// The texture of one tile of the parchment.
ByteArray ChartInkTile(uint32_t world, Coord2u tile);
