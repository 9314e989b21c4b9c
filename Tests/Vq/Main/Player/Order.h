// What must be in order whatever a player has done. Each check ends the trial if it isn't.
#pragma once

#include "Tests/Vq/Main/Player/Session.h"

// From whatever screen she has got to, as a player who wants to go on would.
void OrderReturnToGame(CSession& session);
// By Escape, and those that are left by their own buttons.
void OrderCloseWindows(CSession& session);
// What can be seen at this moment.
void OrderCheckScreen(CSession& session);
void OrderCheck(CSession& session, const Choose& choose);
