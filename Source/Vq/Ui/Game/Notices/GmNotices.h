// Messages from the server to the player. Each belongs into one of the game view's queues. On the interactive
// thread.
//
//     UiFrameQueueAdd(hints, {GmHintProc(hint), hint.id});
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

// A line of text across the screen.
extern const TFrameProc<CodedString> GmNotifyTextProc;
// A text in a box, beside a picture or one of the player's skills.
extern const TFrameProc<UiMsgHint> GmHintProc;
// The lines that the character client collects. The list stays in its queue, and is shown again for each new
// line.
extern const TFrameProc<> GmBlurbListProc;
