// Sizes of images in any pixel format that can be converted both ways. What isn't ARGB 8888 goes through it.
// (ImgMip.h halves images in their own format, and is the way for textures.)
#pragma once

#include "Engine/Gr/Img/Image.h"

// Resamples the first level into another size and format; ImgScale.h tells what the sharpness does.
void GrImageConvert(const ImgView& dest, const ImgConstView& source, float sharpness);

// Fills the levels from `levelsProvided` (at least 1) on, each from the one above it.
void GrImageGenerateMips(const ImgView& image, uint32_t levelsProvided, float sharpness);
