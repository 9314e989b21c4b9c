// The codec of the DXT block compression formats (S3TC, BC1 to BC3). A block is 4 × 4 pixels in one or two
// halves of 8 bytes: alpha first, colour second. Pixels are ARGB 8888 on this side, and blocks are read and
// written in rows, because many at once are much faster than one after another.
#pragma once

#include <cstddef>

#include "Engine/Gr/Img/ImgFormat.h"

// The colour half. Endpoints are RGB 565; each pixel has an index of 2 bits, the first in the lowest.
struct ImgDxtColor {
    uint16_t endpoint0, endpoint1;
    uint32_t indices;

    bool operator==(const ImgDxtColor&) const = default;
    // Else index 3 is transparent, where the format has no alpha half.
    bool HasFourColors() const { return endpoint0 > endpoint1; }
};
static_assert(sizeof(ImgDxtColor) == 8);

// The colours that the four indices mean; alpha is 255, or 0 for the transparent one.
std::array<uint32_t, 4> ImgDxtGetColors(const ImgDxtColor& block);
// The alphas that the eight indices of an interpolated alpha half with these two first bytes mean.
std::array<uint8_t, 8> ImgDxtGetAlphas(uint8_t alpha0, uint8_t alpha1);

// The block that shows one flat colour best. The three-colour mode is for DXT1 alone; alpha doesn't matter.
ImgDxtColor ImgDxtEncodeColor(uint32_t color, bool allowThreeColors);

constexpr uint32_t ImgDxtGetBlockBytes(EGrFormat format) { return ImgFmtGetBits(format) * 2; }

// `count` blocks that follow each other, to and from four rows of 4 × count pixels, `stride` bytes apart.
// DXTA decodes to white with its alpha, and DXTN to red, green and blue as they were.
void ImgDxtDecode(EGrFormat format, uint32_t* pixels, ptrdiff_t stride, const std::byte* blocks,
                  uint32_t count);
void ImgDxtEncode(EGrFormat format, std::byte* blocks, const uint32_t* pixels, ptrdiff_t stride,
                  uint32_t count);
