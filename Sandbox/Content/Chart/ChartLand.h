// The open land of a charted world: its relief, rivers and roads, without the places in it. Any thread.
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
        float distance = LAND_FAR;  // to its edge, negative inside. Only those within some units are found
        float way = 0;              // from its beginning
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

    // Places are those of the world map.
    ChartSpot Look(Coord2f at) const;
    // Distances are to the nearest edge, and negative inside.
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
// Made when it is first asked for. The world must be charted.
const CChartLand& ChartGetLand(uint32_t world);
