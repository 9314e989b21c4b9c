#include "Engine/Gr/Img/TextureContainer.h"

namespace {

constexpr uint32_t TERRAIN_BORDERS = 0xC0000003;  // of a tile's 32 columns or rows of blocks
constexpr uint32_t ATLAS_BLOCKS = 64;

bool IsBorder(uint32_t columnOrRow) { return TERRAIN_BORDERS >> (columnOrRow % 32) & 1; }

// Four fields of 4 bits in each row of 16.
uint64_t MirrorAlphaColumns(uint64_t alpha) {
    alpha = (alpha & 0x0F0F0F0F0F0F0F0F) << 4 | (alpha >> 4 & 0x0F0F0F0F0F0F0F0F);
    return (alpha & 0x00FF00FF00FF00FF) << 8 | (alpha >> 8 & 0x00FF00FF00FF00FF);
}
uint64_t MirrorAlphaRows(uint64_t alpha) {
    alpha = (alpha & 0x0000FFFF0000FFFF) << 16 | (alpha >> 16 & 0x0000FFFF0000FFFF);
    return alpha << 32 | alpha >> 32;
}
// Four fields of 2 bits in each byte.
uint32_t MirrorIndexColumns(uint32_t indices) {
    indices = (indices & 0x33333333) << 2 | (indices >> 2 & 0x33333333);
    return (indices & 0x0F0F0F0F) << 4 | (indices >> 4 & 0x0F0F0F0F);
}

}  // namespace

void HtexCoverBorders(HtexCoverage& coverage) {
    for (uint32_t y = 0; y < ATLAS_BLOCKS; ++y)
        for (uint32_t x = 0; x < ATLAS_BLOCKS; ++x)
            if (IsBorder(x) || IsBorder(y)) coverage[y * ATLAS_BLOCKS + x] = HTEX_COVERED_BOTH;
}

void HtexRebuildBorders(const CHtexBlocks& blocks) {
    for (uint32_t y = 0; y < ATLAS_BLOCKS; ++y) {
        for (uint32_t x = 0; x < ATLAS_BLOCKS; ++x) {
            const bool mirrorColumns = IsBorder(x);
            const bool mirrorRows = IsBorder(y);
            if (!mirrorColumns && !mirrorRows) continue;
            const uint32_t source = (mirrorRows ? y ^ 3 : y) * ATLAS_BLOCKS + (mirrorColumns ? x ^ 3 : x);
            uint64_t alpha = blocks.GetAlpha(source);
            ImgDxtColor color = blocks.GetColor(source);
            if (mirrorColumns) {
                alpha = MirrorAlphaColumns(alpha);
                color.indices = MirrorIndexColumns(color.indices);
            }
            if (mirrorRows) {
                alpha = MirrorAlphaRows(alpha);
                color.indices = __builtin_bswap32(color.indices);
            }
            blocks.SetAlpha(y * ATLAS_BLOCKS + x, alpha);
            blocks.SetColor(y * ATLAS_BLOCKS + x, color);
        }
    }
}
