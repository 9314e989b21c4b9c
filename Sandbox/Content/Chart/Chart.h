// The painted chart of the worlds: the land from above, with each place at its position in the table of
// missions. All map pictures are cut from it, so a point of the land has the same position in each.
#pragma once

#include "Engine/Gr/Img/Image.h"
#include "Vq/Const/ConstWorldMap.h"

// Returns an ARGB 8888 image with `density` texels per unit of the world map. Any thread may call.
CImage ChartPaint(uint32_t world, const WorldMapRect& rect, uint32_t density);
