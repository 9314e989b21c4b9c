// The offer of a way back to the outpost, for the leader to take.
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtFrame.h"

namespace {

class CRedirect final : public CUiPanel {
    enum { RETURN, OFFER };

public:
    void OnFrameCreate() {
        AddButton(RETURN, TEXT_PT_REDIRECT_GO, {.classFlags = UI_CTL_BTN_MIN_WIDTH_100});
        AddText(OFFER, TEXT_ID_EMPTY, {.styles = CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER});
        Refresh();
        FrameRegisterMsg(m_frame, UI_MSG_PARTY_LEADER);
    }
    void Arrange(CFrameMargins& margins) override {
        constexpr float width = 300;
        margins.PlaceRow(Child(OFFER),
                         {.width = margins.IsMeasuring() ? FrameExactly(width) : FrameLength()});
        if (!FrameIsShown(Child(RETURN))) return;
        margins.Shrink(8, FRAME_MARGINS_TOP);
        margins.PlaceCenteredRow(Child(RETURN));
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(RETURN, CTL_BTN_NOTIFY_CLICKED, [] { PartyCliRedirect(); });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_PARTY_LEADER, [&] { Refresh(); });
    }

private:
    void Refresh() const {
        const bool isLeader = PartyCliIsLeader();
        CtlTextSetCodedText(Child(OFFER), TextEncodeId(isLeader ? TEXT_PT_REDIRECT : TEXT_PT_REDIRECT_WAIT));
        FrameShow(Child(RETURN), isLeader);
    }
};

}  // namespace

constinit const TFrameProc<> PtRedirectProc = FrameProcOf<CRedirect>("PtRedirect");
