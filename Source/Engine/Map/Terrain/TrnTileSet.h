// A terrain's tiles, ready for both forms of chunk: all textures in one atlas, and the cells of each.
#pragma once

#include "Engine/Gr/Texture/GrTexture.h"
#include "Engine/Map/Terrain/Make/TrnBlend.h"
#include "Engine/Map/Terrain/Make/TrnVertices.h"

class CTrnTileSet {
public:
    // Waits for the files. Tiles without one are white.
    explicit CTrnTileSet(const TrnGround& ground);

    const CTrnAtlasLayout& GetLayout() const { return m_layout; }
    const HGrTexture& GetAtlas() const { return m_atlas; }
    // Indexed by tile id.
    std::span<const CTrnTileCells> GetCells() const { return m_cells; }
    std::span<const uint16_t> GetColors() const { return m_colors; }

private:
    CTrnAtlasLayout m_layout;
    HGrTexture m_atlas;
    TArray<CTrnTileCells> m_cells;
    TArray<uint16_t> m_colors;
};
