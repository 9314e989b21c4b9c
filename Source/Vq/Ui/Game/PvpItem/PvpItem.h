// The window in which the player makes equipment for matches, for himself and his heroes. It is empty for a
// character who isn't for matches. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PvpItemCreateProc;
