// The tournaments' window: a page with all of them, and one with the parties of one. From whoever offers
// them, whose name is its title. On the interactive thread.
//
//     panels.dialogs[DLG_AUTO_TOURN] = &AtnMainProc;
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<AgentId> AtnMainProc;
