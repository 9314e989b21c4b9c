#include "Vq/Ui/Game/Party/PtInvite.h"

#include "Base/Rtl/Time.h"
#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"
#include "Vq/Ui/Game/Panels/GmCtlEdit.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtUtil.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"

namespace {

class CInvite final : public CUiPanel {
    enum { SEND, NAME };
    static constexpr size_t NAME_SIZE = 20;
    // After an invitation, further clicks are ignored for so long: a double click shall invite once.
    static constexpr uint32_t PAUSE_MS = 1000;

public:
    void OnFrameCreate(bool offersTarget) {
        m_offersTarget = offersTarget;
        Create(SEND,
               GmCtlPictureBtnProc({{.sheet = PICTURE_PT_SIGNS, .atRest = 6, .pushed = 7, .disabled = 8}}),
               FRAME_STYLE_MEASURED);
        FrameSetTip(Child(SEND), 0, UiTipTextProc(TextEncodeId(TEXT_PT_INVITE)));
        CtlEditSetMaxLength(Create(NAME, GmCtlEditProc().WithFlags(GM_CTL_EDIT_KEEP_ON_ENTER),
                                   CTL_EDIT_STYLE_ALPHA | CTL_EDIT_STYLE_NUMERIC | CTL_EDIT_STYLE_MULTIWORD |
                                       CTL_EDIT_STYLE_CAPITALIZE | CTL_EDIT_STYLE_ENABLE_IME),
                            NAME_SIZE);
        Refresh();
        PtRegisterMemberListMsgs(m_frame);
        FrameRegisterMsg(m_frame, UI_MSG_TARGET_CHANGED, UI_MSG_PARTY_ASSIGNED, UI_MSG_PARTY_LEADER,
                         UI_MSG_PARTY_MEMBERSHIP_LOCK, UI_MSG_PARTY_INVITE_OUT_ADDED,
                         UI_MSG_PARTY_INVITE_REMOVED);
    }

    void Arrange(CFrameMargins& margins) override {
        margins.Place(Child(SEND), FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X);
        margins.Shrink(4, FRAME_MARGINS_LEFT);
        margins.Place(Child(NAME), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(SEND, CTL_BTN_NOTIFY_CLICKED, [&] { Send(); });
        notify.On(NAME, CTL_EDIT_NOTIFY_ENTER, [&] {
            Send();
            FrameSetFocus({});
        });
        notify.On(NAME, CTL_EDIT_NOTIFY_CHANGED, [&] { Refresh(); });
        notify.On(NAME, CTL_EDIT_NOTIFY_BLUR, [&] {
            CtlEditSetText(Child(NAME), {});
            Refresh();
        });
    }
    void OnMessage(FrameMsg& msg) override {
        if (msg.IsBroadcast()) Refresh();
    }

private:
    void Refresh() {
        const GmPartyMember target = m_offersTarget ? PtMemberOfAgent(AvGetTarget()) : GmPartyMember();
        const GmPartyMember offered = PtCanAdd(target) ? target : GmPartyMember();
        if (std::exchange(m_offered, offered) != offered) m_lastSendMs.reset();
        const bool mayInvite = PtMayInvite();
        CtlEditSetHint(Child(NAME), offered ? PtGetMemberName(offered) : CodedString());
        FrameEnable(Child(NAME), mayInvite);
        FrameEnable(Child(SEND), mayInvite && (offered || CtlEditGetTextLength(Child(NAME))));
    }

    void Send() {
        const uint32_t nowMs = TimeGetMs();
        if (!PtMayInvite() || (m_lastSendMs && nowMs - *m_lastSendMs < PAUSE_MS)) return;
        m_lastSendMs = nowMs;
        const std::u16string name = CtlEditGetText(Child(NAME));
        name.empty() ? PtInvite(m_offered) : PartyCliInviteByName(name);
    }

    bool m_offersTarget = false;
    GmPartyMember m_offered;
    std::optional<uint32_t> m_lastSendMs;
};

}  // namespace

constinit const TFrameProc<bool> PtInviteProc = FrameProcOf<CInvite>("PtInvite");
