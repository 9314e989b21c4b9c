// The steps of LandMake, and the functions that they share. Heights point up here.
#pragma once

#include "Sandbox/Content/Land/Land.h"
#include "Sandbox/Content/Paint/NoiseField.h"

// Calls visit(sample, position in the world).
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
// The rise per unit towards the east and the south.
Coord2f LandGetGradient(const LandGrid& grid, Coord2i sample);
// Each pass spreads values by about one sample.
LandGrid LandBlur(LandGrid grid, int32_t passes);

LandCurve LandRoundCurve(LandCurve curve);
// The interpolated knot between two others that is nearest to a point.
LandKnot LandGetNearest(const LandKnot& from, const LandKnot& to, Coord2f point);
// The distance to the edge; negative inside.
float LandGetDistance(const LandCurve& curve, Coord2f point);
float LandGetDistance(const LandPlot& plot, Coord2f point);

// Makes the large forms, with noise on them, and fills the distances to water and woods.
LandGrid LandShape(const LandPlan& plan, Land& land);
// Simulates rain that runs down the slopes, where it carves gullies and deposits soil. Returns how much water
// has passed each sample.
LandGrid LandErode(LandGrid& heights, uint32_t seed);
// Closes paths over the rim that the rain has carved.
void LandCloseRim(const LandPlan& plan, const Land& land, LandGrid& heights);
// Makes plots and roads, and fills the land's values for them.
void LandLevel(const LandPlan& plan, Land& land, LandGrid& heights);
void LandPlaceTiles(const LandPlan& plan, Land& land);
