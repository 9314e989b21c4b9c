// Dolls (GmDoll.h) that fade with their parent. On the interactive thread.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmFadingDollProc;
// The head and shoulders of an agent.
extern const TFrameProc<AgentId> GmPortraitProc;
