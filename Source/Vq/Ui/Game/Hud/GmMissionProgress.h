// The mission's progress bars, stacked from the nearest corner of the screen: lying in a wide frame, and
// upright in a tall one. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmMissionProgressProc;
