// The charted lands, as their tables describe them. Units are those of the world map, where y points south.
// Only the heights of ridges and islands are those of LandPlan.h.
#pragma once

#include "Sandbox/Content/Land/LandPlan.h"
#include "Sandbox/Content/Places/Places.h"
#include "Vq/Const/ConstWorldMap.h"

// Figures that fill the unknown parts of a chart.
enum EChartFigure { CHART_ROSE, CHART_SERPENT, CHART_WHALE, CHART_SHIP, CHART_KRAKEN };
struct ChartFigure {
    EChartFigure figure;
    Coord2f at;
    float size;  // half its width
    bool looksWest = false;
};

// Uncharted lands, which appear only on the parchment.
struct ChartHearsay {
    TArray<LandCurve> coasts, ridges, woods;
    TArray<ChartFigure> figures;
};

struct ChartPlan {
    uint32_t world;
    uint32_t seed;
    LandCurve sea;  // a ring around the land
    TArray<LandKnot> islands = {};
    TArray<LandRidge> ridges = {};
    TArray<LandCurve> lakes = {};
    TArray<LandCurve> woods = {};
    // Places have rivers and roads of their own. Rivers end at their edges, and roads at their exits.
    TArray<LandCurve> rivers = {};
    TArray<LandCurve> roads = {};
    ChartHearsay hearsay = {};
};
std::span<const ChartPlan> ChartGetPlans();

// A place on the chart.
struct ChartSite {
    EPlace place;
    uint32_t world;
    WorldMapRect rect;
};
std::span<const ChartSite> ChartGetSites();
bool ChartHasSite(uint32_t world, const WorldMapRect& rect);

inline RectF ChartGetRect(const WorldMapRect& rect) {
    return {float(rect.x0), float(rect.y0), float(rect.x1), float(rect.y1)};
}
