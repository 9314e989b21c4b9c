#pragma once

#include "Engine/Frame/FrameRecipe.h"

// The corner that opens the touch menu. It notifies as a button does.
extern const TFrameProc<> GmViewPadProc;
