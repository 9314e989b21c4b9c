// The pixels of one level of a texture or target as the renderer keeps them: 32 bits each, whatever format
// they came in.
#pragma once

#include "Base/Rtl/Coord.h"
#include "Base/Rtl/Simd.h"

enum ESoftTexel : uint8_t {
    SOFT_TEXEL_COLOR,     // ARGB
    SOFT_TEXEL_OPAQUE,    // ARGB whose alpha stays 255
    SOFT_TEXEL_SIGNED,    // ARGB in which 1 … 255 mean −1 … 1
    SOFT_TEXEL_FLOAT,     // red alone
    SOFT_TEXEL_DEPTH_24,  // above eight bits of stencil
    SOFT_TEXEL_DEPTH_16,  // the same, of which depth uses fewer
};

constexpr uint32_t SOFT_LEVELS_MAX = 16;

// One level of one face. Behind its last column and row there is room for a whole group of pixels.
struct SoftPlane {
    uint32_t* texels = nullptr;
    uint32_t pitch = 0;
    Coord2u size = {};
    ESoftTexel kind = SOFT_TEXEL_COLOR;

    uint32_t* GetRow(uint32_t y) const { return texels + size_t{y} * pitch; }
    // After a change: repeats the first column and row behind the last, so that a filter always finds a
    // texel's neighbours next to it.
    void RepeatEdges() const;
};

// Rows start with a cache line, so that no two tiles share one. Also for lanes of widths.
template <class Width>
SIMD_INLINE Width SoftGetPitch(const Width& width) {
    return (width + 16) & ~15;
}

constexpr Coord2u SoftGetLevelSize(Coord2u size, uint32_t level) {
    return {std::max(size.x >> level, 1u), std::max(size.y >> level, 1u)};
}
