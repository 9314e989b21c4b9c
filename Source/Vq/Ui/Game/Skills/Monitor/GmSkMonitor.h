// Two parts of the HUD that show skills as they are used. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameClass.h"

// Those of the player's target, which stay for a while. With the call key, a click on one tells the party.
extern const TFrameProc<> GmSkMonitorProc;
// A bar for those of his own that take long.
extern const TFrameProc<> GmSkWarmupProc;
