// The steps by which LandMake works, and what they share. In here heights count upward.
#pragma once

#include "Sandbox/Content/Land/Land.h"
#include "Sandbox/Content/Paint/NoiseField.h"

// Calls visit(sample, its place in the world).
template <class Visitor>
void LandForEachSample(const TrnGround& ground, const RectF& area, Visitor&& visit) {
    const RectF& map = ground.mapRect;
    const Coord2i first = MapGetCellClamped(map, {area.x0, area.y1}, XY_DIST);
    const Coord2i last = MapGetCellClamped(map, {area.x1, area.y0}, XY_DIST) + Coord2i{1, 1};
    MapForEachCell({first.x, first.y, last.x + 1, last.y + 1}, [&](Coord2i sample) {
        visit(sample, Coord2f{map.x0 + XY_DIST * sample.x, map.y1 - XY_DIST * sample.y});
    });
}
template <class Visitor>
void LandForEachSample(const TrnGround& ground, Visitor&& visit) {
    LandForEachSample(ground, ground.mapRect, visit);
}

LandGrid LandCreateGrid(const TrnGround& ground, float value);
// The rise for each unit toward the east and the south.
Coord2f LandGetGradient(const LandGrid& grid, Coord2i sample);
// Each pass spreads a value by about a sample.
LandGrid LandBlur(LandGrid grid, int32_t passes);

LandCurve LandRoundCurve(LandCurve curve);
// The knot between two others that is nearest to a point.
LandKnot LandGetNearest(const LandKnot& from, const LandKnot& to, Coord2f point);
// To the curve's edge; negative inside.
float LandGetDistance(const LandCurve& curve, Coord2f point);
float LandGetDistance(const LandPlot& plot, Coord2f point);

// The large forms, and noise on them. Fills the distances to water and woods.
LandGrid LandShape(const LandPlan& plan, Land& land);
// Lets rain run down the slopes, where it digs gullies and leaves fans. Returns how much has passed each
// sample.
LandGrid LandErode(LandGrid& heights, uint32_t seed);
// Rain digs ways up every wall. This leaves none over the rim.
void LandCloseRim(const LandPlan& plan, const Land& land, LandGrid& heights);
// Plots and roads. Fills what the land says about them.
void LandLevel(const LandPlan& plan, Land& land, LandGrid& heights);
void LandPlaceTiles(const LandPlan& plan, Land& land);
