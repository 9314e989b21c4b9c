// The kinds of agents in this game, as the server's create message names them.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"

constexpr AgentDef VQ_AGENTDEF_CHAR = 1;
constexpr AgentDef VQ_AGENTDEF_GADGET = 2;
constexpr AgentDef VQ_AGENTDEF_GADGET_INERT = 3;  // only stands in the way: the client keeps nothing for it
constexpr AgentDef VQ_AGENTDEF_ITEM = 4;
constexpr AgentDef VQ_AGENTDEF_CINEMATIC = 5;
