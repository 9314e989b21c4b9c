// The attributes of a character or hero, with buttons to spend points on their ranks. It takes
// GM_MSG_SET_AGENT.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> AttribListProc;
constexpr uint32_t ATTRIB_LIST_STYLE_NO_GROUND = 0x1000;
