// Pictures of the world map. Each world has three grids of tiles: detailed ones, a satellite view, and the
// parchment that covers unexplored areas.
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

// The charted land of the world; empty if there is none. Everything else is open sea, whose tiles share their
// files.
WorldMapRect ConstWorldMapGetLand(uint32_t world);
constexpr FileId ConstWorldMapGetSeaFile(EWorldMapLayer layer) { return 0x40D000 + layer; }
// The land is repeated this far south, below the reachable area. Games with explored ground of their own have
// their maps there.
constexpr uint32_t WORLD_MAP_REPEAT = 12 * CONST_WORLD_CHUNK_SIZE;

// A mission flag: in hard mode, the place's name shows whether all its foes have been defeated.
constexpr uint32_t MISSION_FLAG_SHOWS_CLEARED = 0x10000000;

// For places that aren't explored: a chart of the place alone, with a texel for each unit.
constexpr FileId WORLD_MAP_PICTURE_ARENA = 0x40D010, WORLD_MAP_PICTURE_COUNTRY = 0x40D011;

Coord2u ConstWorldMapGetGrid(uint32_t world, EWorldMapLayer layer);
// The area that the tile covers.
WorldMapRect ConstWorldMapGetTileRect(uint32_t world, EWorldMapLayer layer, Coord2u tile);
// 0 if the world has no tiles.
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
