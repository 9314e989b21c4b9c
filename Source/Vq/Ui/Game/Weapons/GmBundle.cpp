// The button that drops the bundle, which the player carries in place of his weapons.
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Weapons/Assets.h"
#include "Vq/Ui/Game/Weapons/GmWeaponBar.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"

namespace {

class CBundle final : public CUiPanel {
    enum { DROP };
    static constexpr float FADE_SECONDS = 0.15f;

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        Create(DROP, UiCtlBtnHolderProc(CodedString(TextEncodeId(TEXT_DROP_BUNDLE))),
               FRAME_STYLE_FILL_PARENT | FRAME_STYLE_MEASURED | UI_CTL_BTN_STYLE_FACE);
        FrameSetOpacity(Child(DROP), 0);
        FrameEnable(Child(DROP), false);
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_BUNDLE_TAKEN, UI_MSG_CHAR_BUNDLE_DROPPED);
        Show(CharCliAgentGetBundle(CharCliAgentGetControlled()));
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_CHAR_BUNDLE_TAKEN, [&](const UiAgentValue& bundle) {
            if (bundle.agent == CharCliAgentGetControlled()) Show(true);
        });
        msg.On(UI_MSG_CHAR_BUNDLE_DROPPED, [&](AgentId agent) {
            if (agent == CharCliAgentGetControlled()) Show(false);
        });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(DROP, CTL_BTN_NOTIFY_CLICKED, [] { CharCliDropBundle(); });
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = FrameMeasure(Child(DROP), available);
    }

private:
    void Show(bool isCarrying) {
        if (std::exchange(m_isShown, isCarrying) == isCarrying) return;
        FrameEnable(Child(DROP), isCarrying);
        FrameFadeOpacity(Child(DROP), !isCarrying, isCarrying, FADE_SECONDS);
    }

    bool m_isShown = false;
};

}  // namespace

constinit const TFrameProc<> GmBundleProc = FrameProcOf<CBundle>("GmBundle");
