// What the transform stacks and the cameras that are taken from them give each other.
#pragma once

#include "Engine/Gr/Scene/GrTransform.h"

// From a point as the current projection gives it, x and y times the depth, back into the world.
Coord3f IGrTransformUnproject(const Coord3f& projected);

// Projection or view changes, so the next GrCameraGet makes a new camera.
void IGrCameraDrop();

uint32_t IGrCameraGetId(const HGrCamera& camera);
