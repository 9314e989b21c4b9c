// Two floating dialogs: the question before the player invites or removes somebody, and the form with which
// he reports one. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

struct GmPartyContext {
    bool invites = false;  // or removes
    GmPartyMember member = {};
    CodedString name = {};  // as the question has it: by the answer, his id may be another's
};
extern const TFrameProc<GmPartyContext> GmPartyContextProc;
extern const TFrameProc<UiOpenReport> GmVoteProc;

// Invites or removes the current target, once the player has agreed. Without one the gamepad's cursor goes to
// the invitations that wait, or else parties are searched.
void PtActOnTarget();
