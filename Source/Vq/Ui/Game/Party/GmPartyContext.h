// Two floating dialogs: the question before the player invites or removes somebody, and the form with which
// he reports one. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

struct GmPartyContext {
    bool invites = false;  // or removes
    GmPartyMember member = {};
    CodedString name = {};  // as the question has it: by the answer, his id may be another's
};
extern const TFrameProc<GmPartyContext> GmPartyContextProc;
inline constexpr GmDialog<GmPartyContext> DLG_PARTY_CONTEXT_MENU({
    .name = u"PartyContextMenu",
    .windowFlags = 0,
    // High enough that a gamepad's cursor, which comes to its middle, is on neither button.
    .place = {516, 200, 0, 154, FRAME_FORM_RIGHT | FRAME_FORM_TOP},
    .options = DLG_OPTION_TALK,
});
extern const TFrameProc<UiOpenReport> GmVoteProc;
inline constexpr GmDialog<UiOpenReport> DLG_VOTE(
    {
        .name = u"Vote",
        .windowFlags = 0,
        .styles = FRAME_STYLE_POPUP | FRAME_STYLE_MODAL,
    },
    &UI_MSG_OPEN_REPORT);

// Invites or removes the current target, once the player has agreed. Without one, parties are searched.
void PtActOnTarget();
