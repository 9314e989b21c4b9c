// Two floating dialogs: the question before the player invites or removes somebody, and the form with which
// he reports one. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

extern const TFrameProc<GmPartyContext> GmPartyContextProc;
extern const TFrameProc<UiOpenReport> GmVoteProc;
