// The two frames that the game view has of its own.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

// The corner that opens the touch menu. It notifies as a button does.
extern const TFrameProc<> GmViewPadProc;
// Only keeps a place, which the player can move.
extern const TFrameProc<> GmViewPlaceholderProc;
