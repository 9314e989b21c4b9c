#include "Vq/Ui/Game/Party/PtFrame.h"

#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmRow.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/GmPartyContext.h"
#include "Vq/Ui/Game/Party/PtFormation.h"
#include "Vq/Ui/Game/Party/PtObserve.h"
#include "Vq/Ui/Game/Party/PtRoster.h"

namespace {

class CPartyFrame final : public CUiPanel {
    enum { ROSTER, FORMATION, TEAMS };  // the window has one of these

public:
    // In an outpost the window can't be closed, and without parties it can't be stretched either.
    static FrameRecipe Base() {
        if (GmViewIsTouchLayout()) return CtlDefProc();
        constexpr uint32_t sizes = UI_CTL_DLG_SIZE_X | UI_CTL_DLG_SIZE_Y;
        return UiCtlDlgProc().WithFlags(
            !MissionCliIsInOutpost() ? UI_CTL_DLG_CLOSE | UI_CTL_DLG_NO_CLOSE_KEYS | UI_CTL_DLG_TITLE | sizes
            : PtCanFormParty()       ? UI_CTL_DLG_TITLE | sizes
                                     : UI_CTL_DLG_TITLE);
    }

    void OnFrameCreate() {
        if (MissionCliIsObserver())
            Create(TEAMS, PtObserveProc(), FRAME_STYLE_MEASURED);
        else if (MissionCliIsInGameMap())
            Create(ROSTER, UiCtlViewProc({0, PtRosterProc({PARTY_OWN})}),
                   CTL_VIEW_STYLE_SCROLL_ON_RIGHT | FRAME_STYLE_MEASURED);
        else
            Create(FORMATION, PtFormationProc(), FRAME_STYLE_MEASURED);
        FrameSetDefaultSize(m_frame, {MissionCliIsInOutpost() && !PtCanFormParty() ? 150u : WIDTH, 50});
        if (GmViewIsTouchLayout()) return;
        ShowTitle();
        ShowTint();
        PtRegisterMemberListMsgs(m_frame);
        FrameRegisterMsg(m_frame, FRAME_MSG_KEY_REMAP);
    }

    void Arrange(CFrameMargins& margins) override { margins.Place(GetContent(), FRAME_MARGINS_FILL); }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        CUiPanel::OnFrameMeasure(available, desired);
        // Invitations come on top, or on a small screen they would take the room of the members.
        constexpr float roomForAnswers = 88, roomForInvite = 22, roomMax = 270;
        const size_t invites =
            Child(FORMATION) && !GmViewIsTouchLayout() ? PartyCliGetInvitesReceived().size() : 0;
        const float room = invites ? roomForAnswers + roomForInvite * static_cast<float>(invites) : 0;
        desired.y = std::min(desired.y, PtGetWindowHeightMax() + std::min(room, roomMax));
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        CUiPanel::OnFrameLayout(layout);
        if (!GmViewIsTouchLayout()) FollowContent();
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(TEAMS, PARTY_NOTIFY_SPAWN,
                  [&](const GmPartySpawn& spawn) { FrameNotify(m_frame, PARTY_NOTIFY_SPAWN, spawn); });
        notify.On(TEAMS, PT_OBSERVE_NOTIFY_SHOWN, [&](uint32_t party) {
            m_team = party;
            if (GmViewIsTouchLayout()) return;
            ShowTitle();
            ShowTint();
        });
    }
    void OnFrameClose(bool&) override { FrameNotify(m_frame, PARTY_NOTIFY_CLOSE); }
    void OnFrameKeyRemap() override { ShowTitle(); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(PARTY_MSG_ACT_ON_TARGET, PtActOnTarget);
        msg.On(PARTY_MSG_SHOW_MINIONS,
               [&](bool show) { GmSend(Child(ROSTER), PT_ROSTER_MSG_SHOW_MINIONS, show); });
        msg.On(PARTY_MSG_SET_SELECTING_MISSION, [&](bool isSelecting) {
            GmSend(Child(FORMATION), PARTY_MSG_SET_SELECTING_MISSION, isSelecting);
        });
        msg.On(PARTY_MSG_SET_TEAM, [&](uint32_t party) { GmSend(Child(TEAMS), PARTY_MSG_SET_TEAM, party); });
        if (PtIsMemberListMsg(msg.GetId())) ShowTitle();
    }

private:
    static constexpr uint32_t WIDTH = 200;

    // Whenever its content changes, the window fits it again, even if the player has stretched it. It never
    // gets so low that its buttons have no room.
    void FollowContent() {
        constexpr float roomForList = 100;  // with the window's own frame
        const FrameId content = GetContent();
        const float height = FrameMeasure(content, {WIDTH, 0}).y;
        if (std::exchange(m_contentHeight, height) == height) return;
        FrameSetHeight(m_frame, 0);
        if (Child(ROSTER) || (Child(FORMATION) && !PtCanFormParty())) return;
        const float list = FrameSendMsg(content, PT_ROSTER_MSG_GET_HEIGHT);
        FrameSetDefaultSize(m_frame, {WIDTH, MathRoundToUnsigned(height - list + roomForList)});
    }
    FrameId GetContent() const {
        return Child(ROSTER) ? Child(ROSTER) : Child(FORMATION) ? Child(FORMATION) : Child(TEAMS);
    }

    CodedString GetTitle() const {
        if (CodedString team = m_team ? PtTeamGetDisplayName(m_team) : CodedString(); !team.IsEmpty())
            return team;
        return CodedString(
            MissionCliIsInOutpost() && PtCanFormParty()
                ? TextEncodeId(TEXT_PT_WINDOW_SIZE, PtPartyGetSize(PARTY_OWN), PtGetMaxPartySize())
                : TextEncodeId(TEXT_PT_WINDOW));
    }
    void ShowTitle() const {
        FrameSetTitle(m_frame, GetTitle());
        if (MissionCliIsInOutpost() || m_team) return;  // A team's name needs the room.
        FrameSetHotkeyText(m_frame, UiInputGetKeyName(CONST_KEY_PANEL_PARTY));
    }

    // Tints the window in its team's colour.
    void ShowTint() const {
        constexpr uint32_t opacity = 0xBE00'0000, opaque = 0xFF00'0000;
        if (MissionCliIsInOutpost()) return;
        const uint32_t color = MissionCliGetTeamColor(m_team ? m_team : PartyCliGetPartyId());
        UiCtlDlgSetTint(m_frame, color ? (ConstColorGetAgentColorA(color) & ~opaque) | opacity : 0);
    }

    float m_contentHeight = 0;
    uint32_t m_team = 0;  // the party of the team that an observer has chosen
};

}  // namespace

constinit const TFrameProc<> PtFrameProc = FrameProcOf<CPartyFrame>("PtFrame");
