// The painted chart of the worlds: land as seen from above, with each place where the table of missions has
// it. All pictures of the maps are cut from it, so that a point of the land lies at the same place in each.
#pragma once

#include "Engine/Gr/Img/Image.h"
#include "Vq/Const/ConstWorldMap.h"

// ARGB 8888, with so many texels to a unit of the world map. Any thread.
CImage ChartPaint(uint32_t world, const WorldMapRect& rect, uint32_t density);
