// Mirrors images in place. Blocks of compressed formats are rearranged, not encoded again, wherever a level's
// sides allow that.
#pragma once

#include "Engine/Gr/Img/Image.h"

enum EImgFlipFlags : uint32_t {
    IMG_FLIP_HORIZONTAL = 1,
    IMG_FLIP_VERTICAL = 2,
};

void ImgFlip(const ImgView& image, uint32_t flags);
