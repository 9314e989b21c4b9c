// Terrain as seen from above: its relief in the light of the upper left, what covers it, and the water's
// depth.
//
//     const CChartGround ground(map.ground, 1);
//     texel.color = ChartShade(ground.Look(at), at);
#pragma once

#include "Engine/Map/Terrain/Ground/TrnGround.h"
#include "Sandbox/Content/Paint/Color.h"

// The way to the light, with y pointing south.
constexpr Coord2f CHART_LIGHT = {-0.74f, -0.67f};

struct ChartSpot {
    float height;   // counted upward from the water
    Coord2f slope;  // rise over run, toward the east and the south
    PaintColor color;
    float wood;  // from 0 to 1
};

class CChartGround {
public:
    // Two samples lie so many units of the chart apart.
    CChartGround(const TrnGround& ground, float unitsPerSample);

    // Places count from the north-west corner. Beyond an edge the ground goes on as it is there.
    ChartSpot Look(Coord2f at) const;

private:
    // `sharpness` above 0 keeps the samples more to themselves.
    ChartSpot Mix(Coord2f at, float sharpness) const;

    TTrnGrid<ChartSpot> m_samples;
    float m_samplesPerUnit;
};

// The place is for the noise that gives the colours life.
PaintColor ChartShade(const ChartSpot& spot, Coord2f at);
