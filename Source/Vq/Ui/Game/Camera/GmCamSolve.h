// The step with which every controller but the cinematic's ends: it moves the camera towards its targets, and
// keeps the eye out of hills, water and walls. Needs a map.
#pragma once

#include <span>

#include "Vq/Ui/Game/Camera/GmCamState.h"

// The heading is only for a camera that has no yaw yet.
void GmCamSolve(CCameraState& state, float seconds, float rate, Coord3f lookAt, Coord2f heading);

// Where it would put the eye for such a yaw.
Coord3f GmCamFindEye(CCameraState& state, float yaw, const Coord3f& lookAt);

// The slope, as z for each unit along the ground, at which an eye that far away sees over a profile of the
// terrain; no lower than the one given. The profile's x is the distance from the look-at point, rising, and
// its z is counted from that point.
float GmCamTerrainSlope(std::span<const Coord3f> profile, float slope, float distance);
// Straight up, until a ball around it is clear of the terrain.
Coord3f GmCamLiftFromTerrain(Coord3f eye, float radius);
