// The pictures that the repository keeps, and how much two pictures differ.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"
#include "Engine/Gr/Img/Image.h"

// Graphics cards round differently, so small differences of a pixel don't count, nor do a few pixels along
// edges.
constexpr uint32_t PICTURE_CHANNEL_TOLERANCE = 12;      // of 255
constexpr double PICTURE_DIFFERENCE_TOLERANCE = 0.002;  // of all pixels

// As it is stored: a JPEG file, since every clone fetches all that were ever accepted.
ByteArray PictureEncode(const CImage& rendering);
// The share of pixels that differ; 1 when the sizes do. Around edges the file's loss exceeds the tolerance,
// so a pixel may also match after the same loss.
Result<double> PictureCompare(const CImage& rendering, std::span<const std::byte> file);

// Between the pictures of the two drivers. Their pixel centres lie half a pixel apart, so in scenes with
// depth a pixel may show anything that the other picture has within a pixel of it.
struct PictureDifference {
    double different;    // share of the pixels
    double unexplained;  // by that
    CImage picture;      // dark where they are alike, yellow where they differ, red where that is unexplained
};
// Both pictures must have the same size.
PictureDifference PictureSubtract(const CImage& a, const CImage& b);
