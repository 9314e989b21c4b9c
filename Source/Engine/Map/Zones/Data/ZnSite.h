// What the ground says to a single plant: whether it may stand at a place, and how it is turned there. Flags
// are EZnPlaceFlags. Any thread.
#pragma once

#include "Engine/Map/Terrain/Ground/TrnGround.h"

bool ZnSiteIsFit(const TrnGround& ground, Coord2f at, float radius, float zoneAltitude, uint32_t flags);

// As ModelSetPosition takes them.
struct ZnAxes {
    Coord3f forward, up;

    bool operator==(const ZnAxes&) const = default;
};
ZnAxes ZnSiteGetAxes(const TrnGround& ground, Coord2f at, float turnRadians, uint32_t flags);
