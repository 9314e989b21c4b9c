// The conversation window: what a character or a gadget says, and the player's possible replies, which follow
// as UI_MSG_NPC_OPTION. The window sends at most one reply. Then the server opens the next page, or closes
// the window.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

// The text mustn't be empty.
extern const TFrameProc<UiNpcInteract> GmNpcProc;
