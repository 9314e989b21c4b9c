// What the player is waiting for, above the score box: the party's departure, the mission's clock, and the
// next round of a tournament. It follows the broadcasts of mission and party. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmMissionStatusProc;
