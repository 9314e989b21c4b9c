// The pictures of the world map. Each world is covered three times by a grid of tiles: in detail, from afar,
// and as the parchment that shows where one hasn't been.
//
//     if (const FileId file = ConstWorldMapGetChunkFile(world, {x, y})) Stream(file);
#pragma once

#include "Vq/Const/ConstMission.h"

enum EWorldMapLayer : uint32_t {
    WORLD_MAP_CHUNKS,
    WORLD_MAP_PARCHMENT,
    WORLD_MAP_SATELLITE,
    WORLD_MAP_LAYERS
};
constexpr uint32_t WORLDS_WITH_TILES = 7;

// All land that has been charted so far. The rest is open sea, whose tiles share their files.
constexpr uint32_t WORLD_MAP_CHARTED_WORLD = 0;
constexpr WorldMapRect WORLD_MAP_CHARTED_RECT = {1536, 1536, 3072, 3072};
constexpr FileId ConstWorldMapGetSeaFile(EWorldMapLayer layer) { return 0x40D000 + layer; }

Coord2u ConstWorldMapGetGrid(uint32_t world, EWorldMapLayer layer);
// What the tile covers.
WorldMapRect ConstWorldMapGetTileRect(uint32_t world, EWorldMapLayer layer, Coord2u tile);
// 0 in a world without tiles.
FileId ConstWorldMapGetFile(uint32_t world, EWorldMapLayer layer, Coord2u tile);

inline FileId ConstWorldMapGetChunkFile(uint32_t world, Coord2u tile) {
    return ConstWorldMapGetFile(world, WORLD_MAP_CHUNKS, tile);
}
inline FileId ConstWorldMapGetParchmentFile(uint32_t world, Coord2u tile) {
    return ConstWorldMapGetFile(world, WORLD_MAP_PARCHMENT, tile);
}
inline FileId ConstWorldMapGetSatelliteFile(uint32_t world, Coord2u tile) {
    return ConstWorldMapGetFile(world, WORLD_MAP_SATELLITE, tile);
}
