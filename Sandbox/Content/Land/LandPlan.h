// A landscape, as the maker of a map describes it. Heights, tiles and shadows all follow this one plan, and
// so can props, ground cover and shores. Everything is in units of the world (a person is 72 tall, a tile 96
// wide, a chunk 3,072), and heights count upward from the water. Valley.cpp is an example.
#pragma once

#include "Sandbox/Content/Land/LandTiles.h"
#include "Sandbox/Content/Land/TerrainShadows.h"

struct LandKnot {
    Coord2f at;
    float radius;
    float height = 0;
};
// A band that swells and narrows from knot to knot, with its corners rounded off. One knot is a disc.
using LandCurve = TArray<LandKnot>;

// A hill, a ridge or a range of mountains, as high as its knots say.
struct LandRidge {
    LandCurve curve;
    float ruggedness = 0;  // from a smooth down to crags, at 1
};

// A lake, a bay or a river. Its shore wanders about the curve's edge, the more the wider it is.
struct LandWater {
    LandCurve curve;
    float depth = 260;
    float bank = 2200;  // how far from the water the land has reached its own height; wide banks have beaches
};

// Cut and filled to a slope of less than 25 degrees. Over water it leaves a gap for a bridge. The knots'
// heights don't count: it follows the land.
struct LandRoad {
    LandCurve curve;
    ELandTile tile = LAND_TILE_ROAD;
};

// Level ground for a house, a square or a field.
struct LandPlot {
    Coord2f at;
    Coord2f halfSize;
    float turnRadians = 0;               // anticlockwise
    float cornerRadius = 0;              // as large as the half size makes it round
    std::optional<ELandTile> tile = {};  // else what would grow there
    std::optional<float> height = {};    // else that of a road nearby, or of the land at its middle
};

struct LandPlan {
    RectF rect;  // whole chunks
    uint32_t seed = 1;

    float floorHeight = 200;  // of the open land
    float swellHeight = 130;  // by which that rolls
    float outcrops = 0;       // how much rock breaks through it, up to 1; it is in the way of those who walk
    // Mountains too steep to climb close every edge that water doesn't. In the west they are lower, since
    // their shadow falls on the map.
    float rimWidth = 3600;
    float rimHeight = 2600;
    float snowHeight = 2300;

    TArray<LandRidge> ridges = {};
    TArray<LandWater> waters = {};
    TArray<LandKnot> islands = {};
    TArray<LandCurve> woods = {};  // where the forest floor lies
    // A road meets the plots that it runs onto, and the roads before it, at their height. Other plots are
    // levelled afterwards: leave two tiles between them and a road or each other, for the bank.
    TArray<LandPlot> plots = {};
    TArray<LandRoad> roads = {};
    TArray<TerrainCaster> casters = {};
};
