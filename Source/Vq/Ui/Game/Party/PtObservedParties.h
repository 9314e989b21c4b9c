// The teams that fight where an observer looks, side by side in the HUD. As many are shown as there is room
// for, the most important ones first. On the interactive thread.
//
//     panels.observedParties = &PtObservedPartiesHudProc;
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtObservedPartiesHudProc;
