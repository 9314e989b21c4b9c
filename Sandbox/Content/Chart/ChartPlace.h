// A place as seen from above: its ground, and the roofs, crowns and walls on it. Its rim runs out into the
// open land around it.
#pragma once

#include "Sandbox/Content/Chart/ChartLand.h"
#include "Sandbox/Content/Paint/Canvas.h"

// So far beyond its edges, in units, nothing is left of it.
constexpr float CHART_PLACE_MARGIN = 8;

// Paints the part of a place that begins at `corner` on the world map, with so many texels to a unit. The
// canvas stays transparent where only the open land is.
void ChartPaintPlace(const ChartSite& site, const CChartLand& land, Coord2f corner, float density,
                     CCanvas& canvas);
