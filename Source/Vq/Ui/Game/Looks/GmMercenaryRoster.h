// The mercenaries: heroes who look like characters of the player's. He fills a place with the one that he
// plays, as it looks now, and empties it again. On the interactive thread.
//
//     panels.dialogs[DLG_MERCENARY_ROSTER] = &GmMercenaryRosterProc;
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmMercenaryRosterProc;
