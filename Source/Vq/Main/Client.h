// The client from its start to its end, on the first thread.
#pragma once

#include "Base/Rtl/Result.h"

// Opens log, archive and preferences, starts the modules (see Modules.h), runs the event loop until the
// player quits, and closes everything again. The failure is for the player.
Result<void> ClientRun();
// For a module that can't go on: the client shuts down as usual, and ClientRun returns the failure.
void ClientFail(Failure failure);
