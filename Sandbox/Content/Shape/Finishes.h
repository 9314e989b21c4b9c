// What things are made of. Patterns follow the form, or lie in space, so they don't break at seams. A finish
// is any function: start from one of these and add marks.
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

// Sizes are in the units of positions, and suit things that a person holds.

// Paint, skin or cloth: one colour, a little uneven.
Finish FinishPlain(const PaintColor& color, float blotchSize = 4);
// With a painted reflection of sky and ground, and bright worn edges. Its alpha says where it shines.
Finish FinishMetal(const PaintColor& color);
// The grain runs along the form. With a width, it is cut into planks.
Finish FinishWood(const PaintColor& color = PAINT_WOOD, float grainWidth = 0.5f, float plankWidth = 0);
// A strap or cord, wound round the form.
Finish FinishWrapped(const PaintColor& color = PAINT_LEATHER, float strapWidth = 1.2f);
// With cracks, and moss on top if it is wanted.
Finish FinishStone(const PaintColor& color = PAINT_STONE, float size = 20, float moss = 0);
// Each facet has its own depth of colour.
Finish FinishGem(const PaintColor& color);
