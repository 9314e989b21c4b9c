// Converts a region to polygons that can be zones: clockwise, without holes, and with a limited number of
// corners.
#pragma once

#include <functional>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

using CoverPolygon = TArray<Coord2f>;

// The region is where `field` is positive. Marching squares find its edge, so details below 128 units are
// lost.
TArray<CoverPolygon> CoverTrace(const RectF& rect, const std::function<float(Coord2f)>& field);
