// The buttons for the right thumb on a touch screen, in the grid ACTION_CLUSTER_GRID: the skills, the weapon
// sets, a large button that acts on the target, and three that choose a target. GmActionMsg.h has the
// notifications. It also takes GM_MSG_SET_AGENT.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameRecipe.h"

// The parameter is the agent whose skills are shown.
extern const TFrameProc<AgentId> GmMobileActionClusterProc;
