// The graphics device with the window that the player's preferences ask for.
#pragma once

#include "Base/Rtl/Result.h"
#include "Engine/Gr/Device/GrDevice.h"

// Opens the wanted mode, or the nearest that works here, and makes the device the default one. Without a
// desktop it draws in memory.
Result<HGrDevice> DisplayCreate();
// A plain window in the middle of the first monitor, for what comes before the game. The default device, too.
Result<HGrDevice> DisplayCreateSmall(Coord2u dims);
// Remembers mode, place and size for the next start, also where the player changed them on the desktop.
void DisplaySavePreferences();
