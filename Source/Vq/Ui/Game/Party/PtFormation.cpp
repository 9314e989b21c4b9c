#include "Vq/Ui/Game/Party/PtFormation.h"

#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/Controls/GmRequest.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtButtons.h"
#include "Vq/Ui/Game/Party/PtInvite.h"
#include "Vq/Ui/Game/Party/PtRoster.h"
#include "Vq/Ui/Game/StartMenu/GmStartMenuItems.h"
#include "Vq/Ui/Msg/UiMsgChar.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgHud.h"

namespace {

// The roster, and below it the box that invites.
class CMembers final : public CUiPanel {
    enum { ROSTER, INVITE };

public:
    static FrameRecipe Base() { return UiCtlPanelProc(); }

    void OnFrameCreate() {
        Create(ROSTER, UiCtlViewProc({0, PtRosterProc(PtRoster())}),
               CTL_VIEW_STYLE_SCROLL_ON_RIGHT | FRAME_STYLE_MEASURED);
        if (GmViewIsTouchLayout()) return;
        Create(INVITE, PtInviteProc(true), FRAME_STYLE_MEASURED);
        PtRegisterMemberListMsgs(m_frame);
        FrameRegisterMsg(m_frame, UI_MSG_PARTY_LEADER, UI_MSG_PARTY_MEMBERSHIP_LOCK);
        ShowInvite();
    }
    void OnMessage(FrameMsg& msg) override {
        if (PtIsMemberListMsg(msg.GetId())) ShowInvite();
        msg.On(UI_MSG_PARTY_LEADER, [&] { ShowInvite(); });
        msg.On(UI_MSG_PARTY_MEMBERSHIP_LOCK, [&] { ShowInvite(); });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ROSTER, PT_ROSTER_NOTIFY_SELECTED, [&](const GmPartyMember& member) {
            FrameNotify(m_frame, PT_ROSTER_NOTIFY_SELECTED, member);
        });
    }
    void Arrange(CFrameMargins& margins) override {
        if (Child(INVITE) && FrameIsShown(Child(INVITE))) {
            margins.PlaceBottomRow(Child(INVITE));
            margins.Shrink(2, FRAME_MARGINS_BOTTOM);
        }
        margins.Place(Child(ROSTER), FRAME_MARGINS_FILL);
    }

private:
    void ShowInvite() const {
        if (Child(INVITE)) FrameShow(Child(INVITE), PtMayInvite());
    }
};
constinit const TFrameProc<> MembersProc = FrameProcOf<CMembers>("PtFormationMembers");

TextId GetEnterText() {
    if (GmViewIsTouchLayout()) return TEXT_BEGIN;  // There is no room for more.
    const uint32_t flags = MissionCliGetMissionFlags();
    const EMissionType type = MissionCliGetMissionType();
    if (flags & MISSION_FLAG_CHOICE) return TEXT_PT_ENTER_CHOICE;
    if (PtIsEnterableOutpost())
        return type == MISSION_TYPE_GUILD_HALL ? TEXT_PT_ENTER_HALL : TEXT_PT_ENTER_DUEL;
    if (type == MISSION_TYPE_TRIAL) return TEXT_PT_ENTER_CHALLENGE;
    return flags & MISSION_FLAG_MATCH ? TEXT_TAKE_PART : TEXT_BEGIN;
}

// The tournament whose battle the player has asked for. The battle may be listed only some time after the
// party has begun to choose.
class CWantedBattle {
public:
    void Want(uint32_t tournament) {
        m_tournament = tournament;
        m_patience.reset();
    }
    void Forget() { Want(0); }

    // Chooses the battle, or waits for it. Returns false when the player has to choose one himself.
    bool Choose() {
        constexpr float PATIENCE_SECONDS = 5;
        if (!m_tournament || !PartyCliGetPartyId()) return false;
        for (uint32_t cursor = 0; const PartyBattle* battle = PartyCliBattleNext(cursor);)
            if (battle->tournament == m_tournament) {
                Forget();
                FrameBroadcastMsg(UI_MSG_PARTY_BATTLE_SHOW, false);
                PartyCliBattleChoose(battle->id, {});
                return true;
            }
        if (!m_patience)
            m_patience = EventTimerAdd(PATIENCE_SECONDS, [this] {
                Forget();
                if (PartyCliIsEnteringMission()) FrameBroadcastMsg(UI_MSG_PARTY_BATTLE_SHOW, true);
            });
        return true;
    }

private:
    uint32_t m_tournament = 0;
    EventTimer m_patience;
};

