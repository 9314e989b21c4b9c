// The player's experience within his level. After a new level a button notifies of
// LEVEL_PROGRESS_NOTIFY_SPEND. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmLevelProgressProc;
