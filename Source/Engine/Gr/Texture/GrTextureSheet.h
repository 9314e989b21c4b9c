// A texture atlas, which many small images share: rectangles are placed in it and given back when their
// texture handle closes.
#pragma once

#include <optional>

#include "Engine/Gr/Texture/GrTexture.h"

class CGrTextureSheet;
using HGrTextureSheet = THandle<CGrTextureSheet>;

// A render target with alpha, into which the places are drawn; or, with a format and EGrTextureFlags, a sheet
// that GrTextureSheetPlace copies images to.
HGrTextureSheet GrTextureSheetCreate(Coord2u dims);
HGrTextureSheet GrTextureSheetCreate(Coord2u dims, EGrFormat format, uint32_t flags);

// GrBuildImageModel draws it.
struct GrSheetPlace {
    // The whole sheet's. It holds the rectangle as long as it is open, also beyond the sheet.
    HGrTexture texture;
    TRect<uint32_t> rect;  // in texels
};
// Nothing when there is no room.
std::optional<GrSheetPlace> GrTextureSheetAlloc(const HGrTextureSheet& sheet, Coord2u dims);
// Allocates a place, and copies the top left of the image there; `dims` lie within it.
std::optional<GrSheetPlace> GrTextureSheetPlace(const HGrTextureSheet& sheet, Coord2u dims,
                                                const ImgConstView& image);

// A guess for large rectangles: free texels may lie scattered.
bool GrTextureSheetCanFit(const HGrTextureSheet& sheet, Coord2u dims);
bool GrTextureSheetIsFull(const HGrTextureSheet& sheet);
HGrTexture GrTextureSheetGetTexture(const HGrTextureSheet& sheet);
