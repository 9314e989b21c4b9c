// Turns a region into polygons that can be zones: clockwise, without holes, and of few enough corners.
#pragma once

#include <functional>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

using CoverPolygon = TArray<Coord2f>;

// The region is where the function is positive. Its edge is found by marching squares, so it is smooth where
// the function is, and details below 128 units get lost.
TArray<CoverPolygon> CoverTrace(const RectF& rect, const std::function<float(Coord2f)>& field);
