// Where the mission's clocks and scores are, for what had better not cover them.
#pragma once

#include "Engine/Frame/Layout/FrameRect.h"

// Around what is shown at the moment, on the screen; empty for nothing. All that holds them is larger.
RectF GmMissionStatusGetRect(FrameId view);
