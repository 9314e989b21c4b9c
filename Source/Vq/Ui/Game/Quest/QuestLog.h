// The log of the player's quests and the mission's objectives (DLG_QUEST). Pressing a line makes it the
// active one. A line that the window selects by itself is only shown. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> QuestLogProc;
