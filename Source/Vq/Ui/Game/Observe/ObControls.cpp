#include "Vq/Ui/Game/Observe/ObControls.h"

#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlHideUi.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Observe/Assets.h"

namespace {

class CControls final : public CUiPanel {
    enum { CAMERA, HIDE_UI };

public:
    static FrameRecipe Base() { return UiCtlPanelProc().WithFlags(UI_CTL_PANEL_DARK); }

    void OnFrameCreate() {
        FrameAddClass(m_frame, UiCtlFadePanelProc());
        Create(CAMERA, UiCtlBtnProc(TextEncodeId(TEXT_OBSERVE_CAMERA)),
               FRAME_STYLE_MEASURED | CTL_BTN_STYLE_CHECK);
        Create(HIDE_UI, UiCtlHideUiProc(), FRAME_STYLE_MEASURED);
        CtlBtnSetChecked(Child(CAMERA),
                         GmCamGetMode(CAM_MODE_DIRECTOR) && PrefGetFlag(PREF_FLAG_OBSERVE_AUTO_CAMERA));
        if (PrefGetFlag(PREF_FLAG_OBSERVE_HIDE_UI)) CtlBtnSetChecked(Child(HIDE_UI), true);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CAMERA, CTL_BTN_NOTIFY_CLICKED, [&] {
            const bool isOn = CtlBtnIsChecked(Child(CAMERA));
            CharCliObserveAutomatically(isOn);
            GmCamSetMode(CAM_MODE_DIRECTOR, isOn);
            PrefSetFlag(PREF_FLAG_OBSERVE_AUTO_CAMERA, isOn);
        });
        notify.On(HIDE_UI, CTL_BTN_NOTIFY_CLICKED,
                  [&] { PrefSetFlag(PREF_FLAG_OBSERVE_HIDE_UI, CtlBtnIsChecked(Child(HIDE_UI))); });
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float width = 130;
        CUiPanel::OnFrameMeasure(available, desired);
        desired.x = std::max(desired.x, width);
    }
    void Arrange(CFrameMargins& margins) override {
        for (const uint32_t box : {CAMERA, HIDE_UI}) margins.PlaceRow(Child(box));
    }
};

}  // namespace

constinit const TFrameProc<> ObControlsProc = FrameProcOf<CControls>("ObControls");
