// What the player is after, and his next steps (CONTROL_TASK_TRACKER). On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> QuestTaskTrackerProc;
