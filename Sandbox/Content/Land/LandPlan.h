// The plan of a landscape, written by the maker of a map. Heights, tiles and shadows all follow from it, and
// props, ground cover and shores can use it too. Units are those of the world (a person is 72 tall, a tile 96
// wide, a chunk 3,072). Heights are above the water. Valley.cpp is an example.
#pragma once

#include "Sandbox/Content/Land/LandTiles.h"
#include "Sandbox/Content/Land/TerrainShadows.h"

struct LandKnot {
    Coord2f at;
    float radius;
    float height = 0;
};
// A band whose width changes from knot to knot, with rounded corners. One knot alone is a disc.
using LandCurve = TArray<LandKnot>;

// A hill, a ridge or a range of mountains, with the heights of its knots.
struct LandRidge {
    LandCurve curve;
    float ruggedness = 0;  // from 0 for smooth hills to 1 for crags
};

// A lake, a bay or a river. Its shore deviates from the curve's edge, more so for wide waters.
struct LandWater {
    LandCurve curve;
    float depth = 260;
    float bank = 2200;  // the distance at which the land has its full height; wide banks have beaches
};

// A road with cuttings and embankments, and a slope of less than 25 degrees. It is interrupted over water,
// for a bridge. It follows the land, so the knots' heights are ignored.
struct LandRoad {
    LandCurve curve;
    ELandTile tile = LAND_TILE_ROAD;
};

// Level ground for a house, a square or a field.
struct LandPlot {
    Coord2f at;
    Coord2f halfSize;
    float turnRadians = 0;               // anticlockwise
    float cornerRadius = 0;              // a radius equal to the half size makes a circle
    std::optional<ELandTile> tile = {};  // without one: the tile that would be there anyway
    std::optional<float> height = {};    // without one: that of a nearby road, or of the land
};

struct LandPlan {
    RectF rect;  // must consist of whole chunks
    uint32_t seed = 1;

    float floorHeight = 200;  // of the open land
    float swellHeight = 130;  // the height of its undulations
    float outcrops = 0;       // the amount of rock in the open land, up to 1; rock blocks walkers
    // Mountains that are too steep to climb close all edges without water. They are lower in the west, since
    // their shadows fall onto the map.
    float rimWidth = 3600;
    float rimHeight = 2600;
    float snowHeight = 2300;

    TArray<LandRidge> ridges = {};
    TArray<LandWater> waters = {};
    TArray<LandKnot> islands = {};
    TArray<LandCurve> woods = {};  // areas with a forest floor
    // A road meets plots on its course, and earlier roads, at their height. Other plots are levelled
    // afterwards: leave two tiles between them and any road or other plot, for the bank.
    TArray<LandPlot> plots = {};
    TArray<LandRoad> roads = {};
    TArray<TerrainCaster> casters = {};
};
