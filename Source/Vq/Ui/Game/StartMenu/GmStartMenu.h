// The start menu: a button on the HUD that lists the game's windows. Its items can be dragged out, and stay
// on the view as icons, whose places are preferences. GmStartMenuMsg.h has its notifications. On the
// interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmStartMenuProc;
