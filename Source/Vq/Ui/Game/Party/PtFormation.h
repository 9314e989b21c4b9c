// What the party's window shows outside of game maps: who is in the party and whom it could invite, and the
// buttons with which it sets out. The window hands PARTY_MSG_ENTER_MISSION and
// PARTY_MSG_SET_SELECTING_MISSION on to it, and hears PARTY_NOTIFY_SELECT_MISSION from it. On the interactive
// thread.
//
//     Create(FORMATION, PtFormationProc(), FRAME_STYLE_MEASURED);
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtFormationProc;
