// Two displays for developers. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

class IGmView;

// Opens a window with a row for each agent that UI_MSG_ANIM_REPORT reports. Hidden while there is none.
void GmAnimJoin(IGmView& view);
// A line of figures about drawing and the network. It also feeds the sounds' graph.
extern const TFrameProc<> GmPerfProc;
