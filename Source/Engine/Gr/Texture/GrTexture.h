// Textures: images, with mipmaps, that the GPU samples while drawing. The core keeps the image in memory, and
// each driver makes its own copy when it first needs it. A texture lives as long as a handle to it or a
// material with it.
//
//     const HGrTexture texture = GrTextureCreateFromFile(0x1234);
//     const HGrTexture checker = GrTextureCreate(std::move(image));
//
// Files load in the background and are shared by name; until one is there, its texture is transparent, and so
// it stays when the file is missing or damaged, with the reason in the log. All on the interactive thread.
#pragma once

#include "Base/File/FilePath.h"
#include "Base/Rtl/Handle.h"
#include "Engine/Gr/Ddi/DdiTexture.h"
#include "Engine/Gr/Img/Image.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Img/ImgUnpack.h"

class CGrTexture;
using HGrTexture = THandle<CGrTexture>;

// Sides are powers of two from 4 up, except for render targets. Missing levels are made from those there are;
// `flags` are EGrTextureFlags. An image with six faces makes a cube texture.
HGrTexture GrTextureCreate(CImage&& image, uint32_t flags = 0);
HGrTexture GrTextureCreate(const CImage& image, uint32_t flags = 0);
HGrTexture GrTextureCreate(const ImgConstView& image, uint32_t flags = 0);
HGrTexture GrTextureCreateFromFile(const FilePath& path, uint32_t flags = 0);
// From a file with all six faces.
HGrTexture GrTextureCubeCreateFromFile(const FilePath& path, uint32_t flags = 0);
// To be filled by the functions below. Levels of 0 make the full chain.
HGrTexture GrTextureCreateEmpty(EGrFormat format, Coord2u dims, uint32_t levels = 0, uint32_t flags = 0);
// A second handle. Of a texture that can be modified it is an owner of its own: whoever changes his gets a
// copy.
HGrTexture GrTextureDuplicate(const HGrTexture& texture);

// Render targets lose their contents when the device is reset (GrDeviceGetResetCount).
HGrTexture GrTextureCreateRenderTarget(Coord2u dims, EGrFormat format = GR_FORMAT_XRGB8888,
                                       uint32_t flags = 0);
void GrTextureResizeRenderTarget(const HGrTexture& texture, Coord2u dims, EGrFormat format);

// Changes to textures with GR_TEXTURE_ENABLE_MODIFICATION. They happen at once or soon after, always in the
// order of the calls, and wait for the files of all textures that take part.

// Copies a rectangle of one of the source's levels; what reaches over an edge is cut off. Blit flags are
// EGrBltFlags.
void GrTextureBlt(const HGrTexture& dest, Coord2u destPos, const HGrTexture& source,
                  const TRect<uint32_t>& sourceRect, uint32_t sourceLevel = 0, uint32_t bltFlags = 0);
void GrTextureCopy(const HGrTexture& dest, Coord2u destPos, const HGrTexture& source, uint32_t bltFlags = 0);
// Recolours it: GrTextureAdjust(icon, {.saturation = 0.3f, .value = 0.8f}).
struct GrColorAdjust {
    float brightness = 0;
    float contrast = 1;
    float hue = 0;  // radians
    float saturation = 1;
    float value = 1;
};
void GrTextureAdjust(const HGrTexture& texture, const GrColorAdjust& adjust);
// Makes the second level the first. Without `notify` the drivers keep what they have.
void GrTextureRemoveLevel(const HGrTexture& texture, bool notify = true);
// Leaves one of the two masks that an alpha channel holds.
void GrTextureUnpack(const HGrTexture& texture, EImgUnpackKey key = IMG_UNPACK_LOWER);
// Whether a frame changes at most a set amount, which is normal; else everything happens at once.
void GrTextureLimitUpdates(bool enable);
// Waits for all files that are on their way, so that a test's picture doesn't depend on the disk.
void GrTextureFinishLoads();

// The alpha, 0 to 255, of a DXT5 texture at a point from 0 to 1; other formats count as opaque. Waits for the
// texture's file.
uint32_t GrTextureSampleAlpha(const HGrTexture& texture, Coord2f uv, uint32_t level = 0);
