// What the player is told of a promotion: that it has ended, how long it still lasts, or that his account
// needs one. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/Panels/GmNoticeMsg.h"

extern const TFrameProc<GmPromotion> GmPromotionProc;
