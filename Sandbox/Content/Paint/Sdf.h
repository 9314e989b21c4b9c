// Flat shapes as signed distance fields: the distance from a point to the shape's edge, negative inside. They
// are sharp at any size, and the distance is also used for outlines, bevels and glows.
//
//     const Sdf key = SdfRing({-0.4f, 0.4f}, 0.3f, 0.1f) | SdfLine({-0.2f, 0.2f}, {0.6f, -0.6f}, 0.07f);
#pragma once

#include <functional>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

struct Sdf : std::function<float(Coord2f)> {
    using function::function;
};

Sdf SdfCircle(Coord2f middle, float radius);
// Widths are measured from the centre line to each side.
Sdf SdfRing(Coord2f middle, float radius, float width);
Sdf SdfLine(Coord2f from, Coord2f to, float width);
Sdf SdfBox(const RectF& rect, float cornerRadius = 0);
Sdf SdfPolygon(TArray<Coord2f> corners);
// Centred at the origin, with a point at the top.
Sdf SdfStar(uint32_t points, float outerRadius, float innerRadius);

// Extends the shape by `by` on all sides, with rounded corners.
Sdf SdfGrown(Sdf shape, float by);
Sdf SdfOutline(Sdf shape, float width);
// Scales and rotates the shape about the origin, then moves it.
Sdf SdfPlaced(Sdf shape, Coord2f offset, float scale = 1, float radians = 0);

Sdf operator|(Sdf a, Sdf b);  // union
Sdf operator&(Sdf a, Sdf b);  // intersection
Sdf operator-(Sdf a, Sdf b);  // difference
