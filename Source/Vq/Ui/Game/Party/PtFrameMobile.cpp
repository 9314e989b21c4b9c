// The party in the touch layout: its window without a border, and above it the invitations, or the choice of
// the mode.
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Party/PtButtons.h"
#include "Vq/Ui/Game/Party/PtFrame.h"
#include "Vq/Ui/Game/Party/PtInvite.h"
#include "Vq/Ui/Game/Party/PtUtil.h"

namespace {

class CPartyFrameMobile final : public CUiPanel {
    enum { WINDOW, JOIN, MODE };

public:
    void OnFrameCreate() {
        Create(WINDOW, PtFrameProc(), FRAME_STYLE_MEASURED);
        if (!PtCanFormParty() || MissionCliIsObserver()) return;
        AddBar(JOIN, PtJoinProc());
        ShowMode();
    }

    void Arrange(CFrameMargins& margins) override {
        for (const uint32_t bar : {MODE, JOIN})
            if (Child(bar) && FrameIsShown(Child(bar))) margins.PlaceRow(Child(bar));
        // A long list scrolls instead of growing further.
        const float room = margins.IsMeasuring() ? FRAME_LENGTH_UNBOUNDED : margins.GetRect().Height();
        const FrameLength height = m_height ? FrameExactly(std::min(m_height, room)) : FrameAtMost(room);
        margins.PlaceRow(Child(WINDOW), {.height = height});
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (notify.childCode == WINDOW && !notify.IsOfEngine()) FrameNotify(m_frame, notify.GetContent());
        notify.On(JOIN, PT_JOIN_NOTIFY_HAS_INVITES, [&] { ShowMode(); });
    }
    void OnMessage(FrameMsg& msg) override {
        if (msg.On(PARTY_MSG_SET_HEIGHT, [&](float height) { m_height = height; }))
            CtlInvalidate(m_frame);
        else if (!msg.IsOfEngine() && !msg.IsBroadcast())
            FrameSendMsg(Child(WINDOW), msg);
    }

private:
    void AddBar(uint32_t code, const FrameRecipe& recipe) const {
        FrameAddClass(Create(code, recipe, FRAME_STYLE_MEASURED),
                      UiCtlPanelProc().WithFlags(UI_CTL_PANEL_FRAMED));
    }
    // The choice of the mode has room only without invitations. In an outpost it is part of the window.
    void ShowMode() const {
        FrameDestroy(Child(MODE));
        if (MissionCliIsInGameMap() && !FrameIsShown(Child(JOIN))) AddBar(MODE, PtModeBarProc());
    }

    float m_height = 0;
};

}  // namespace

constinit const TFrameProc<> PtFrameMobileProc = FrameProcOf<CPartyFrameMobile>("PtFrameMobile");
