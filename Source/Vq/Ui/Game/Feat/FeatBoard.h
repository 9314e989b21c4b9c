// The window of a board of feats: the best players, on a page for each span of time. It shows the board that
// UI_MSG_OPEN_FEAT_BOARD names, and follows its changes. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> FeatBoardProc;
