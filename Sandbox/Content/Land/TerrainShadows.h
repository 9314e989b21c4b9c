// Computes the shadows of a terrain: of its hills, and of things on it. The sun is in the west, so each row
// of the shadow bitmap is independent.
#pragma once

#include "Engine/Map/Terrain/Ground/TrnGround.h"

enum ETerrainCaster {
    TERRAIN_CASTER_BOX,    // a wall
    TERRAIN_CASTER_ROOF,   // the ridge is parallel to its x axis
    TERRAIN_CASTER_POST,   // a cylinder: a trunk or a tower
    TERRAIN_CASTER_CONE,   // a fir or a spire
    TERRAIN_CASTER_CROWN,  // an egg of leaves, with spots of light in its shadow
};

// For a house, combine a box and a roof; for a tree, a post and a crown.
struct TerrainCaster {
    ETerrainCaster shape;
    Coord2f at;
    Coord2f halfSize;       // round shapes use x as the radius
    float bottom, top;      // above the ground at its centre
    float turnRadians = 0;  // anticlockwise
};

// Replaces the ground's shadows.
void TerrainCastShadows(TrnGround& ground, std::span<const TerrainCaster> casters);
