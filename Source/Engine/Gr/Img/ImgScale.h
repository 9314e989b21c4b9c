// Resamples images to any size with a bicubic filter. Edges wrap around, as textures do.
#pragma once

#include "Engine/Gr/Img/Image.h"

// Both images are ARGB 8888 and don't overlap; only the first levels count. Sharpness 0 is smooth (and
// halving a plain 2 × 2 mean), 0.5 the usual spline, 1 crisp with overshoots at hard edges.
void ImgScale(const ImgView& dest, const ImgConstView& source, float sharpness);
