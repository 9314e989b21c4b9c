// Two displays for developers. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

// A window with a row for each agent that UI_MSG_ANIM_REPORT reports. Hidden while there is none.
extern const TFrameProc<> GmAnimProc;
// A line of figures about drawing and the network. It also feeds the sounds' graph.
extern const TFrameProc<> GmPerfProc;
