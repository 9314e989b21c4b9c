// What the party's window shows outside of game maps: who is in the party, whom it could invite, and the
// buttons with which it sets out. The window forwards PARTY_MSG_SET_SELECTING_MISSION to it. On the
// interactive thread.
//
//     Create(FORMATION, PtFormationProc(), FRAME_STYLE_MEASURED);
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtFormationProc;
