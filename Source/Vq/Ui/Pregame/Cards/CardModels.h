// What a card of the carousel is made of. Each model lies around the origin, with x to the right and y up,
// and faces −z. The rectangle is that of the card's picture.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

HGrModel CardBuildPicture(const RectF& rect, const RectF& texRect, const HGrMaterial& material);
// Darkens so much of the picture's height from its foot, for a caption to be read on.
HGrModel CardBuildShade(const RectF& rect, float share);
// A brass moulding with a stud at each corner.
HGrModel CardBuildFrame(const RectF& rect);
// Lights along the inside of the edge. Its texture transform 0 makes them run.
HGrModel CardBuildGlow(const RectF& rect);
