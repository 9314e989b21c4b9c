// The player's character and his heroes in the party: a row of dolls or, in the touch layout, a column. The
// player picks whose equipment or skills the window around it shows. All rosters share one selection.
// GmRosterMsg.h has the messages. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmPosseRosterProc;
