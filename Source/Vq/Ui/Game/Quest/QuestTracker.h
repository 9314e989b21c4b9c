// The active quest or mission in the HUD, with its next steps (CONTROL_TASK_TRACKER). On the interactive
// thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> QuestTaskTrackerProc;
