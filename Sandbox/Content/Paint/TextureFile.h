// Finished pictures as the texture files that the client loads.
#pragma once

#include <string_view>

#include "Base/Rtl/Array.h"
#include "Engine/Gr/Img/Image.h"

// The picture with its whole chain of mipmaps, in the format.
CImage TextureFileMakeChain(const CImage& pixels, EGrFormat format);
// The same as a file: a texture container for the DXT formats, else DDS. `extension` chooses another kind.
ByteArray TextureFileMake(const CImage& pixels, EGrFormat format, std::string_view extension = {});
// For leaves and blades that are cut out by their alpha: each mipmap covers as much as the picture does,
// where plain ones would let thin leaves waste away with the distance, and dense ones close. `cells` stand
// side by side, and each keeps its own measure.
ByteArray TextureFileMakeCutOut(const CImage& pixels, EGrFormat format, uint32_t cells = 1);
// A cube map as a DDS file, from faces in the order +x, −x, +y, −y, +z, −z.
ByteArray TextureFileMakeCube(std::span<const CImage, 6> faces, EGrFormat format);
