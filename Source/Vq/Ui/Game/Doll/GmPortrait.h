// Dolls (GmDoll.h) that fade with their parent. On the interactive thread.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmFadingDollProc;
// Head and shoulders of a character in the world.
extern const TFrameProc<AgentId> GmPortraitProc;
