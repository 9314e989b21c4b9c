// The corner of a touch screen that opens the menu. It notifies as a button does.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmViewPadProc;
