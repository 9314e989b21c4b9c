// What the account has unlocked, with its picture, for the queue of such notices. When its turn comes it also
// goes into the chat. On the interactive thread.
//
//     UiFrameQueueAdd(unlocks, {GmUnlockBlurbProc(skill)});
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/Panels/GmNoticeMsg.h"

extern const TFrameProc<GmUnlock> GmUnlockBlurbProc;
