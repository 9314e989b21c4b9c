// The window of a party: its members and, in an outpost, how they come together. Its messages and
// notifications are in GmPartyMsg.h. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtFrameProc;
extern const TFrameProc<> PtFrameMobileProc;  // the same for the touch layout
// Offers a way back to the outpost.
extern const TFrameProc<> PtRedirectProc;
