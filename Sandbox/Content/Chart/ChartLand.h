// The open land of a charted world: its relief, rivers and roads, without its places. Any thread may call.
//
//     const CChartLand& land = ChartGetLand(0);
//     texel.color = ChartShade(land.Look(at), at);
#pragma once

#include "Sandbox/Content/Chart/ChartGround.h"
#include "Sandbox/Content/Chart/ChartPlan.h"
#include "Sandbox/Content/Land/Land.h"

// Finds the nearest of some curves.
class CChartCurves {
public:
    struct Spot {
        float distance = LAND_FAR;  // to the curve's edge; negative inside; LAND_FAR beyond a few units
        float way = 0;              // distance from the curve's beginning
    };

    CChartCurves(const RectF& area, std::span<const LandCurve> curves);
    Spot Find(Coord2f at) const;

private:
    static constexpr float REACH = 12, CELL = 32;
    struct Stretch {
        LandKnot from, to;
        float way;
    };

    RectF m_area;
    Coord2i m_dims;
    TArray<TArray<Stretch>> m_cells;
};

class CChartLand {
public:
    explicit CChartLand(const ChartPlan& plan);

    // Positions are in units of the world map.
    ChartSpot Look(Coord2f at) const;
    // Distances are to the nearest edge; negative inside.
    float GetWaterDistance(Coord2f at) const { return GetDistance(m_land.waterDistance, at); }
    float GetWoodDistance(Coord2f at) const { return GetDistance(m_land.woodDistance, at); }
    float GetRiverDistance(Coord2f at) const { return m_rivers.Find(at).distance; }
    CChartCurves::Spot FindRoad(Coord2f at) const { return m_roads.Find(at); }
    float GetHeight(Coord2f at) const { return m_land.GetHeight(GetPlanned(at)); }

private:
    Coord2f GetPlanned(Coord2f at) const;
    float GetDistance(const LandGrid& grid, Coord2f at) const;

    RectF m_rect;
    Land m_land;
    CChartGround m_ground;
    CChartCurves m_rivers, m_roads;
};
// Created when first needed. The world must have a ChartPlan.
const CChartLand& ChartGetLand(uint32_t world);
