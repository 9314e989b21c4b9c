// The models of a card in the carousel (UiCardSelect.h). Each lies around the origin, with x to the right and
// y up, and faces −z. `rect` is that of the card's picture.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

HGrModel CardBuildPicture(const RectF& rect, const RectF& texRect, const HGrMaterial& material);
// A brass moulding with a stud at each corner.
HGrModel CardBuildFrame(const RectF& rect);
// Lights along the inside of the edge. Animate texture transform 0 to make them run.
HGrModel CardBuildGlow(const RectF& rect);
