// The invitations that were received, and the answers to them.
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmRequest.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtButtons.h"
#include "Vq/Ui/Game/Party/PtInvite.h"
#include "Vq/Ui/Game/Party/PtRoster.h"

namespace {

class CJoin final : public CUiPanel {
    enum { LIST, ACCEPT, DECLINE };

public:
    void OnFrameCreate() {
        const auto makeRow = [](uint32_t row) { return PtMakeMemberRow(row); };
        Create(LIST,
               UiCtlViewProc({CTL_FRAMELIST_STYLE_SELECT_FIRST | CTL_FRAMELIST_STYLE_SELECT_NEIGHBOUR,
                              GmCtlGroupListProc({makeRow})}),
               CTL_VIEW_STYLE_SCROLL_ON_RIGHT | FRAME_STYLE_MEASURED);
        GmCtlGroupListRefreshOn(Child(LIST), UI_MSG_PARTY_INVITE_IN_ADDED, UI_MSG_PARTY_INVITE_REMOVED);
        for (const FrameMsgId id : PT_MEMBER_LIST_MSGS)
            FrameSendMsg(Child(LIST), GM_CTL_GROUP_LIST_MSG_REFRESH_ON, id);
        AddButton(ACCEPT, TEXT_PT_ACCEPT, {.classFlags = UI_CTL_BTN_SMALL});
        AddButton(DECLINE, TEXT_PT_DECLINE, {.classFlags = UI_CTL_BTN_SMALL});
        Refresh();
        FrameShow(m_frame, m_hasInvites);
        FrameRegisterMsg(m_frame, UI_MSG_PARTY_ASSIGNED, UI_MSG_PARTY_LEADER, UI_MSG_PARTY_INVITE_IN_ADDED,
                         UI_MSG_PARTY_INVITE_REMOVED, UI_MSG_PARTY_NOTICE);
    }

    void Arrange(CFrameMargins& margins) override {
        PtPlaceButtons(margins, {Child(DECLINE), Child(ACCEPT)}, FrameAtLeast(100));
        margins.Place(Child(LIST), FRAME_MARGINS_FILL);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_FILL, [](TArray<GmCtlGroup>& groups) {
            groups.Add({});
            for (const uint32_t party : PartyCliGetInvitesReceived())
                groups.Top().ids.Add(PtGetRow({GM_PARTY_INVITE_RECEIVED, party}));
        });
        notify.On(LIST, CTL_FRAMELIST_NOTIFY_SELECTED, [&] { Refresh(); });
        notify.On(LIST, CTL_FRAMELIST_NOTIFY_DESELECTED, [&] { Refresh(); });
        // Another one may take its place before the button is let go.
        for (const uint32_t code : {ACCEPT, DECLINE})
            notify.On(code, FRAME_NOTIFY_MOUSE_DOWN, [&] { m_pressedFor = GetSelected(); });
        notify.On(ACCEPT, CTL_BTN_NOTIFY_CLICKED, [&] { Answer(PartyCliInviteAccept); });
        notify.On(DECLINE, CTL_BTN_NOTIFY_CLICKED, [&] { Answer(PartyCliInviteDecline); });
    }

    void OnMessage(FrameMsg& msg) override {
        if (!msg.IsBroadcast()) return;
        // Any other broadcast ends the waiting. After a refusal the invitation is still there, and can be
        // answered again.
        if (!msg.Is(UI_MSG_PARTY_INVITE_IN_ADDED)) m_answer.End();
        Refresh();
    }

private:
    uint32_t GetSelected() const { return PtRosterGetSelection(Child(LIST)).id; }

    void Answer(void (*answer)(uint32_t party)) {
        const uint32_t party = GetSelected();
        const bool isMeant = std::exchange(m_pressedFor, {}).value_or(party) == party;
        if (!party || !isMeant || !PartyCliGetPartyId()) return;
        m_answer.Begin();
        answer(party);
    }

    void Refresh() {
        for (const uint32_t code : {ACCEPT, DECLINE}) {
            FrameShow(Child(code), PartyCliIsLeader());
            FrameEnable(Child(code), GetSelected() && !m_answer.IsWaiting());
        }
        const bool hasInvites = !PartyCliGetInvitesReceived().empty();
        if (std::exchange(m_hasInvites, hasInvites) == hasInvites) return;
        FrameShow(m_frame, hasInvites);
        FrameNotify(m_frame, PT_JOIN_NOTIFY_HAS_INVITES, hasInvites);
    }

    bool m_hasInvites = false;
    std::optional<uint32_t> m_pressedFor;  // no value for a key
    CGmRequest m_answer{[this] { Refresh(); }};
};

}  // namespace

constinit const TFrameProc<> PtJoinProc = FrameProcOf<CJoin>("PtJoin");
