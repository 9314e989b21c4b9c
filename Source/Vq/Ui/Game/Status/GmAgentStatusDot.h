// Small signs of what lies on a character, and of the combo that is being struck on it. It follows
// GM_MSG_SET_AGENT. On the interactive thread.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<AgentId> GmAgentStatusDotProc;
