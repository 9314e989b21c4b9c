// Materials for painted surfaces. Patterns follow the form, or are in space, so they continue across seams. A
// finish can be any function: start with one of these, and add details.
//
//     const Finish banded = [wood = FinishWood()](const SurfacePoint& point) {
//         PaintTexel texel = wood(point);
//         texel.Cover(PAINT_RED, FinishInside(point, std::abs(point.form.y - 12) - 2));
//         return texel;
//     };
#pragma once

#include "Sandbox/Content/Shape/Sculpture.h"

// 1 where the signed distance is negative, antialiased.
inline float FinishInside(const SurfacePoint& point, float distance) {
    return 1 - PaintStep(-0.7f * point.texelSize, 0.7f * point.texelSize, distance);
}

// Sizes are in the units of positions, and suit objects that a person can hold.

// Paint, skin or cloth: one colour, slightly uneven.
Finish FinishPlain(const PaintColor& color, float blotchSize = 4);
// Has a painted reflection of sky and ground, and bright worn edges. The alpha is the shininess.
Finish FinishMetal(const PaintColor& color);
// The grain runs along the form. With a `plankWidth`, it is divided into planks.
Finish FinishWood(const PaintColor& color = PAINT_WOOD, float grainWidth = 0.5f, float plankWidth = 0);
// A strap or cord that is wound around the form.
Finish FinishWrapped(const PaintColor& color = PAINT_LEATHER, float strapWidth = 1.2f);
// Has cracks, and optionally moss on top.
Finish FinishStone(const PaintColor& color = PAINT_STONE, float size = 20, float moss = 0);
// Each facet has a different brightness.
Finish FinishGem(const PaintColor& color);
