// Contour lines of the ground: for a shore, or the limit beyond which a river is too deep to wade.
#pragma once

#include "Engine/Map/Terrain/Ground/TrnGround.h"

// The lower ground is on the line's left. A line that isn't a loop begins and ends at the map's edge.
struct Contour {
    TArray<Coord2f> points;
    bool isLoop;
};
TArray<Contour> ContoursTrace(const TrnGround& ground, float z);
