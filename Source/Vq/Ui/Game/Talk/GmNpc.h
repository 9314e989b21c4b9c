// The conversation window: what a character or a gadget says, and the replies that the player can give. These
// follow as UI_MSG_NPC_OPTION. It sends one reply at most; the server then opens the next page, or closes it.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

// The text isn't empty.
extern const TFrameProc<UiNpcInteract> GmNpcProc;
