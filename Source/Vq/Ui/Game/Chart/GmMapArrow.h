// The arrow at the player's position, which shows where he looks. An observer has an eye instead.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

// 32 units wide. Its pivot is the player's position.
HGrModel GmMapCreateArrow();
// `direction` may have any length; with 0 the arrow points up.
void GmMapPlaceArrow(const HGrModel& arrow, const Coord3f& position, Coord2f direction, float scale);
