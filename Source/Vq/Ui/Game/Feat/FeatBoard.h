// The window with a board of feats: who did best, a page for each span of time. It shows the board that
// UI_MSG_OPEN_FEAT_BOARD names, and keeps up with it. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> FeatBoardProc;
