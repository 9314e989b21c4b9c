// The game types that the client can ask a server for, to enter a mission.
#pragma once

#include "Vq/Protocol/MissionEntryMsg.h"

// Returns GAME_TYPES if the mission has no such map.
uint32_t MsnGetGameType(uint32_t mission, bool isGameMap);
// Whether a request for the mission leads straight into its game map, as it has no outpost.
bool MsnHasOnlyGameMap(uint32_t mission);

// Together with mission 0: the server chooses the place.
constexpr uint32_t GAME_TYPE_ANYWHERE = 1;
