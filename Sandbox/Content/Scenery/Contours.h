// The lines along which the ground has one height: a shore, or where a river becomes too deep to wade.
#pragma once

#include "Engine/Map/Terrain/Ground/TrnGround.h"

// With the lower ground on its left. One that isn't a loop begins and ends at the map's edge.
struct Contour {
    TArray<Coord2f> points;
    bool isLoop;
};
TArray<Contour> ContoursTrace(const TrnGround& ground, float z);
