// Textures made by rule: materials that tile, a sheet of icons and a sky, so that tests, the gallery and the
// running client have something to show. The same pixels come out every time.
//
//     Archive.Write(fileId, TextureContentBuildFile(TEXTURE_CONTENT_STONE));
//     CImage pixels = TextureContentDraw(TEXTURE_CONTENT_ICONS);
#pragma once

#include <string_view>

#include "Base/Rtl/Array.h"
#include "Engine/Gr/Img/Image.h"

enum ETextureContent : uint8_t {
    TEXTURE_CONTENT_CHECKER,
    TEXTURE_CONTENT_STONE,
    TEXTURE_CONTENT_WOOD,
    TEXTURE_CONTENT_GRASS,
    TEXTURE_CONTENT_GLASS,  // panes that let much through, between opaque lead
    TEXTURE_CONTENT_ICONS,  // TEXTURE_CONTENT_ICON_COLUMNS a row, on nothing
    TEXTURE_CONTENTS,
};

constexpr uint32_t TEXTURE_CONTENT_SIDE = 256;
constexpr uint32_t TEXTURE_CONTENT_ICON_COLUMNS = 4;

// ARGB 8888, one level.
CImage TextureContentDraw(ETextureContent which);

// With the whole mip chain in blocks. The extension is one that GrImageWriteMemory takes for them.
ByteArray TextureContentBuildFile(ETextureContent which, std::string_view extension = "htex");

// A cube as a DDS file, seen from its middle: clouds above a horizon, and the sun. Up is −z.
ByteArray TextureContentBuildSky();
