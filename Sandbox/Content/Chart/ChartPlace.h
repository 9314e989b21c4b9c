// A place as seen from above: its ground, and the roofs, trees and walls on it. At its edge it blends into
// the surrounding land.
#pragma once

#include "Sandbox/Content/Chart/ChartLand.h"
#include "Sandbox/Content/Paint/Canvas.h"

// The distance beyond its edges, in units, at which a place is no longer visible.
constexpr float CHART_PLACE_MARGIN = 8;

// Paints the part of a place that begins at `corner` on the world map, with `density` texels per unit. Texels
// that show only the open land stay transparent.
void ChartPaintPlace(const ChartSite& site, const CChartLand& land, Coord2f corner, float density,
                     CCanvas& canvas);
