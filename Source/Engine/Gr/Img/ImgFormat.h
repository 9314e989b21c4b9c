// The pixel formats that images, textures and drivers speak of, with what there is to know about each.
// Words and 16-bit values are little-endian; a format's name lists its fields from the highest bit down.
#pragma once

#include <array>
#include <cstdint>

#include "Base/Rtl/Assert.h"
#include "Base/Rtl/Coord.h"

enum EGrFormat : uint8_t {
    GR_FORMAT_ARGB8888,
    GR_FORMAT_XRGB8888,
    GR_FORMAT_ARGB4444,
    GR_FORMAT_ARGB1555,
    GR_FORMAT_RGB888,  // bytes blue, green, red
    GR_FORMAT_RGB565,
    GR_FORMAT_RGB555,
    GR_FORMAT_R32F,
    GR_FORMAT_AL88,
    GR_FORMAT_AL44,
    GR_FORMAT_AL8,  // one byte that is both luminance and alpha
    GR_FORMAT_L8,
    GR_FORMAT_A8,
    GR_FORMAT_P8,    // index into the image's palette
    GR_FORMAT_VU88,  // two signed bytes, the first component in the low one
    GR_FORMAT_DXT1,
    GR_FORMAT_DXT2,
    GR_FORMAT_DXT3,
    GR_FORMAT_DXT4,
    GR_FORMAT_DXT5,
    GR_FORMAT_DXTA,  // an alpha block alone
    GR_FORMAT_DXTL,  // colour blocks with their brightness in the alpha block
    GR_FORMAT_DXTN,  // normal map
    GR_FORMAT_INTZ,  // 24 bits of depth, 8 of stencil
    GR_FORMAT_ABGR8888,
    GR_FORMAT_BGR888,  // bytes red, green, blue
    GR_FORMAT_UV88,    // VU 88 with its bytes exchanged
    GR_FORMATS,        // their count, and "no format"
};

enum EImgFmtFlags : uint32_t {
    IMG_FMT_COMPRESSED = 0x1,  // blocks of 4 × 4 pixels
    IMG_FMT_PACKED_COLOR = 0x2,
    IMG_FMT_PACKED_LUMINANCE = 0x4,
    IMG_FMT_PALETTED = 0x8,
    IMG_FMT_COLOR = 0x10,
    IMG_FMT_ALPHA = 0x20,
    IMG_FMT_ALPHA_1BIT = 0x40,
    IMG_FMT_ALPHA_FULL = 0x80,
    IMG_FMT_LUMINANCE = 0x100,  // one value instead of colour
    IMG_FMT_NORMAL = 0x200,
    IMG_FMT_BUMP = 0x400,
    IMG_FMT_REVERSED = 0x800,  // red in the lowest field, blue above green
};

struct ImgFormatInfo {
    const char* name;
    uint32_t flags;  // EImgFmtFlags
    uint8_t bits;    // per pixel; of a block format on average
    uint8_t alphaBits;
    std::array<uint8_t, 4> widths;  // of blue (or the lowest field), green, red or luminance, alpha
};

inline constexpr std::array<ImgFormatInfo, GR_FORMATS> IMG_FORMATS = {{
    {"ARGB 8888", 0xB2, 32, 8, {8, 8, 8, 8}},
    {"XRGB 8888", 0x12, 32, 8, {8, 8, 8, 0}},
    {"ARGB 4444", 0xB2, 16, 4, {4, 4, 4, 4}},
    {"ARGB 1555", 0x72, 16, 1, {5, 5, 5, 1}},
    {"RGB 888", 0x12, 24, 0, {8, 8, 8, 0}},
    {"RGB 565", 0x12, 16, 0, {5, 6, 5, 0}},
    {"RGB 555", 0x12, 16, 0, {5, 5, 5, 0}},
    {"R 32F", 0x100, 32, 0, {0, 0, 32, 0}},
    {"AL 88", 0x1A4, 16, 8, {0, 0, 8, 8}},
    {"AL 44", 0x1A4, 8, 4, {0, 0, 4, 4}},
    {"AL 8", 0x1A4, 8, 8, {0, 0, 8, 0}},
    {"L 8", 0x104, 8, 0, {0, 0, 8, 0}},
    {"A 8", 0xA2, 8, 8, {0, 0, 0, 8}},
    {"P 8", 0x78, 8, 1, {}},
    {"VU 88", 0x400, 16, 0, {}},
    {"DXT1", 0x71, 4, 1, {}},
    {"DXT2", 0xB1, 8, 4, {}},
    {"DXT3", 0xB1, 8, 4, {}},
    {"DXT4", 0xB1, 8, 4, {}},
    {"DXT5", 0xB1, 8, 4, {}},
    {"DXTA", 0xA1, 4, 4, {}},
    {"DXTL", 0x11, 8, 0, {}},
    {"DXTN", 0x201, 8, 0, {}},
    {"INTZ", 0x100, 32, 0, {24, 8, 0, 0}},
    {"ABGR 8888", 0x8B2, 32, 8, {8, 8, 8, 8}},
    {"BGR 888", 0x812, 24, 0, {8, 8, 8, 0}},
    {"UV 88", 0x400, 16, 0, {8, 8, 0, 0}},
}};

constexpr const ImgFormatInfo& ImgFmtGetInfo(EGrFormat format) {
    ASSERT(format < GR_FORMATS);
    return IMG_FORMATS[format];
}
constexpr uint32_t ImgFmtClassify(EGrFormat format) { return ImgFmtGetInfo(format).flags; }
constexpr uint32_t ImgFmtGetBits(EGrFormat format) { return ImgFmtGetInfo(format).bits; }
constexpr uint32_t ImgFmtGetAlphaBits(EGrFormat format) { return ImgFmtGetInfo(format).alphaBits; }
constexpr const char* ImgFmtGetName(EGrFormat format) { return ImgFmtGetInfo(format).name; }
constexpr Coord2u ImgFmtGetBlockDims(EGrFormat format) {
    return ImgFmtClassify(format) & IMG_FMT_COMPRESSED ? Coord2u{4, 4} : Coord2u{1, 1};
}

// Where a packed pixel holds its channels. Luminance stands in `red`.
struct ImgFmtMasks {
    uint32_t blue, green, red, alpha;

    bool operator==(const ImgFmtMasks&) const = default;
};
ImgFmtMasks ImgFmtGetMasks(EGrFormat format);
// The first format with these masks, for files that describe their pixels so; GR_FORMATS when there is none.
// A bit count of 0 takes any. Only formats that can be converted from are found.
EGrFormat ImgFmtFindByMasks(const ImgFmtMasks& masks, bool luminance, uint32_t bits = 0);

// Converts one pixel value from one packed format into another.
uint32_t ImgFmtConvertPixel(EGrFormat destFormat, EGrFormat sourceFormat, uint32_t pixel);
