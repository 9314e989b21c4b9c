// The game's kinds of agents, as in the server's AgentMsgCreate.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"

constexpr AgentDef VQ_AGENTDEF_CHAR = 1;
constexpr AgentDef VQ_AGENTDEF_GADGET = 2;
constexpr AgentDef VQ_AGENTDEF_GADGET_INERT = 3;  // only an obstacle: the client keeps nothing else for it
constexpr AgentDef VQ_AGENTDEF_ITEM = 4;
constexpr AgentDef VQ_AGENTDEF_CINEMATIC = 5;
