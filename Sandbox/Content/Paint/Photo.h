// Photos: renderings of the sandbox's own world, stored as JPEG files, since the catalogue can't use a GPU.
// Tools/TakePhotos.sh renders them again.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"
#include "Engine/Gr/Img/Image.h"

// Writes the rendering at half its size, which smooths edges. Images are ARGB 8888.
Result<void> PhotoWrite(const std::string& path, const CImage& rendering);
// The rendering must show an object twice: on the left in front of black, and on the right in front of white.
// The file contains the left half, and the object's alpha on the right.
Result<void> PhotoWriteCutOut(const std::string& path, const CImage& rendering);

// Encodes the image unchanged as JPEG. A quality of 100 is the best.
ByteArray PhotoEncode(const CImage& image, int quality);
Result<CImage> PhotoRead(std::span<const std::byte> file);
// Crops the photo to the proportions of `dims` around its centre, and scales it.
Result<CImage> PhotoRead(std::span<const std::byte> file, Coord2u dims);
