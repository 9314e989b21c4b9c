// Procedural sample textures for tests and the gallery: tiling materials, and a sky.
//
//     GrTextureCreateFromFile(TextureContentGetFileId(TEXTURE_CONTENT_STONE));
//     CImage pixels = TextureContentDraw(TEXTURE_CONTENT_WOOD);
#pragma once

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"
#include "Engine/Gr/Img/Image.h"

enum ETextureContent : uint8_t {
    TEXTURE_CONTENT_CHECKER,
    TEXTURE_CONTENT_STONE,
    TEXTURE_CONTENT_WOOD,
    TEXTURE_CONTENT_GRASS,
    TEXTURE_CONTENT_GLASS,  // transparent panes between opaque lead
    TEXTURE_CONTENTS,
};

constexpr uint32_t TEXTURE_CONTENT_SIDE = 256;

constexpr FileId TextureContentGetFileId(ETextureContent which) { return 0x10F100 + which; }
// A cube map, seen from its centre: clouds above a horizon, and the sun. Up is −z.
constexpr FileId TEXTURE_CONTENT_SKY_FILE = 0x10F1FF;

// Returns an ARGB 8888 image with one level.
CImage TextureContentDraw(ETextureContent which);

class CCatalog;
void TextureContentListFiles(CCatalog& catalog);
