// A notice of what the account has unlocked, with a picture. It waits in a queue, and goes into the chat when
// it is shown. On the interactive thread.
//
//     UiFrameQueueAdd(unlocks, {GmUnlockBlurbProc(skill)});
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/Panels/GmNoticeMsg.h"

extern const TFrameProc<GmUnlock> GmUnlockBlurbProc;
