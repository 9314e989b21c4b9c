// A chunk's vertices, in its two forms. The normal form has one for each sample, and a texture of its own.
// The high-detail form has four for each tile, each with three places in the atlas of all tiles. Any thread.
#pragma once

#include "Engine/Map/Terrain/Make/TrnMesh.h"
#include "Engine/Map/Terrain/Make/TrnTileLayers.h"

struct TrnVertex {
    Coord3f position, normal;  // the normal isn't of unit length
    Coord2f uv;
};

struct TrnHighDetailVertex {
    Coord3f position, normal;
    std::array<Coord2f, TRN_LAYERS_MAX> layerUvs;
    Coord2f uv;
};
constexpr size_t TRN_HIGH_DETAIL_VERTICES = 4 * CHUNK_SIZE * CHUNK_SIZE;

// Where the tiles stand in the atlas. The first slot is transparent, and tile i has slot i + 1.
class CTrnAtlasLayout {
public:
    explicit CTrnAtlasLayout(size_t tileCount);

    Coord2u GetDims() const { return m_slots * TRN_TILE_TEXELS; }
    Coord2u GetOrigin(uint32_t slot) const {
        return Coord2u{slot % m_slots.x, slot / m_slots.x} * TRN_TILE_TEXELS;
    }
    // From the corner that shows in the north-west to the one that shows in the south-east.
    RectF GetUvs(uint32_t tileId, TrnQuadrant quadrant) const;
    RectF GetBlankUvs() const;

private:
    RectF ToUvs(Coord2f texel, float size) const;

    Coord2u m_slots;
};

// In the order of TrnGetVertexIndex.
void TrnGeoBuildVertices(const TrnGround& ground, Coord2i chunk,
                         std::span<TrnVertex, TRN_CHUNK_VERTICES> vertices);

void TrnGeoBuildHighDetail(const TrnGround& ground, Coord2i chunk, const CTrnAtlasLayout& atlas,
                           std::span<TrnHighDetailVertex, TRN_HIGH_DETAIL_VERTICES> vertices);
TArray<uint16_t> TrnGeoBuildHighDetailIndices();
