// The lands that have been charted, as their tables describe them. Everything is in units of the world map,
// where y grows southward; only the heights of ridges and islands are those of LandPlan.h.
#pragma once

#include "Sandbox/Content/Land/LandPlan.h"
#include "Sandbox/Content/Places/Places.h"
#include "Vq/Const/ConstWorldMap.h"

// What chartmakers draw where they know nothing.
enum EChartFigure { CHART_ROSE, CHART_SERPENT, CHART_WHALE, CHART_SHIP, CHART_KRAKEN };
struct ChartFigure {
    EChartFigure figure;
    Coord2f at;
    float size;  // half its width
    bool looksWest = false;
};

// Lands that nobody from here has charted. They are on the parchment alone.
struct ChartHearsay {
    TArray<LandCurve> coasts, ridges, woods;
    TArray<ChartFigure> figures;
};

struct ChartPlan {
    uint32_t world;
    uint32_t seed;
    LandCurve sea;  // a ring round the land
    TArray<LandKnot> islands = {};
    TArray<LandRidge> ridges = {};
    TArray<LandCurve> lakes = {};
    TArray<LandCurve> woods = {};
    // A place has its own within its edges. Rivers end there, and roads reach in as far as its exits.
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
