// The checker of finished path maps, which knows nothing of how they are built.
#pragma once

#include "Engine/Map/Path/Path.h"
#include "Engine/Map/Path/PathData.h"

// Names the first fault: neighbours that aren't mutual or don't touch, trapezoids that overlap or that
// location doesn't find, portals that aren't the sides of their trapezoids.
Result<void> PathCheck(PathState& path);

double PathGetArea(const PathStaticData& data, uint32_t plane);
// For each trapezoid a number, which is the same for all that a flood over neighbours and paired portals
// joins.
TArray<uint32_t> PathFindRegions(const PathStaticData& data);
