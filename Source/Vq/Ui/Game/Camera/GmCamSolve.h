// The last step of every controller except the cinematic's: it moves the camera towards its targets, and
// keeps the eye out of hills, water and walls. Needs a map.
#pragma once

#include <span>

#include "Vq/Ui/Game/Camera/GmCamState.h"

// `heading` is used only while the camera has no yaw.
void GmCamSolve(CCameraState& state, float seconds, float rate, Coord3f lookAt, Coord2f heading);

// The least slope, as z per unit along the ground, at which an eye at `distance` sees over a profile of the
// terrain; at least `slope`. In the profile, x is the distance from the look-at point, in rising order, and z
// is relative to that point.
float GmCamTerrainSlope(std::span<const Coord3f> profile, float slope, float distance);
// Moves the eye straight up until a ball around it is clear of the terrain.
Coord3f GmCamLiftFromTerrain(Coord3f eye, float radius);
