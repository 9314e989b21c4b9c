// For windows whose parts are read side by side, and compared: a tip on one of them mustn't hide the others.
#pragma once

#include "Engine/Frame/Msg/FrameId.h"

// From now on the tips of its descendants stand beside the window, as near to their own place as there is
// room. Short labels stay with their owner, and so do tips that have room on neither side.
void FrameKeepTipsBeside(FrameId window);
