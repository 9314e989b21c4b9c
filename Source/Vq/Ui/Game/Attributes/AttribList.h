// The attributes of a character or hero, whose ranks points can be spent on. It follows GM_MSG_SET_AGENT.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> AttribListProc;
constexpr uint32_t ATTRIB_LIST_STYLE_NO_GROUND = 0x1000;
