// The tiles of the sandbox's landscapes.
#pragma once

#include "Engine/Map/Terrain/Ground/TrnGround.h"

// The order in the terrain's atlas, in rows of eight after an empty slot. Neighbours should be similar, since
// they get mixed a little at flat viewing angles.
enum ELandTile : uint8_t {
    LAND_TILE_FOREST,
    LAND_TILE_HEATH,  // dwarf shrubs on steep ground
    LAND_TILE_LUSH_GRASS,
    LAND_TILE_GRASS,
    LAND_TILE_MEADOW,
    LAND_TILE_DRY_GRASS,
    LAND_TILE_WORN,  // thin grass on verges and ledges
    LAND_TILE_ROAD,
    LAND_TILE_EARTH,
    LAND_TILE_DARK_ROCK,
    LAND_TILE_ROCK,
    LAND_TILE_COBBLES,
    LAND_TILE_PALE_ROCK,
    LAND_TILE_PEBBLES,
    LAND_TILE_SILT,
    LAND_TILE_SAND,
    LAND_TILE_SNOW,
    LAND_TILES,
};

// Surfaces decide the sound of steps and the kind of footprint. They are a tile's flags in
// TRN_TILE_SURFACE_MASK.
enum ELandSurface : uint8_t {
    LAND_SURFACE_EARTH = 4,
    LAND_SURFACE_ROCK = 8,
    LAND_SURFACE_PAVING = 12,
    LAND_SURFACE_GRASS = 16,
    LAND_SURFACE_LEAVES = 20,
    LAND_SURFACE_SAND = 24,
    LAND_SURFACE_SNOW = 48,
};

constexpr FileId LAND_FILE_TILES = 0x300000;    // the first tile; the others follow
constexpr FileId LAND_FILE_RIPPLES = 0x300040;  // the normal map of wet ground

// Sets the tables and files of the ground to those of these tiles.
void LandSetTiles(TrnGround& ground);

// Returns 256 × 256 pixels of ARGB 8888.
class CImage;
CImage LandPaintTile(ELandTile tile);
