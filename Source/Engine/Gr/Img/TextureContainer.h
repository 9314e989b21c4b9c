// The texture container, the program's own file for DXT textures. Its passes replace common blocks by short
// runs of bits, each only where that makes the level smaller.
//
//     header          the signature, the format's four letters, width and height (16 bits)
//     for each level  its size with these 8 bytes, and its flags: the passes that it uses
//                     the bits of the passes, up to a whole word
//                     what no pass covers: all alpha halves, all colour endpoints, all colour indices
//
// A pass goes over the blocks that are not covered yet and cuts them into runs that have one symbol:
//
//     1              one block        bits 0   stays as it is
//     00 and 17 − n  2 to 17 blocks   bit 1    takes the pass's block; in a pass with two of them,
//     01             18 blocks        10, 11   the first or the second
#pragma once

#include <cstring>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Math.h"
#include "Engine/Gr/Img/Image.h"
#include "Engine/Gr/Img/ImgDxt.h"

struct HtexHeader {
    uint32_t signature, fourCC;
    uint16_t width, height;
};
struct HtexLevel {
    uint32_t bytes, flags;
};
static_assert(sizeof(HtexHeader) == 12 && sizeof(HtexLevel) == 8);

constexpr uint32_t HTEX_SIGNATURE = 0x58455448;          // "HTEX"
constexpr uint32_t HTEX_SIGNATURE_TERRAIN = 0x58545448;  // "HTTX"

enum EHtexLevelFlags : uint32_t {
    HTEX_LEVEL_TRANSPARENT = 0x01,      // fully transparent colour blocks
    HTEX_LEVEL_SOLID_ALPHA4 = 0x02,     // 4 bits: the second block's alpha; the first has none
    HTEX_LEVEL_SOLID_ALPHA8 = 0x04,     // 8 bits: the same for interpolated alpha
    HTEX_LEVEL_SOLID_COLOR = 0x08,      // 24 bits: the colour
    HTEX_LEVEL_TERRAIN_BORDERS = 0x10,  // no bits: border blocks mirror those beside them
    HTEX_LEVEL_FLAGS = 0x20,
};

constexpr uint32_t HTEX_RUN_MAX = 18;
constexpr ImgDxtColor HTEX_TRANSPARENT_BLOCK = {0xFFFE, 0xFFFF, 0xFFFFFFFF};

// The passes that a format has.
constexpr uint32_t HtexGetPasses(EGrFormat format) {
    switch (format) {
        case GR_FORMAT_DXT1: return HTEX_LEVEL_TRANSPARENT | HTEX_LEVEL_SOLID_COLOR;
        case GR_FORMAT_DXT2:
        case GR_FORMAT_DXT3:
            return HTEX_LEVEL_SOLID_ALPHA4 | HTEX_LEVEL_SOLID_COLOR | HTEX_LEVEL_TERRAIN_BORDERS;
        case GR_FORMAT_DXT4:
        case GR_FORMAT_DXT5:
        case GR_FORMAT_DXTL: return HTEX_LEVEL_SOLID_ALPHA8 | HTEX_LEVEL_SOLID_COLOR;
        case GR_FORMAT_DXTA: return HTEX_LEVEL_SOLID_ALPHA8;
        case GR_FORMAT_DXTN: return HTEX_LEVEL_SOLID_COLOR;
        default: ASSERT_NO_CASE(format);
    }
}

// The chain that a file can hold: down to one pixel.
constexpr uint32_t HtexGetLevelsMax(Coord2u dims) { return MathHighBitPos(dims.x | dims.y) + 1; }

// A level's blocks, seen as their halves. The bytes belong to the image.
class CHtexBlocks {
public:
    CHtexBlocks(EGrFormat format, Coord2u dims, std::byte* bytes)
        : m_bytes(bytes),
          m_blockBytes(ImgDxtGetBlockBytes(format)),
          m_colorAt(format == GR_FORMAT_DXT1 ? 0 : 8),
          m_count((dims.x + 3) / 4 * ((dims.y + 3) / 4)) {}

    uint32_t Count() const { return m_count; }
    bool HasAlpha() const { return m_colorAt; }
    bool HasColor() const { return m_colorAt < m_blockBytes; }

    uint64_t GetAlpha(size_t block) const { return Get<uint64_t>(block, 0); }
    void SetAlpha(size_t block, uint64_t alpha) const { Set(block, 0, alpha); }
    ImgDxtColor GetColor(size_t block) const { return Get<ImgDxtColor>(block, m_colorAt); }
    void SetColor(size_t block, const ImgDxtColor& color) const { Set(block, m_colorAt, color); }
    // The two words of the colour half, which the file keeps apart.
    uint32_t GetColorWord(size_t block, size_t word) const {
        return Get<uint32_t>(block, m_colorAt + 4 * word);
    }
    void SetColorWords(size_t block, uint32_t endpoints, uint32_t indices) const {
        Set(block, m_colorAt, endpoints | static_cast<uint64_t>(indices) << 32);
    }

private:
    template <class T>
    T Get(size_t block, size_t offset) const {
        T value;
        std::memcpy(&value, m_bytes + block * m_blockBytes + offset, sizeof(T));
        return value;
    }
    template <class T>
    void Set(size_t block, size_t offset, const T& value) const {
        std::memcpy(m_bytes + block * m_blockBytes + offset, &value, sizeof(T));
    }

    std::byte* m_bytes;
    size_t m_blockBytes;
    size_t m_colorAt;
    uint32_t m_count;
};

// Which halves are settled, for each block of a level.
enum EHtexCovered : uint8_t { HTEX_COVERED_ALPHA = 1, HTEX_COVERED_COLOR = 2, HTEX_COVERED_BOTH = 3 };
using HtexCoverage = TArray<uint8_t>;

// Terrain textures are atlases of 2 × 2 tiles in one level of 256 × 256 pixels. The outer two blocks on each
// side of a tile mirror the next two.
constexpr Coord2u HTEX_TERRAIN_DIMS = {256, 256};
void HtexCoverBorders(HtexCoverage& coverage);
void HtexRebuildBorders(const CHtexBlocks& blocks);
