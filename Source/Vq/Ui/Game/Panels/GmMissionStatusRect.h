// The place of the mission's clocks and scores, for panels that shouldn't cover them.
#pragma once

#include "Engine/Frame/Layout/FrameRect.h"

// The bounds of the clocks and scores that are visible now, on the screen; empty for none. The frames that
// hold them are larger.
RectF GmMissionStatusGetRect(FrameId view);
