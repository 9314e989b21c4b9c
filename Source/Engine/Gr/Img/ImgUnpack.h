// Alpha channels that say more than how opaque a pixel is.
#pragma once

#include "Engine/Gr/Img/Image.h"

// An alpha channel can hold two masks, one in each half of its values.
enum EImgUnpackKey : uint8_t {
    IMG_UNPACK_UPPER,  // 128 to 255 become 0 to 254, and the rest 0
    IMG_UNPACK_LOWER,  // 0 to 127 become 0 to 254, and the rest 255
};
// ARGB 8888 and DXT5.
constexpr bool ImgUnpackIsPossible(EGrFormat format) {
    return format == GR_FORMAT_ARGB8888 || format == GR_FORMAT_DXT5;
}
// In place.
void ImgUnpack(const ImgView& image, EImgUnpackKey key);

// The alpha that the first level of a DXT5 image has at texture coordinates from 0 to 1.
uint8_t ImgSampleDxt5Alpha(const ImgConstView& image, Coord2f uv);
