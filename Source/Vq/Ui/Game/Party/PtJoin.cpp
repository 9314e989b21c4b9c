// The invitations and challenges that were received, and the answers to them.
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmRequest.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtBattleGuide.h"
#include "Vq/Ui/Game/Party/PtButtons.h"
#include "Vq/Ui/Game/Party/PtInvite.h"
#include "Vq/Ui/Game/Party/PtRoster.h"

namespace {

class CChallengeRow final : public CGmListRow {
    enum { TITLE };

public:
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {4, 2, 4, 2}; }
    void Arrange(CFrameMargins& margins) override { margins.PlaceRow(Child(TITLE)); }

private:
    void Build() override { GmCtlRowSetTitle(m_frame, AddText(TITLE, TEXT_ID_EMPTY)); }
    void Refresh() override {
        if (const PartyBattle* battle = PartyCliBattleGet(PtGetRowMember(GetId()).id))
            CtlTextSetCodedText(Child(TITLE), PtBattleGetTitle(*battle));
    }
};
constinit const TFrameProc<uint32_t> ChallengeRowProc = FrameProcOf<CChallengeRow>("PtChallenge");

GmListItem MakeRow(uint32_t row) {
    if (PtGetRowMember(row).kind == GM_PARTY_CHALLENGE) return ChallengeRowProc(row);
    return PtMakeMemberRow(row);
}

// With the focus it has the keyboard. Tab and the arrows lead to the other answer. A key that means nothing
// here gives the keyboard back, so that a player who would rather walk on isn't held up.
class CAnswer final : public CFrameClass {
public:
    void OnFrameKeyDown(const FrameMsgKey& key) override {
        constexpr uint32_t answering[] = {KEY_RETURN, KEY_PAD_ENTER, KEY_SPACE, KEY_SHIFT, KEY_CTRL, KEY_ALT};
        if (!FrameHasFocus(m_frame) || std::ranges::count(answering, key.key)) return;
        const bool goesOn = key.key == KEY_TAB || key.key == KEY_LEFT || key.key == KEY_RIGHT;
        Stop();
        const FrameId next = CtlGetNextSibling(m_frame);
        FrameSetFocus(!goesOn ? FrameId() : next ? next : CtlGetPrevSibling(m_frame));
    }
};
constinit const TFrameProc<> AnswerProc = FrameProcOf<CAnswer>("PtAnswer");

class CJoin final : public CUiPanel {
    enum { LIST, ACCEPT, DECLINE };

public:
    void OnFrameCreate() {
        Create(LIST,
               UiCtlViewProc({CTL_FRAMELIST_STYLE_SELECT_FIRST | CTL_FRAMELIST_STYLE_SELECT_NEIGHBOUR,
                              GmCtlGroupListProc({MakeRow})}),
               CTL_VIEW_STYLE_SCROLL_ON_RIGHT | FRAME_STYLE_MEASURED);
        GmCtlGroupListRefreshOn(Child(LIST), UI_MSG_PARTY_INVITE_IN_ADDED, UI_MSG_PARTY_INVITE_REMOVED,
                                UI_MSG_PARTY_BATTLES_CHANGED, UI_MSG_PARTY_ENTERING);
        for (const FrameMsgId id : PT_MEMBER_LIST_MSGS)
            FrameSendMsg(Child(LIST), GM_CTL_GROUP_LIST_MSG_REFRESH_ON, id);
        for (const auto& [code, caption] : {std::pair(ACCEPT, TEXT_PT_ACCEPT), {DECLINE, TEXT_PT_DECLINE}})
            FrameAddClass(AddButton(code, caption, {.classFlags = UI_CTL_BTN_SMALL}), AnswerProc());
        Refresh();
        FrameShow(m_frame, m_count > 0);
        FrameRegisterMsg(m_frame, UI_MSG_PARTY_ASSIGNED, UI_MSG_PARTY_LEADER, UI_MSG_PARTY_INVITE_IN_ADDED,
                         UI_MSG_PARTY_INVITE_REMOVED, UI_MSG_PARTY_NOTICE, UI_MSG_PARTY_BATTLES_CHANGED,
                         UI_MSG_PARTY_ENTERING, UI_MSG_PARTY_ENTER_REFUSED);
        FrameRegisterMsg(m_frame, UI_MSG_PARTY_INVITES_FOCUS);
    }

