// What the mission client tells of watching other people's games.
#pragma once

#include "Engine/Frame/Msg/FrameMsg.h"

// A wish to observe is answered: by the way into that game, or else by a new list.
inline constexpr TFrameMsg<> UI_MSG_OBSERVE_RESULT{UI_MSG_FIRST + 0x10D};
