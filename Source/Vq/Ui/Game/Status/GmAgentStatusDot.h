// Small signs for the effects on a character, and for the combo of blows against him. It takes
// GM_MSG_SET_AGENT. On the interactive thread.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<AgentId> GmAgentStatusDotProc;
