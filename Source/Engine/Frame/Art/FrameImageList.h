// Image lists: many small pictures of one size, which frames draw by index (FrameAddImage). A list is cut
// from an art file, or starts empty and is filled from textures. It lives as long as a handle to it. On the
// interactive thread.
//
//     m_arrows = FrameImageListCreateFromArt({}, {16, 16}, {64, 16}, ART_ARROWS, 4);
//
//     m_icons = FrameImageListCreate({}, {64, 64});
//     const uint32_t icon = FrameImageListAllocIndex(m_icons);
//     FrameImageListSetImage(m_icons, icon, texture);
#pragma once

#include "Engine/Gr/Material/GrMaterial.h"

class CFrameImageList;
using HFrameImageList = THandle<CFrameImageList>;

// How a list keeps and draws its pictures. It may have a second layer, which its materials lay over the
// first.
struct FrameImageLayer {
    EGrFormat format = GR_FORMAT_ARGB8888;
    EGrTexOp op = GR_TEXOP_BLEND;
    uint32_t texFlags = GR_TEXFLAG_FADED;  // EGrTexFlags
};

HFrameImageList FrameImageListCreate(const FrameImageLayer& layer, Coord2u imageSize);
// The art holds the images in rows, from its top left.
HFrameImageList FrameImageListCreateFromArt(const FrameImageLayer& layer, Coord2u imageSize, Coord2u artSize,
                                            const FilePath& art, uint32_t imageCount);
void FrameImageListAddLayer(const HFrameImageList& list, const FrameImageLayer& layer);
// Flags and sort order (EGrMaterialFlags, EGrSort) of the materials that are made afterwards.
void FrameImageListSetMaterialFlags(const HFrameImageList& list, uint32_t materialFlags, uint32_t sortOrder);

// The index that was freed last, or a new one.
uint32_t FrameImageListAllocIndex(const HFrameImageList& list);
void FrameImageListFreeIndex(const HFrameImageList& list, uint32_t index);
Coord2f FrameImageListGetImageDims(const HFrameImageList& list);

// Texture coordinates stay half a texel inside an image, so that its neighbours don't bleed in.
struct FrameImage {
    HGrMaterial material;
    Coord2f texPosition, texSize;
};
FrameImage FrameImageListGetImage(const HFrameImageList& list, uint32_t index);

// A new ARGB 8888 texture with the image alone, its layers blended.
struct FrameImageTexture {
    HGrTexture texture;
    Coord2f texPosition, texSize;
};
FrameImageTexture FrameImageListCreateTexture(const HFrameImageList& list, uint32_t index);

enum EFrameImageCopyFlags : uint32_t {
    FRAME_IMAGE_BLEND = 0x1,  // over what the image shows
    FRAME_IMAGE_SECOND_LAYER = 0x2,
};
void FrameImageListSetImage(const HFrameImageList& list, uint32_t index, const HGrTexture& source,
                            Coord2u sourcePosition = {}, uint32_t sourceLevel = 0, uint32_t flags = 0);
// Into a part of the image.
void FrameImageListBlt(const HFrameImageList& list, uint32_t index, Coord2u offset, const HGrTexture& source,
                       const TRect<uint32_t>& sourceRect, uint32_t sourceLevel = 0, uint32_t flags = 0);
// From the first layer of a list with the same image size.
void FrameImageListCopyImage(const HFrameImageList& list, uint32_t index, const HFrameImageList& sourceList,
                             uint32_t sourceIndex, uint32_t flags = 0);
