// The small windows in which the player commands a hero or a pet. A hero's window needs GM_MSG_SET_AGENT
// after it has been created. Party/GmCommanders.cpp opens and closes them. On the interactive thread.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmAgentCommanderProc;
extern const TFrameProc<AgentId> GmPetCommanderProc;
