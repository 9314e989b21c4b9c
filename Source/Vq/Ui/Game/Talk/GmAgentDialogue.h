// A line that somebody says to the player in passing: portrait, name and text, for as long as it takes to
// read. It waits in a frame queue, and goes into the chat's log when it is shown. The portrait is on the left
// unless the frame has SPOKEN_LINE_STYLE_PORTRAIT_RIGHT.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

extern const TFrameProc<UiSpokenLine> GmAgentDialogueProc;
