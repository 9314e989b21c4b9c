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

// All land of the world that has been charted so far; empty where none is. The rest is open sea, whose tiles
// share their files.
WorldMapRect ConstWorldMapGetLand(uint32_t world);
constexpr FileId ConstWorldMapGetSeaFile(EWorldMapLayer layer) { return 0x40D000 + layer; }
// Below the edge of where one can go, a world's land lies once more, so much farther south. Games whose
// explored ground is their own have their maps there.
constexpr uint32_t WORLD_MAP_REPEAT = 12 * CONST_WORLD_CHUNK_SIZE;

// A flag of missions: in hard mode the name of the place tells whether all its foes have fallen.
constexpr uint32_t MISSION_FLAG_SHOWS_CLEARED = 0x10000000;

// For those who don't explore a place: its chart alone, with a texel for each unit.
constexpr FileId WORLD_MAP_PICTURE_ARENA = 0x40D010, WORLD_MAP_PICTURE_COUNTRY = 0x40D011;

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
