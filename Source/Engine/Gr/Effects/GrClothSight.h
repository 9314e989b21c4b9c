// Cloth in the way of sight. GrModelIntersectRay meets only geosets.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

// Whether one of the model's cloths hangs between the points, where its last step has left it.
bool GrClothIsBetween(const HGrModel& model, const Coord3f& from, const Coord3f& to);
