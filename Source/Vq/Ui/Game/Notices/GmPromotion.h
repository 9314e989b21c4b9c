// A message about a promotion: it has ended, it still lasts for some time, or the player's account needs one.
// On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/Panels/GmNoticeMsg.h"

extern const TFrameProc<GmPromotion> GmPromotionProc;
