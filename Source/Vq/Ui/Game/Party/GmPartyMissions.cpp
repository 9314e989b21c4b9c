// The windows in which a party's leader chooses a mission or a battle, and is told why it can't begin.
#include "Engine/Frame/FrameForm.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmHudMsg.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/Party/GmParty.h"
#include "Vq/Ui/Game/Party/PtBattleGuide.h"
#include "Vq/Ui/Game/Party/PtFrame.h"
#include "Vq/Ui/Game/Party/PtUtil.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgParty.h"

namespace {

void ShowBattle(IGmView& view, bool show) {
    if (!PartyCliIsLeader()) return;
    if (!show) return view.CloseDialog(DLG_PARTY_BATTLE);
    // The server may say anywhere that the party is choosing, but only these outposts have the window.
    if (PtIsEnterableOutpost()) view.OpenDialog(DLG_PARTY_BATTLE);
}

void OnEnterState(IGmView& view, bool isLocked) {
    if (!view.isGameMap && MissionCliGetMissionFlags() & MISSION_FLAG_NO_PARTY_FORMING)
        view.children.SetShown(CONTROL_PARTY_MAIN, SHOW_OWN_CONDITION, !isLocked);
    if (!isLocked && PartyCliIsEnteringMission() && !view.children.Has(CONTROL_PARTY_REFUSAL))
        ShowBattle(view, true);
}

void OnRefusalRead(IGmView& view) {
    if (!PartyCliIsEnteringMission()) return;
    ShowBattle(view, true);
    if (const FrameId container = view.children.Get(CONTROL_MISSION_STATUS))
        GmSend(FrameGetChild(container, 0), MISSION_STATUS_MSG_SET_BATTLE_GUIDE_OPEN, true);
}

void OfferRedirect(IGmView& view) {
    const FrameId prompt =
        view.children.Replace(CONTROL_PARTY_REDIRECT, PtRedirectProc(), {0, 2, u"DlgRedirect"});
    FrameAddClass(prompt, UiCtlPanelProc());
    FrameSetForm(view.frame, u"GmView-Popup");
}

}  // namespace

void GmPartyMissionsJoin(IGmView& view) {
    view.On(UI_MSG_PARTY_ENTERING, [&](bool isEntering) {
        if (!isEntering) ShowBattle(view, false);
    });
    // The battle's window is the leader's only way to cancel the choice, so it opens again.
    const auto showAgain = [&] {
        if (PartyCliIsEnteringMission()) ShowBattle(view, true);
    };
    view.On(GM_VIEW_MSG_BUILT, [=](const GmViewBuilt&) { showAgain(); });
    view.On(UI_MSG_PARTY_ENTER_REFUSED, [=](const UiPartyReason&) { showAgain(); });
    view.On(UI_MSG_PARTY_BATTLE_SHOW, [&](bool show) { ShowBattle(view, show); });
    view.On(UI_MSG_PARTY_ENTER_STATE, [&](bool isLocked) { OnEnterState(view, isLocked); });
    view.On(UI_MSG_PARTY_REDIRECT_OFFERED, [&] { OfferRedirect(view); });
    view.On(UI_MSG_PARTY_REFUSAL, [&](const UiPartyBattleAnswer& answer) {
        if (PartyCliIsLeader() && answer.notice == PARTY_NOTICES && !answer.text.IsEmpty())
            UiMsgBoxCreate(view.frame, CONTROL_PARTY_REFUSAL, answer.text,
                           answer.reason == PARTY_REASON_OK ? UI_MSG_BOX_STYLE_NO_ICON : 0);
    });
    view.On(CONTROL_PARTY_REFUSAL, UI_MSG_BOX_NOTIFY_CLOSED, [&] { OnRefusalRead(view); });

    view.On(DLG_SELECT_MISSION, FRAME_NOTIFY_DESTROYED,
            [&] { view.children.Send(CONTROL_PARTY_MAIN, PARTY_MSG_SET_SELECTING_MISSION, false); });
    view.On(DLG_SELECT_MISSION, SELECT_MISSION_NOTIFY_CHOSEN, [](const GmMissionPick& pick) {
        if (PartyCliGetPartyId()) PartyCliBattleJoinMission(pick.mission, pick.foes, false);
    });
}
