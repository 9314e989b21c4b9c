// What textures and drivers agree on.
#pragma once

#include <span>

#include "Engine/Gr/Img/ImgFormat.h"

enum EDdiTextureType : uint8_t {
    DDI_TEXTURE_2D = 0,
    DDI_TEXTURE_CUBE = 2,
};

enum EGrTextureFlags : uint32_t {
    GR_TEXTURE_BLIT_SOURCE = 0x2,           // other textures are made from it, so its image stays in memory
    GR_TEXTURE_CURSOR = 0x4,                // 32 × 32 only
    GR_TEXTURE_HIGH_DETAIL = 0x8,           // keeps one level more than the texture-detail setting leaves
    GR_TEXTURE_FULL_DETAIL = 0x10,          // keeps all levels
    GR_TEXTURE_NO_MIPS = 0x20,              // one level
    GR_TEXTURE_ENABLE_MODIFICATION = 0x40,  // can be changed; each handle made for it is an owner of its own
    GR_TEXTURE_AVOID_DXT1 = 0x80,
    GR_TEXTURE_FORCE_MIP_LEVELS = 0x100,  // keeps the number of levels that it was made with
    GR_TEXTURE_PRELOAD = 0x200,           // the driver keeps it at hand
    // Set by the core.
    DDI_TEXTURE_RENDER_TARGET = 0x10000,    // the driver owns the pixels
    DDI_TEXTURE_TRANSFER_DEVICE = 0x20000,  // once a driver has the image, the core's copy goes
};

struct DdiTextureInfo {
    EDdiTextureType type;
    EGrFormat format;
    Coord2u dims;
    uint32_t levels;
    uint32_t flags;  // EGrTextureFlags
};

// Formats in which a driver may store an image of this one, with the best first, which is the format itself.
std::span<const EGrFormat> DdiFormatGetCandidates(EGrFormat format);
