// Copies pixels between images and converts them from any format that can be read into any that can be
// written. Block formats are decoded and encoded on the way. All of it may run on any thread.
#pragma once

#include "Engine/Gr/Img/Image.h"

enum EGrBltFlags : uint32_t {
    GR_BLT_BLEND = 1,                // the source over the destination, by the source's alpha
    GR_BLT_PRESERVE_DEST_ALPHA = 2,  // writes only colour
    GR_BLT_PRESERVE_DEST_RGB = 4,    // writes only alpha; never together with the one above
};

// Whether a blit between these formats exists.
bool ImgBltIsPossible(EGrFormat destFormat, EGrFormat sourceFormat, uint32_t flags = 0);

// Converts the levels that both images have; their dimensions must be equal. Returns the passes that it took:
// 2 when the formats have no direct way between them and the pixels went through ARGB 8888.
uint32_t ImgBlt(const ImgView& dest, const ImgConstView& source, uint32_t flags = 0);

// Converts a rectangle of the first level into the destination at `destPos`, and brings its smaller levels in
// line: from the source's own as far as these go. Both images have power-of-two sides, and every coordinate
// lies between blocks. What reaches over the destination's edge is cut off.
uint32_t ImgBltRect(const ImgView& dest, Coord2u destPos, const ImgConstView& source,
                    const TRect<uint32_t>& sourceRect, uint32_t flags = 0);