    void Arrange(CFrameMargins& margins) override {
        PtPlacePair(margins, Child(ACCEPT), Child(DECLINE));
        margins.Place(Child(LIST), FRAME_MARGINS_FILL);
    }

    void OnFrameGamepadQuery(Coord2f, FrameGamepadLanding& landing) override {
        landing.redirect = Child(ACCEPT);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_FILL, [](TArray<GmCtlGroup>& groups) {
            groups.Add({});
            for (const uint32_t party : PartyCliGetInvitesReceived())
                groups.Top().ids.Add(PtGetRow({GM_PARTY_INVITE_RECEIVED, party}));
            for (const uint32_t battle : PartyCliGetChallenges())
                groups.Top().ids.Add(PtGetRow({GM_PARTY_CHALLENGE, battle}));
        });
        notify.On(LIST, CTL_FRAMELIST_NOTIFY_SELECTED, [&] {
            // The answers are for another one now, whom the player has yet to see.
            for (const uint32_t answer : {ACCEPT, DECLINE})
                if (FrameHasFocus(Child(answer))) FrameSetFocus({});
            Refresh();
        });
        notify.On(LIST, CTL_FRAMELIST_NOTIFY_DESELECTED, [&] { Refresh(); });
        notify.On(ACCEPT, CTL_BTN_NOTIFY_CLICKED, [&] { Answer(true); });
        notify.On(DECLINE, CTL_BTN_NOTIFY_CLICKED, [&] { Answer(false); });
    }

    void OnMessage(FrameMsg& msg) override {
        if (!msg.IsBroadcast()) return;
        if (msg.On(UI_MSG_PARTY_INVITES_FOCUS, [&](bool takes, bool& isDone) {
                isDone = TakeInput(takes && PartyCliIsLeader()) || isDone;
            }))
            return;
        // Any other broadcast ends the waiting. After a refusal the invitation is still there, and can be
        // answered again.
        if (!msg.Is(UI_MSG_PARTY_INVITE_IN_ADDED)) m_answer.End();
        const size_t before = m_count;
        Refresh();
        // The window grows for another one, and comes to the front to show it.
        if (m_count > before) FrameActivate(m_frame);
    }

private:
    // The gamepad's cursor, or else the keyboard. Returns whether it is there now, or the cursor has been.
    bool TakeInput(bool takes) {
        takes = takes && m_count;
        if (takes && !FrameIsGamepadActive()) {
            FrameSetFocus(Child(ACCEPT));
            return FrameHasFocus(Child(ACCEPT));
        }
        if (takes)
            FrameGamepadRegister(m_frame);
        else if (m_hasCursor)
            FrameGamepadUnregister(m_frame);
        return std::exchange(m_hasCursor, takes) || takes;
    }

    GmPartyMember GetSelected() const { return PtRosterGetSelection(Child(LIST)); }

    void Answer(bool accepts) {
        const auto [kind, id] = GetSelected();
        if (!id || !PartyCliGetPartyId()) return;
        m_answer.Begin();
        if (kind == GM_PARTY_CHALLENGE)
            accepts ? PartyCliChallengeAccept(id) : PartyCliChallengeDecline();
        else
            accepts ? PartyCliInviteAccept(id) : PartyCliInviteDecline(id);
    }

    void Refresh() {
        const size_t count = PartyCliGetInvitesReceived().size() + PartyCliGetChallenges().Count();
        for (const uint32_t code : {ACCEPT, DECLINE}) {
            FrameShow(Child(code), PartyCliIsLeader());
            FrameEnable(Child(code), GetSelected() && !m_answer.IsWaiting());
        }
        if (!std::exchange(m_count, count) == !count) return;
        if (!count) TakeInput(false);
        FrameShow(m_frame, count > 0);
        FrameNotify(m_frame, PT_JOIN_NOTIFY_HAS_INVITES, count > 0);
    }

    size_t m_count = 0;
    bool m_hasCursor = false;  // the gamepad's
    CGmRequest m_answer{[this] { Refresh(); }};
};

}  // namespace

constinit const TFrameProc<> PtJoinProc = FrameProcOf<CJoin>("PtJoin");
