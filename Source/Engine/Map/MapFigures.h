// Whom the scenery mustn't hide, besides what the camera looks at: the player's character, and whom he deals
// with. Props that stand between the camera and one of these points fade.
//
//     MapSetFigures(points);                     // each frame, before MapUpdate
#pragma once

#include <span>

#include "Base/Rtl/Math.h"

// Needs a map, and holds for that.
void MapSetFigures(std::span<const Coord3f> points);
