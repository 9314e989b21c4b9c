// What the player is asked before he invites or removes somebody, and before he reports one. Both are
// floating dialogs. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

extern const TFrameProc<GmPartyContext> GmPartyContextProc;
extern const TFrameProc<UiOpenReport> GmVoteProc;
