// Makes mipmaps: the smaller levels of a mip chain from the larger ones, each by halving the one above in the
// image's own format. Transparent pixels don't bleed into their neighbours.
#pragma once

#include "Engine/Gr/Img/Image.h"

// Whether levels of this format can be made; paletted, float, depth and bump formats have none.
bool ImgMipIsPossible(EGrFormat format);

// Fills the levels from `levelsProvided` (at least 1) on. Sides must be even until they are 1.
void ImgMipGenerate(const ImgView& image, uint32_t levelsProvided);
