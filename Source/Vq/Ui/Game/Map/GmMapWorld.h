// The world map: a whole world with the places where the player may travel, over all of the screen. A large
// world has an overview, and a click there opens the part under it. WORLD_MAP_NOTIFY_CLOSE asks the game view
// to close the map.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

// The parameter is the world.
extern const TFrameProc<uint32_t> GmMapWorldProc;
