// The world map: a whole world with the places where the player may travel, over all of the screen. A large
// world has an overview, from which a click opens the part under it. It asks the game view to close it by
// WORLD_MAP_NOTIFY_CLOSE.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

// Of that world.
extern const TFrameProc<uint32_t> GmMapWorldProc;
