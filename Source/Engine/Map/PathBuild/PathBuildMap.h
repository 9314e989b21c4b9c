// One plane, from its outlines to the records of its path map: the decomposition, and the portals on it.
#pragma once

#include <map>

#include "Engine/Map/PathBuild/PathOutlines.h"

// How much of each portal has walkable area beside it, by plane and portal id. The planes are built in
// ascending order, and a portal is cut to what its partner on an earlier one can use.
struct PathPortalExtent {
    Coord2d top, bottom;
};
using PathPortalExtents = std::map<std::pair<uint16_t, uint16_t>, PathPortalExtent>;

// There is at least one segment.
Result<PathMapRecords> PathBuildMap(uint16_t plane, const PathOutlines& outlines, PathPortalExtents& extents,
                                    MsProgress& progress);
