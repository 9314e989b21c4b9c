// The player's quests and the mission's objectives (DLG_QUEST). The line that he presses becomes the active
// one; what the window selects by itself is only shown. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> QuestLogProc;
