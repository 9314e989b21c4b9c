// Which kind of game a server is asked for, to get into a mission.
#pragma once

#include "Vq/Protocol/MissionEntryMsg.h"

// GAME_TYPES for a mission that has no such map.
uint32_t MsnGetGameType(uint32_t mission, bool isGameMap);
// Whether who asks for the mission gets into its game map, as there is no outpost before it.
bool MsnHasOnlyGameMap(uint32_t mission);

// With mission 0: wherever the server sees fit.
constexpr uint32_t GAME_TYPE_ANYWHERE = 1;
