// Makes a landscape from a plan. The result contains the terrain as the client will see it, and additional
// data for placing things on it. The same plan always gives the same land. Any thread may call.
//
//     Land land = LandMake(plan);
//     ... plant trees where land.woodDistance is negative and land.roadDistance is not ...
//     TerrainCastShadows(land.ground, casters);       // of those that the plan couldn't know yet
//     const ByteArray chunk = TerrainWriteStripped(land.ground);
#pragma once

#include "Sandbox/Content/Land/LandPlan.h"

using LandGrid = TTrnGrid<float>;

// In radians: 32 degrees. With a lower sun, people and walls would get far more light than the ground.
constexpr float LAND_SUN_ELEVATION = 0.5585f;
constexpr uint32_t LAND_MAP_FLAGS =
    MAP_DETAIL_MODULATE_2X << MAP_DETAIL_SHIFT | MAP_FLAG_MODULATE_2X | MAP_FLAG_SHINE_TEXTURE;
constexpr float LAND_FAR = 1e5f;  // a distance if there is nothing

struct Land {
    TrnGround ground;  // the tile ids are ELandTile; the map uses its rectangle and flags

    // A value for each sample. Distances are to the nearest edge; negative inside.
    LandGrid waterDistance, woodDistance, roadDistance, plotDistance;
    LandGrid wetness;  // from 0 on dry hills to 1 where water runs or collects
    LandGrid slope;    // rise over run

    TArray<float> plotHeights;      // indexed like the plan's plots
    TArray<LandCurve> roadCourses;  // indexed like its roads: a knot per tile, with the road's height

    // Interpolates between samples. Outside the map, returns the value at the edge.
    float Sample(const LandGrid& grid, Coord2f at) const;
    float GetHeight(Coord2f at) const { return -Sample(ground.heights, at); }
};

Land LandMake(const LandPlan& plan);

// An example: a valley of 8 × 8 chunks with a road, a lake, an island and a beach.
LandPlan LandPlanValley();
