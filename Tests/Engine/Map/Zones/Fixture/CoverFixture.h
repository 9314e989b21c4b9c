// Ground and zones for tests of the ground cover.
#pragma once

#include "Sandbox/Content/Cover/Cover.h"
#include "Sandbox/Content/Cover/CoverFiles.h"
#include "Sandbox/Content/Cover/CoverWriter.h"
#include "Sandbox/Content/Map/MapDesc.h"

inline TArray<Coord2f> MakeZoneCorners(const RectF& box) {
    return {{box.x0, box.y0}, {box.x0, box.y1}, {box.x1, box.y1}, {box.x1, box.y0}};
}

// Hills and ponds round the origin, from whole numbers alone, on tiles that are plain, fertile or bare.
TrnGround MakeCoverGround(int32_t chunks);
// Something of every level, pattern and flag, in three zones that overlap and reach over that ground.
ZonesDesc MakeCoverZones(const RectF& mapRect);
