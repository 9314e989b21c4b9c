// Terrain as seen from above: its relief lit from the upper left, its surface, and the depth of water.
//
//     const CChartGround ground(map.ground, 1);
//     texel.color = ChartShade(ground.Look(at), at);
#pragma once

#include "Engine/Map/Terrain/Ground/TrnGround.h"
#include "Sandbox/Content/Paint/Color.h"

// The direction to the light. y points south.
constexpr Coord2f CHART_LIGHT = {-0.74f, -0.67f};

struct ChartSpot {
    float height;   // above the water
    Coord2f slope;  // rise over run, towards the east and the south
    PaintColor color;
    float wood;  // from 0 to 1
};

class CChartGround {
public:
    // `unitsPerSample` is the distance between two samples on the chart.
    CChartGround(const TrnGround& ground, float unitsPerSample);

    // Positions are relative to the north-west corner. Beyond an edge, the ground continues unchanged.
    ChartSpot Look(Coord2f at) const;

private:
    // A `sharpness` above 0 mixes samples less.
    ChartSpot Mix(Coord2f at, float sharpness) const;

    TTrnGrid<ChartSpot> m_samples;
    float m_samplesPerUnit;
};

// `at` selects the noise that varies the colours.
PaintColor ChartShade(const ChartSpot& spot, Coord2f at);
