// A broadcast of the mission client about observing other players' games.
#pragma once

#include "Engine/Frame/Msg/FrameMsg.h"

// The server has answered a request to observe: with the way into the game, or with a new list of games.
inline constexpr TFrameMsg<> UI_MSG_OBSERVE_RESULT;
