// The player's experience within his level and, after a new one, a button that notifies
// LEVEL_PROGRESS_NOTIFY_SPEND. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmLevelProgressProc;
