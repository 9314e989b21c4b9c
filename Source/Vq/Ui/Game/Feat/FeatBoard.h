// The window of a board of feats: the best players, on a page for each span of time. It shows the board that
// UI_MSG_OPEN_FEAT_BOARD names, and follows its changes. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"

extern const TFrameProc<> FeatBoardProc;
inline constexpr GmDialog<> DLG_FEAT_BOARD({.name = u"FeatBoard",
                                            .place = {.width = 500, .height = 440, .least = {460, 0}}});

class IGmView;

// Opens the window. One that is open follows by itself.
void FeatBoardJoin(IGmView& view);
