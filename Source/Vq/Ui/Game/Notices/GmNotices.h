// The server's words to the player, each for one of the game view's queues. On the interactive thread.
//
//     UiFrameQueueAdd(hints, {GmHintProc(hint), hint.id});
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

// A line across the screen.
extern const TFrameProc<CodedString> GmNotifyTextProc;
// A text in a box, beside a picture or one of the player's skills.
extern const TFrameProc<UiMsgHint> GmHintProc;
// The lines that the character client collects. It stays in its queue, and comes up again with each new one.
extern const TFrameProc<> GmBlurbListProc;
