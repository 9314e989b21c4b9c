// The mission's progress bars, stacked from the nearest corner of the screen: horizontal in a wide frame,
// vertical in a tall one. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmMissionProgressProc;
