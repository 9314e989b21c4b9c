// One level of a texture or render target in the renderer's format, which always has 32 bits per pixel.
#pragma once

#include "Base/Rtl/Coord.h"
#include "Base/Rtl/Simd.h"

enum ESoftTexel : uint8_t {
    SOFT_TEXEL_COLOR,     // ARGB
    SOFT_TEXEL_OPAQUE,    // ARGB whose alpha is always 255
    SOFT_TEXEL_SIGNED,    // ARGB in which 1 … 255 stand for −1 … 1
    SOFT_TEXEL_FLOAT,     // only red
    SOFT_TEXEL_DEPTH_24,  // above eight stencil bits
    SOFT_TEXEL_DEPTH_16,  // the same layout, but depth has fewer bits
};

constexpr uint32_t SOFT_LEVELS_MAX = 16;

// One level of one face. After its last column and row there is room for a complete group of pixels.
struct SoftPlane {
    uint32_t* texels = nullptr;
    uint32_t pitch = 0;
    Coord2u size = {};
    ESoftTexel kind = SOFT_TEXEL_COLOR;

    uint32_t* GetRow(uint32_t y) const { return texels + size_t{y} * pitch; }
    // Call it after changes. Copies the first column and row to the positions after the last ones, so that
    // filters find each texel's neighbours next to it.
    void RepeatEdges() const;
};

// Rows begin at cache lines, so that tiles don't share any. Also works for SIMD lanes of widths.
template <class Width>
SIMD_INLINE Width SoftGetPitch(const Width& width) {
    return (width + 16) & ~15;
}

constexpr Coord2u SoftGetLevelSize(Coord2u size, uint32_t level) {
    return {std::max(size.x >> level, 1u), std::max(size.y >> level, 1u)};
}
