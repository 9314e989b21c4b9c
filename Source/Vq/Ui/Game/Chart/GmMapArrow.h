// The arrow that shows where the player is and looks; for an observer, an eye.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

// 32 units wide, about the point where he is.
HGrModel GmMapCreateArrow();
// `direction` needn't have a length; without one the arrow points up.
void GmMapPlaceArrow(const HGrModel& arrow, const Coord3f& position, Coord2f direction, float scale);
