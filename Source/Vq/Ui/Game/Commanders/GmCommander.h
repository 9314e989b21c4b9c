// The small windows in which the player commands a hero or a pet. A hero's gets GM_MSG_SET_AGENT after it has
// been made. Who opens and closes them stands in Party/GmCommanders.cpp. On the interactive thread.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmAgentCommanderProc;
extern const TFrameProc<AgentId> GmPetCommanderProc;
