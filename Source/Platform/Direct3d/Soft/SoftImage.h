// The pixels of a texture or target as the renderer keeps them: 32 bits each, whatever format they came in.
#pragma once

#include <array>
#include <memory>
#include <optional>

#include "Base/Rtl/Array.h"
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
constexpr uint32_t SOFT_CUBE_FACES = 6;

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

class CSoftImage {
public:
    // It starts with anything.
    CSoftImage(Coord2u size, uint32_t levels, bool isCube, ESoftTexel kind);
    // One of so many parts.
    void FillWithZeros(uint32_t part, uint32_t parts);

    SoftPlane GetPlane(uint32_t level, uint32_t face);

    Coord2u GetSize() const { return m_size; }
    uint32_t GetLevels() const { return m_levels; }
    bool IsCube() const { return m_isCube; }
    ESoftTexel GetKind() const { return m_kind; }
    // The colour of all its texels, if that is one. A change of the texels asks for another look.
    void FindSolidColor();
    std::optional<uint32_t> GetSolidColor() const { return m_solidColor; }
    const uint32_t* GetTexels() const { return m_lines.data()->texels; }
    // In texels: where the levels start in a face, and how far faces are apart.
    const std::array<int32_t, SOFT_LEVELS_MAX>& GetLevelStarts() const { return m_levelStarts; }
    int32_t GetFaceStride() const { return m_faceStride; }

private:
    struct alignas(64) CacheLine {
        uint32_t texels[16];
    };

    Coord2u m_size;
    uint32_t m_levels;
    bool m_isCube;
    ESoftTexel m_kind;
    std::array<int32_t, SOFT_LEVELS_MAX> m_levelStarts = {};
    int32_t m_faceStride = 0;
    std::optional<uint32_t> m_solidColor;
    TArray<CacheLine> m_lines;
};

// A plane, and what keeps it alive.
struct SoftTarget {
    std::shared_ptr<CSoftImage> image;
    SoftPlane plane;
};
