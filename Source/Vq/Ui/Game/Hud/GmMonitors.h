// Two displays for developers. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

// A window with a row for each agent of which UI_MSG_ANIM_REPORT tells. It hides while there is none.
extern const TFrameProc<> GmAnimProc;
// A line of figures about drawing and the network. It also feeds the graph of the sounds.
extern const TFrameProc<> GmPerfProc;
