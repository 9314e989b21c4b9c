// What the party's window shows outside of game maps: who is in the party, whom it could invite, and the
// buttons with which it sets out. The window forwards PARTY_MSG_ENTER_MISSION and
// PARTY_MSG_SET_SELECTING_MISSION to it, and gets PARTY_NOTIFY_SELECT_MISSION from it. On the interactive
// thread.
//
//     Create(FORMATION, PtFormationProc(), FRAME_STYLE_MEASURED);
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtFormationProc;
