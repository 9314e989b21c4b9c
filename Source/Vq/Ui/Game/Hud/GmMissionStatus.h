// What the player is waiting for, over the score box: his party's departure, the mission's clock, and a
// tournament's next round. It follows the mission's and the party's broadcasts. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmMissionStatusProc;
