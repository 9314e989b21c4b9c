// The teams that fight where an observer looks, side by side in the HUD: those that count most there come
// first, as far as there is room. On the interactive thread.
//
//     panels.observedParties = &PtObservedPartiesHudProc;
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtObservedPartiesHudProc;
