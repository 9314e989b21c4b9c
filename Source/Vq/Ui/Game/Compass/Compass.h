// The compass: the land around the player, with people, sights, the quest and the party's flags. Up is where
// the camera looks, or north. A click or a line on it shows the party a place. On the interactive thread.
//
//     panels.compass = &CompassProc;
#pragma once

#include "Engine/Frame/FrameClass.h"

// GmMapMsg.h has the compass's other messages. This one shows a trail of points in the world, which fades.
extern const TFrameProc<> CompassProc;
inline constexpr TFrameMsg<std::span<const Coord2f>> COMPASS_MSG_SHOW_TRAIL;
