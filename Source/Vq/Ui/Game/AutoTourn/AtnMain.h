// The tournaments' window: a page that lists all tournaments, and one with the parties of a tournament. The
// parameter is the agent who offers them; his name is the title. On the interactive thread.
//
//     panels.dialogs[DLG_AUTO_TOURN] = &AtnMainProc;
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<AgentId> AtnMainProc;
