// Photos: renderings of the sandbox's own world, kept as JPEG files since the catalogue has no GPU to make
// them with. Tools/TakePhotos.sh takes them anew.
#pragma once

#include "Base/Rtl/Result.h"
#include "Engine/Gr/Img/Image.h"

// At half the rendering's size, which smooths its edges. Images are ARGB 8888.
Result<void> PhotoWrite(const std::string& path, const CImage& rendering);
// The rendering shows one thing twice: on the left before black, and on the right before white. The file
// keeps the left, and has the thing's alpha on the right.
Result<void> PhotoWriteCutOut(const std::string& path, const CImage& rendering);

// A JPEG file of the image as it is; a quality of 100 is the best.
ByteArray PhotoEncode(const CImage& image, int quality);
Result<CImage> PhotoRead(std::span<const std::byte> file);
// As much of its middle as has their proportions, scaled to the dimensions.
Result<CImage> PhotoRead(std::span<const std::byte> file, Coord2u dims);
