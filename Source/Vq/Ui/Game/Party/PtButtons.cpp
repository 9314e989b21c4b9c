#include "Vq/Ui/Game/Party/PtButtons.h"

#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtSearch.h"
#include "Vq/Ui/Game/Party/PtUtil.h"
#include "Vq/Ui/Msg/UiMsgChar.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

class CPartyButton final : public CFrameClass {
public:
    static FrameRecipe Base(EPtButton button, uint32_t& styles) {
        constexpr TextId captions[] = {TEXT_PT_REMOVE, TEXT_PT_LEAVE, TEXT_PT_SEARCH};
        styles |= UI_CTL_BTN_STYLE_FACE;
        return UiCtlBtnProc(CodedString(TextEncodeId(captions[button])));
    }

    void OnFrameCreate(EPtButton button) {
        m_button = button;
        // In the touch layout four buttons stand side by side.
        if (GmViewIsTouchLayout()) FrameSetTextStyle(m_frame, TEXT_STYLE_SMALL);
        Refresh();
        PtRegisterMemberListMsgs(m_frame);
        FrameRegisterMsg(m_frame, UI_MSG_PARTY_ASSIGNED, UI_MSG_PARTY_LEADER, UI_MSG_PARTY_MEMBERSHIP_LOCK);
        if (button != PT_BUTTON_SEARCH) return;
        FrameRegisterMsg(m_frame, UI_MSG_PARTY_SEARCH_OPENED, UI_MSG_PARTY_SEARCH_CLOSED);
        CtlBtnSetChecked(m_frame, FrameBroadcastMsg(UI_MSG_PARTY_SEARCH_IS_OPEN));
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        constexpr float fingerEdge = 48;
        PassOn();
        if (GmViewIsTouchLayout())
            desired = {std::max(desired.x, fingerEdge), std::max(desired.y, fingerEdge)};
    }
    void OnFrameNotifySelf(FrameNotifyMsg& notify) override {
        notify.On(CTL_BTN_NOTIFY_CLICKED, [&] { Act(); });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(PT_BUTTON_MSG_SET_MEMBER, [&](const GmPartyMember& member) { m_member = member; });
        // The button stays pressed while the search is open.
        msg.On(UI_MSG_PARTY_SEARCH_OPENED, [&] { CtlBtnSetChecked(m_frame, true); });
        msg.On(UI_MSG_PARTY_SEARCH_CLOSED, [&] { CtlBtnSetChecked(m_frame, false); });
        if (msg.Is(PT_BUTTON_MSG_SET_MEMBER) || msg.IsBroadcast()) Refresh();
    }

private:
    void Act() {
        switch (m_button) {
            // Clears the member, so that a second press doesn't send the same again.
            case PT_BUTTON_REMOVE: PtSelectionRemove(std::exchange(m_member, {})); return Refresh();
            case PT_BUTTON_LEAVE:
                if (!PartyCliGetPartyId()) return;
                PartyCliLeave();
                return CharCliHeroKick(HEROES);
            case PT_BUTTON_SEARCH: return FrameBroadcastMsg(UI_MSG_PARTY_SEARCH_TOGGLE);
        }
    }

    void Refresh() const {
        const size_t members = PartyCliGetPlayers(PARTY_OWN).size() + PartyCliGetHeroes(PARTY_OWN).size() +
                               PartyCliGetHenchmen(PARTY_OWN).size();
        FrameShow(m_frame, !PartyCliIsMembershipLocked() && (m_button != PT_BUTTON_LEAVE || members > 1));
        FrameEnable(m_frame, m_button != PT_BUTTON_REMOVE || PtSelectionCanRemove(m_member));
        if (!GmViewIsTouchLayout()) FrameSetTip(m_frame, 0, UiTipTextProc(TextEncodeId(GetTip())));
    }

