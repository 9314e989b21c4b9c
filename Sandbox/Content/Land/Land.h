// Makes a landscape from its plan. The result is the terrain as the client will see it, and what was learnt
// on the way, for those who place things on it. The same plan gives the same land; any thread.
//
//     Land land = LandMake(plan);
//     ... plant trees where land.woodDistance is negative and land.roadDistance is not ...
//     TerrainCastShadows(land.ground, casters);       // of those that the plan couldn't know yet
//     const ByteArray chunk = TerrainWriteStripped(land.ground);
#pragma once

#include "Sandbox/Content/Land/LandPlan.h"

using LandGrid = TTrnGrid<float>;

// Radians: 32 degrees. Under a lower sun, people and walls get far more light than the ground.
constexpr float LAND_SUN_ELEVATION = 0.5585f;
constexpr uint32_t LAND_MAP_FLAGS =
    MAP_DETAIL_MODULATE_2X << MAP_DETAIL_SHIFT | MAP_FLAG_MODULATE_2X | MAP_FLAG_SHINE_TEXTURE;
constexpr float LAND_FAR = 1e5f;  // the distance to what isn't there

struct Land {
    TrnGround ground;  // its tile ids are ELandTile; the map's parameters take its rectangle and flags

    // For each sample. Distances are to the nearest edge, and negative inside.
    LandGrid waterDistance, woodDistance, roadDistance, plotDistance;
    LandGrid wetness;  // from 0 on dry knolls to 1 where water runs or gathers
    LandGrid slope;    // rise over run

    TArray<float> plotHeights;      // by the plan's plots
    TArray<LandCurve> roadCourses;  // by its roads: a knot for about every tile, with the road's height

    // Between the samples; outside the map, at its edge.
    float Sample(const LandGrid& grid, Coord2f at) const;
    float GetHeight(Coord2f at) const { return -Sample(ground.heights, at); }
};

Land LandMake(const LandPlan& plan);

// A valley of 8 x 8 chunks, with a road, a lake, an island and a beach.
LandPlan LandPlanValley();
