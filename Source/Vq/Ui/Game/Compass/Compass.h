// The compass: the land around the player, with people, sights, the quest and the party's flags on it, as the
// camera looks or with north up. A click or a line on it shows the party a place. On the interactive thread.
//
//     panels.compass = &CompassProc;
#pragma once

#include "Engine/Frame/FrameClass.h"

// Its messages stand in GmMapMsg.h, but for this one: a trail of points in the world, which fades.
extern const TFrameProc<> CompassProc;
inline constexpr TFrameMsg<std::span<const Coord2f>> COMPASS_MSG_SHOW_TRAIL{87};