class CFormation final : public CUiPanel {
    enum { ENTER, REMOVE, LEAVE, SEARCH, SEPARATOR, MODE, MEMBERS, JOIN, ASK_AGAIN, ASK_SMALL };

public:
    void OnFrameCreate() {
        if (PtIsPartyMissionType()) {
            const FrameId enter =
                AddButton(ENTER, GetEnterText(),
                          {.classFlags = m_isTouch ? 0 : UI_CTL_BTN_SMALL | UI_CTL_BTN_MIN_WIDTH_100});
            if (m_isTouch) FrameSetTextStyle(enter, TEXT_STYLE_SMALL);
            FrameRegisterMsg(m_frame, UI_MSG_PARTY_ENTERING, UI_MSG_PARTY_ENTER_REFUSED, UI_MSG_PARTY_NOTICE,
                             UI_MSG_PARTY_BATTLE_LEAVE_REFUSED, UI_MSG_PARTY_REFUSAL,
                             UI_MSG_PARTY_MEMBERSHIP_LOCK, UI_MSG_PARTY_LEADER, UI_MSG_PARTY_BATTLES_CHANGED,
                             UI_MSG_PARTY_MISSION_CHOICE, UI_MSG_MISSION_ENTER_REQUEST);
            Refresh();
        }
        if (GmStartMenuIsItemAvailable(DLG_PARTY_SEARCH.menu))
            Create(SEARCH, PtPartyButtonProc(PT_BUTTON_SEARCH), FRAME_STYLE_MEASURED);
        if (!PtCanFormParty()) return;

        Create(MEMBERS, MembersProc(), FRAME_STYLE_MEASURED);
        Create(REMOVE, PtPartyButtonProc(PT_BUTTON_REMOVE), FRAME_STYLE_MEASURED);
        Create(LEAVE, PtPartyButtonProc(PT_BUTTON_LEAVE), FRAME_STYLE_MEASURED);
        Create(MODE, PtModeBarProc(), FRAME_STYLE_MEASURED);
        if (m_isTouch) return;  // In the touch layout the bar above the window has the invitations.
        Create(SEPARATOR, UiCtlSeparatorProc(),
               FRAME_STYLE_MEASURED | FRAME_STYLE_HIDDEN | UI_CTL_SEPARATOR_STYLE_BEAM);
        FrameAddClass(Create(JOIN, PtJoinProc(), FRAME_STYLE_MEASURED), UiCtlPanelProc());
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ENTER, CTL_BTN_NOTIFY_CLICKED, [&] { PressEnter(); });
        notify.On(ASK_AGAIN, DLG_MSG_NOTIFY_YES, [&] { Enter(false); });
        notify.On(ASK_SMALL, DLG_MSG_NOTIFY_YES, [&] { Enter(true); });
        notify.On(MEMBERS, PT_ROSTER_NOTIFY_SELECTED, [&](const GmPartyMember& member) {
            FrameSendMsg(Child(REMOVE), PT_BUTTON_MSG_SET_MEMBER, member);
        });
        notify.On(JOIN, PT_JOIN_NOTIFY_HAS_INVITES,
                  [&](bool hasInvites) { FrameShow(Child(SEPARATOR), hasInvites); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(PARTY_MSG_SET_SELECTING_MISSION, [&](bool isSelecting) {
            m_isSelecting = isSelecting;
            Refresh();
        });
        msg.On(PT_ROSTER_MSG_GET_HEIGHT,
               [&](const FrameNothing&, float& height) { height = FrameMeasureUnbounded(Child(MEMBERS)).y; });
        OnNews(msg);
    }

    void Arrange(CFrameMargins& margins) override {
        const float gap = FrameGetFontHeight(m_frame) / 2;
        if (IsShown(MODE)) {
            margins.Shrink(gap, FRAME_MARGINS_TOP);
            margins.Place(Child(MODE), FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_Y |
                                           (m_isTouch ? FRAME_MARGINS_CENTER : FRAME_MARGINS_LEFT));
        }
        if (m_isTouch) {
            ArrangeTouchButtons(margins, gap);
        } else {
            if (IsShown(JOIN)) {
                margins.Shrink(gap, FRAME_MARGINS_BOTTOM);
                // Where more have come than fit, they scroll, and the buttons keep their room.
                margins.PlaceBottomRow(Child(JOIN), {.height = FrameAtMost(PtGetWindowHeightMax())});
                margins.Shrink(gap, FRAME_MARGINS_BOTTOM);
                margins.PlaceBottomRow(Child(SEPARATOR));
            }
            PtPlaceButtons(margins, {Child(SEARCH), Child(ENTER), Child(LEAVE), Child(REMOVE)});
        }
        margins.Place(Child(MEMBERS), FRAME_MARGINS_FILL);
    }

private:
    bool IsShown(uint32_t child) const { return Child(child) && FrameIsShown(Child(child)); }

    // All buttons in one row at the bottom. Each keeps its place when others are hidden, and its width
    // follows its caption.
    void ArrangeTouchButtons(CFrameMargins& margins, float gap) const {
        constexpr float HEIGHT = 48, BETWEEN = 4;
        TArray<std::pair<FrameId, float>> buttons;
        float spare = margins.GetRect().Width() + BETWEEN;
        for (const uint32_t code : {SEARCH, LEAVE, REMOVE, ENTER})
            if (const FrameId button = Child(code))
                spare -= buttons.Emplace(button, FrameMeasureUnbounded(button).x).second + BETWEEN;
        if (!margins.IsMeasuring())
            for (float x = 0; const auto& [button, needed] : buttons) {
                const float width = needed + spare / static_cast<float>(buttons.Count());
                FrameSetPosSize(button, {x, gap}, {width, HEIGHT});
                x += width + BETWEEN;
            }
        margins.Shrink(HEIGHT + 2 * gap, FRAME_MARGINS_BOTTOM);
    }

    void OnNews(FrameMsg& msg) {
        msg.On(UI_MSG_PARTY_ENTERING, [&](bool isEntering) {
            if (!isEntering)
                m_wanted.Forget();
            else if (!m_wanted.Choose())
                FrameBroadcastMsg(UI_MSG_PARTY_BATTLE_SHOW, true);
        });
        msg.On(UI_MSG_PARTY_BATTLES_CHANGED, [&] {
            if (PartyCliIsEnteringMission()) m_wanted.Choose();
        });
        const auto onRefused = [&] { m_wanted.Forget(); };
        msg.On(UI_MSG_PARTY_NOTICE, onRefused);
        msg.On(UI_MSG_PARTY_ENTER_REFUSED, onRefused);
        msg.On(UI_MSG_PARTY_REFUSAL, [&](const UiPartyBattleAnswer& answer) {
            if (PartyCliIsLeader() && answer.notice < PARTY_NOTICES && !answer.text.IsEmpty())
                UiQuestionShow(m_frame, ASK_AGAIN, answer.text,
                               DLG_MSG_STYLE_YES_NO | DLG_MSG_STYLE_ICON_INFO);
        });
        msg.On(UI_MSG_PARTY_MISSION_CHOICE, [&](const PartyMissionChoice* choice) {
            m_choice.End();
            GmViewGet().OpenDialog(DLG_SELECT_MISSION, choice);
            m_isSelecting = true;
        });
        msg.On(UI_MSG_MISSION_ENTER_REQUEST, [&](uint32_t tournament) {
            m_wanted.Want(tournament);
            if (PartyCliIsEnteringMission())
                m_wanted.Choose();
            else if (MayEnter())
                PressEnter();
            else
                m_wanted.Forget();
        });
        // Any of these broadcasts may be the answer that the button waits for.
        if (msg.IsBroadcast()) Refresh();
    }

    void PressEnter() {
        const MissionClientData& mission = ConstMissionGetClientData(MissionCliGetMissionId());
        const uint32_t size = PtPartyGetSize(PARTY_OWN);
        const bool warns =
            (mission.flags & (MISSION_FLAG_WARN_SMALL_PARTY | MISSION_FLAG_NO_PARTY_FORMING)) ==
            MISSION_FLAG_WARN_SMALL_PARTY;
        if (warns && size < mission.partySizeMin)
            UiQuestionShow(
                m_frame, ASK_SMALL,
                TextEncodeId(TEXT_PT_SMALL_PARTY, TextEncodeId(mission.name), mission.partySizeMax, size),
                DLG_MSG_STYLE_YES_NO | DLG_MSG_STYLE_ICON_INFO);
        else
            Enter(true);
    }

    // With `mayAsk` the server may ask back before the party enters.
    void Enter(bool mayAsk) {
        if (!PartyCliGetPartyId() || !MayEnter()) return;
        if (PtIsEnterableOutpost()) {
            PartyCliEnterMission();
        } else if (MissionCliGetMissionFlags() & MISSION_FLAG_CHOICE) {
            m_choice.Begin();
            PartyCliAskMissionChoice();
        } else {
            PartyCliBattleJoin(mayAsk);
        }
        Refresh();
    }

    // Also for a member who doesn't lead. The button is hidden from him, but a tournament's notice can press
    // it, and then he is told why he can't enter.
    bool MayEnter() const { return !PartyCliIsAnswerPending() && !m_choice.IsWaiting() && !m_isSelecting; }
    void Refresh() {
        const FrameId enter = Child(ENTER);
        if (!enter) return;
        FrameEnable(enter, MayEnter());
        FrameShow(enter, PartyCliIsLeader() && !PartyCliIsMembershipLocked());
    }

    const bool m_isTouch = GmViewIsTouchLayout();
    bool m_isSelecting = false;  // the player is choosing a mission in a dialog
    CGmRequest m_choice{[this] { Refresh(); }};
    CWantedBattle m_wanted;
};

}  // namespace

constinit const TFrameProc<> PtFormationProc = FrameProcOf<CFormation>("PtFormation");
