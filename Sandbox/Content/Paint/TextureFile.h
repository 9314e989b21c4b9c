// Encodes finished pictures as texture files for the client.
#pragma once

#include <string_view>

#include "Base/Rtl/Array.h"
#include "Engine/Gr/Img/Image.h"

// Returns the picture with all mipmaps, in the format.
CImage TextureFileMakeChain(const CImage& pixels, EGrFormat format);
// Returns the file: a texture container for DXT formats, or else DDS. `extension` chooses another kind.
ByteArray TextureFileMake(const CImage& pixels, EGrFormat format, std::string_view extension = {});
// For leaves and blades that are cut out by their alpha. Each mipmap covers the same area as the picture.
// With normal mipmaps, thin leaves would disappear at a distance, and dense ones would merge. `cells` is the
// number of pictures side by side, which are treated separately.
ByteArray TextureFileMakeCutOut(const CImage& pixels, EGrFormat format, uint32_t cells = 1);
// Returns a cube map as a DDS file, from faces in the order +x, −x, +y, −y, +z, −z.
ByteArray TextureFileMakeCube(std::span<const CImage, 6> faces, EGrFormat format);
