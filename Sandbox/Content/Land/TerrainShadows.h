// Bakes the shadows of a terrain: those of its own hills, and of what stands on it. The sun stands in the
// west, so each row of the shadow bitmaps is a matter of its own.
#pragma once

#include "Engine/Map/Terrain/Ground/TrnGround.h"

enum ETerrainCaster {
    TERRAIN_CASTER_BOX,    // a wall
    TERRAIN_CASTER_ROOF,   // its ridge runs along its own x axis
    TERRAIN_CASTER_POST,   // round: a trunk or a tower
    TERRAIN_CASTER_CONE,   // a fir or a spire
    TERRAIN_CASTER_CROWN,  // an egg of leaves, which lets spots of light through
};

// A house is a box under a roof, and a tree a post under a crown.
struct TerrainCaster {
    ETerrainCaster shape;
    Coord2f at;
    Coord2f halfSize;       // round shapes take x for their radius
    float bottom, top;      // counted upward from the ground at its middle
    float turnRadians = 0;  // anticlockwise
};

// In place of the shadows that the ground had.
void TerrainCastShadows(TrnGround& ground, std::span<const TerrainCaster> casters);
