// What must be in order whatever a player has done. Each check ends the trial if it isn't.
#pragma once

#include "Tests/Vq/Main/Player/Session.h"

enum EOrderDevice : uint32_t { ORDER_KEYBOARD, ORDER_MOUSE, ORDER_GAMEPAD, ORDER_DEVICES };

void OrderReturnToGame(CSession& session);
// First with this device alone, which must close whatever has a close button.
void OrderCloseWindows(CSession& session, EOrderDevice device = ORDER_KEYBOARD);
// What can be seen at this moment.
void OrderCheckScreen(CSession& session);
// All of it. She may also have to log out, and find everything as she has left it.
void OrderCheck(CSession& session, const Choose& choose);