    TextId GetTip() const {
        if (m_button == PT_BUTTON_SEARCH) return TEXT_DLG_PARTY_SEARCH;
        if (m_button == PT_BUTTON_LEAVE) return TEXT_PT_LEAVE_TIP;
        if (PtSelectionCanRemove(m_member))
            return m_member.kind == GM_PARTY_INVITE_SENT ? TEXT_PT_WITHDRAW : TEXT_PT_REMOVE;
        if (!m_member || (m_member.kind == GM_PARTY_PLAYER && PartyCliIsLeader())) return TEXT_PT_REMOVE;
        return m_member.kind == GM_PARTY_HERO ? TEXT_PT_NOT_YOUR_HERO : TEXT_PT_NOT_LEADER;
    }

    EPtButton m_button = {};
    GmPartyMember m_member;
};

class CModeBar final : public CUiPanel {
    enum { NORMAL, HARD, NAME };  // NORMAL and HARD are the values of the mode

public:
    void OnFrameCreate() {
        const bool isTouch = GmViewIsTouchLayout();
        const float edge = isTouch ? 36 : 24;
        for (const uint32_t mode : {NORMAL, HARD}) {
            Create(mode,
                   GmCtlPictureBtnProc(
                       {.cells = {.sheet = PICTURE_PT_MODES, .checked = 1, .disabled = 2, .first = 3 * mode},
                        .size = {edge, edge}}),
                   CTL_BTN_STYLE_CLICK_ON_PRESS | FRAME_STYLE_MEASURED);
            if (!isTouch) FrameSetTip(Child(mode), 0, UiTipTextProc(TextEncodeId(NAMES[mode])));
        }
        if (!isTouch) AddText(NAME, TEXT_ID_EMPTY);
        Refresh();
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_PARTY_MODE_CHOICE, UI_MSG_PARTY_MODE, UI_MSG_PARTY_ASSIGNED,
                         UI_MSG_PARTY_LEADER, UI_MSG_PARTY_MEMBERSHIP_LOCK);
    }

    void Arrange(CFrameMargins& margins) override {
        for (const uint32_t code : {NORMAL, HARD, NAME})
            margins.Place(Child(code), FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (const uint32_t mode : {NORMAL, HARD})
            notify.On(mode, CTL_BTN_NOTIFY_CLICKED, [&] {
                if (PartyCliGetPartyId() && PartyCliIsHardMode() != (mode == HARD))
                    PartyCliSetHardMode(mode == HARD);
                Refresh();
            });
    }
    void OnMessage(FrameMsg& msg) override {
        if (msg.IsBroadcast()) Refresh();
    }

private:
    static constexpr TextId NAMES[] = {TEXT_PT_NORMAL_MODE, TEXT_PT_HARD_MODE};

    void Refresh() const {
        FrameShow(m_frame, CharCliGetPartyModeChoice());
        FrameInvalidateSize(m_frame);  // or it would cover the buttons around it
        const uint32_t chosen = PartyCliIsHardMode() ? HARD : NORMAL;
        for (const uint32_t mode : {NORMAL, HARD}) {
            CtlBtnSetChecked(Child(mode), mode == chosen);
            FrameEnable(Child(mode), PartyCliIsLeader() && !PartyCliIsMembershipLocked());
        }
        if (Child(NAME)) CtlTextSetCodedText(Child(NAME), TextEncodeId(NAMES[chosen]));
    }
};

}  // namespace

constinit const TFrameProc<EPtButton> PtPartyButtonProc = FrameProcOf<CPartyButton>("PtPartyButton");
constinit const TFrameProc<> PtModeBarProc = FrameProcOf<CModeBar>("PtModeBar");

void PtPlaceButtons(CFrameMargins& margins, std::initializer_list<FrameId> buttons, FrameLength width) {
    for (const FrameId button : buttons)
        if (button && FrameIsShown(button))
            margins.Place(button, FRAME_MARGINS_BOTTOM | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_Y,
                          {width});
}
