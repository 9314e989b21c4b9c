// The window of the mercenaries: heroes who look like the player's characters. He copies his present
// character to a free place, or dismisses a mercenary. On the interactive thread.
//
//     panels.dialogs[DLG_MERCENARY_ROSTER] = &GmMercenaryRosterProc;
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmMercenaryRosterProc;
