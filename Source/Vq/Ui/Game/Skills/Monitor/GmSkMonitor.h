// Two parts of the HUD that show skills in use. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameClass.h"

// The skills that the player's target uses, which stay for a while. With the call key, a click on one tells
// the party.
extern const TFrameProc<> GmSkMonitorProc;
// A bar for the player's own skills that take long to use.
extern const TFrameProc<> GmSkWarmupProc;
