// An observer's choices in the HUD: whether the camera follows the fight by itself, and whether the interface
// hides while he only watches. On the interactive thread.
//
//     panels.observeAuto = &ObControlsProc;
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> ObControlsProc;
