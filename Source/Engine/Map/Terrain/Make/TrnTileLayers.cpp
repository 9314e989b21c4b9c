#include "Engine/Map/Terrain/Make/TrnTileLayers.h"

namespace {

constexpr TrnQuadrant SOUTH = {0}, NORTH_EAST = {1}, WEST = {2}, SOUTH_EAST = {3};
constexpr TrnQuadrant NORTH = {0, true}, SOUTH_WEST = {1, true}, EAST = {2, true}, NORTH_WEST = {3, true};

// The cells that are the four quadrants as they stand.
constexpr uint8_t BASE_CELLS[] = {12, 2, 5, 8};

TrnLayers GetLayers(const TrnGround& ground, Coord2i tile, uint32_t variant) {
    const uint8_t *north = &ground.tileIds[tile], *south = north + ground.tileIds.GetStride();
    const uint8_t ids[] = {north[0], north[1], south[0], south[1]};
    if (ids[0] == ids[1] && ids[0] == ids[2] && ids[0] == ids[3])
        return {{{{ids[0], BASE_CELLS[variant]}}}, 1};
    const auto getType = [&](uint32_t corner) { return ground.tileTypes[ids[corner]]; };

    TrnLayers layers{};
    for (uint32_t left = 0xF; left && layers.count < TRN_LAYERS_MAX;) {
        uint32_t lowest = std::countr_zero(left), corners = 0;
        for (uint32_t corner = lowest; corner < 4; ++corner)
            if (left >> corner & 1 && getType(corner) < getType(lowest)) lowest = corner;
        for (uint32_t corner = lowest; corner < 4; ++corner)
            corners |= (getType(corner) == getType(lowest)) << corner;
        layers.items[layers.count] = {ids[lowest],
                                      layers.count ? static_cast<uint8_t>(corners) : BASE_CELLS[variant]};
        ++layers.count;
        left &= ~corners;
    }
    return layers;
}

}  // namespace

// clang-format off
const std::array<TrnCell, TRN_CELL_COUNT> TRN_CELLS = {{
    {NORTH, SOUTH}, {NORTH_WEST},             {NORTH_EAST},             {NORTH},
    {SOUTH_WEST},   {WEST},                   {SOUTH_WEST, NORTH_EAST}, {WEST, NORTH_EAST},
    {SOUTH_EAST},   {NORTH_WEST, SOUTH_EAST}, {EAST},                   {NORTH, SOUTH_EAST},
    {SOUTH},        {SOUTH, NORTH_WEST},      {SOUTH, NORTH_EAST},      {EAST, WEST},
}};
// clang-format on

void TrnTexComputeLayers(const TrnGround& ground, Coord2i chunk, TrnChunkLayers& layers) {
    CRandom random(chunk.x << 16 ^ chunk.y);
    MapForEachCell({0, 0, CHUNK_SIZE, CHUNK_SIZE}, [&](Coord2i inChunk) {
        const Coord2i tile = chunk * CHUNK_SIZE + inChunk;
        const uint32_t drawn = random.GetUnsigned() & 3, code = ground.sampleCodes[tile];
        layers[inChunk.y * CHUNK_SIZE + inChunk.x] = GetLayers(ground, tile, code ? code : drawn);
    });
}
