// What the right thumb needs on a touch screen, on the grid of ACTION_CLUSTER_GRID: the skills, the weapon
// sets, a large button that acts on the target, and three that choose one. Skills and weapons come from the
// table of panels. Its notifications stand in GmActionMsg.h, and it follows GM_MSG_SET_AGENT.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameRecipe.h"

// From whose skills it shows.
extern const TFrameProc<AgentId> GmMobileActionClusterProc;
