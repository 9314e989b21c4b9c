// The window of a party: who goes with the player and, in an outpost, how they come together. What it is told
// and tells stands in GmPartyMsg.h. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtFrameProc;
extern const TFrameProc<> PtFrameMobileProc;  // the same for the touch layout
// A way back to the outpost is offered.
extern const TFrameProc<> PtRedirectProc;
