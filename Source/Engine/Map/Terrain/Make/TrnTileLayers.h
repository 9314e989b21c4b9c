// Which tiles show on a square of the ground, and in which shapes. A tile's texture has four quadrants. As
// the base it shows any one of them, whatever its alpha; over other tiles their alphas are the transitions:
// the south edge, the north-east corner, the west edge and the south-east corner, and the same turned half
// round.
#pragma once

#include "Base/Rtl/Random.h"
#include "Engine/Map/Terrain/Ground/TrnGround.h"

constexpr uint32_t TRN_TILE_TEXELS = 256;  // a texture's side
constexpr size_t TRN_LAYERS_MAX = 3;

struct TrnQuadrant {
    uint8_t index;  // north-west, north-east, south-west, south-east
    bool isTurned = false;
};

// What covers a set of corners: bit 0 is the north-west one, then north-east, south-west and south-east.
struct TrnCell {
    TrnQuadrant first;
    std::optional<TrnQuadrant> second = {};
};
constexpr size_t TRN_CELL_COUNT = 16;
extern const std::array<TrnCell, TRN_CELL_COUNT> TRN_CELLS;

struct TrnLayer {
    uint8_t tileId;
    uint8_t cell;  // of TRN_CELLS
};

// From the base up. Where four types meet, the last is left out.
struct TrnLayers {
    std::array<TrnLayer, TRN_LAYERS_MAX> items;
    uint8_t count;

    std::span<const TrnLayer> Get() const { return {items.data(), count}; }
};

// The layers of all the chunk's squares, row by row. They are the same each time.
using TrnChunkLayers = std::array<TrnLayers, CHUNK_SIZE * CHUNK_SIZE>;
void TrnTexComputeLayers(const TrnGround& ground, Coord2i chunk, TrnChunkLayers& layers);
