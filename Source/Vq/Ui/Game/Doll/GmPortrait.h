// Head and shoulders of a character in the world, as a doll that fades with its parent. On the interactive
// thread.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<AgentId> GmPortraitProc;
