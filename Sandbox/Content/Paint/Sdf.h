// Flat shapes as signed distance fields: the distance from a point to the shape's edge, negative inside. They
// are sharp at any size, and outlines, bevels and glows follow from the distance.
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
// Widths count from the middle line to each side.
Sdf SdfRing(Coord2f middle, float radius, float width);
Sdf SdfLine(Coord2f from, Coord2f to, float width);
Sdf SdfBox(const RectF& rect, float cornerRadius = 0);
Sdf SdfPolygon(TArray<Coord2f> corners);
// Around the origin, with a point at the top.
Sdf SdfStar(uint32_t points, float outerRadius, float innerRadius);

// Larger by so much all round, with round corners.
Sdf SdfGrown(Sdf shape, float by);
Sdf SdfOutline(Sdf shape, float width);
// Scaled and turned about the origin, then moved.
Sdf SdfPlaced(Sdf shape, Coord2f offset, float scale = 1, float radians = 0);

Sdf operator|(Sdf a, Sdf b);  // both
Sdf operator&(Sdf a, Sdf b);  // where they overlap
Sdf operator-(Sdf a, Sdf b);  // the first without the second
