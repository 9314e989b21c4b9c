// The window of a party: who goes with the player and, in an outpost, how they come together. What it is told
// and tells stands in GmPartyMsg.h. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtFrameProc;
