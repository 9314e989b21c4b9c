// What the transform stacks and the cameras that are taken from them give each other.
#pragma once

#include "Engine/Gr/Scene/GrTransform.h"

const GrMatrix& IGrTransformGetProjectionInverse();

// Projection or view changes, so the next GrCameraGet makes a new camera.
void IGrCameraDrop();

uint32_t IGrCameraGetId(const HGrCamera& camera);
