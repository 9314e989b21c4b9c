// Puts a far chunk's colour texture together from the tiles' cells, in DXT1. Most blocks are copied as they
// are; only those that a transition runs through are mixed and encoded. Any thread.
//
//     CImage color = TrnBlendCreateImage(band);
//     for (uint32_t level = band; level < TRN_CELL_LEVELS; ++level)
//         TrnBlendLevel(cells, layers, level, color);
//     TrnBlendMips(color);
#pragma once

#include "Engine/Gr/Img/ImgDxt.h"
#include "Engine/Map/Terrain/Make/TrnTexFile.h"
#include "Engine/Map/Terrain/Make/TrnTileLayers.h"

// One tile's cells, laid out for blending.
class CTrnTileCells {
public:
    enum ECoverage : uint8_t { COVERS_NOTHING, COVERS_PART, COVERS_ALL };
    using BlockPixels = std::array<uint32_t, 16>;  // ARGB 8888, row by row

    // A cell's blocks, row by row.
    struct Cell {
        const ImgDxtColor* colors;
        const ECoverage* coverages;
        const BlockPixels* pixels;
    };

    explicit CTrnTileCells(const CImage& cells);
    Cell Get(uint32_t level, uint32_t cell) const;

private:
    struct Level {
        TArray<ImgDxtColor> colors;
        TArray<ECoverage> coverages;
        TArray<BlockPixels> pixels;

        void Add(const std::byte* dxt3Block);
    };

    std::array<Level, TRN_CELL_LEVELS> m_levels;
};

// With room for all levels. Its first is made from the cells' level `firstLevel`.
CImage TrnBlendCreateImage(uint32_t firstLevel);
// Fills the image's level that matches this level of the cells. `tiles` goes by tile id.
void TrnBlendLevel(std::span<const CTrnTileCells> tiles, const TrnChunkLayers& layers, uint32_t level,
                   CImage& image);
// Fills the levels that are smaller than any of the cells'.
void TrnBlendMips(CImage& image);
