// The window in which the player makes equipment for matches, for himself and for his heroes. It stays empty
// for a character who isn't for matches. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PvpItemCreateProc;
