#include "Engine/Controls/Basic/CtlTextBtn.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Sound/SndCache.h"
#include "Engine/Text/Assets.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlUrl.h"
#include "Vq/Ui/Sound/Assets.h"

namespace {

class CWindow final : public CFrameClass {
public:
    static FrameRecipe Base() { return UiCtlDlgProc().WithFlags(UI_CTL_DLG_TITLE | UI_CTL_DLG_CLOSE); }

    void OnFrameCreate() {
        uint32_t code = 0;
        for (const uint32_t styles : {0u, CTL_BTN_STYLE_CHECK, 0u}) {
            const float x = 100.0f * float(code);
            FrameSetPosSize(Create(code++, UiCtlBtnProc(TextEncodeId(TEXT_OK)), styles), {x, 0}, {90, 40});
        }
        FrameSetPosSize(Create(code, UiCtlLinkProc(TextEncodeId(TEXT_OK))), {0, 60}, {90, 40});
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(2, CTL_BTN_NOTIFY_CLICKED, [] { UiPlaySound(SOUND_CARD_SELECT); });
    }
};
constinit const TFrameProc<> WindowProc = FrameProcOf<CWindow>("Window");

}  // namespace

TEST(ControlSounds, EachActIsAnsweredByOneSound) {
    CClientStage stage({.screens = {}});
    SndSetDeviceChoice(SND_DEVICE_MUTE);
    SndInit(1);
    constexpr FileId sounds[] = {SOUND_CONTROL_CLICK, SOUND_CONTROL_TICK, SOUND_CONTROL_OPENED,
                                 SOUND_CONTROL_CLOSED, SOUND_CARD_SELECT};
    const auto expectOnly = [&](FileId expected) {
        for (const FileId sound : sounds)
            EXPECT_EQ(!SndCacheFind(sound, SND_TYPE_INTERFACE | SND_FLAG_UNIQUE), sound == expected)
                << expected << " " << sound;
        SndStopAll(0);
    };
    const UiTarget window = stage.ui.Open(WindowProc(), {100, 100, 500, 300});
    expectOnly(SOUND_CONTROL_OPENED);
    for (const auto& [button, sound] :
         {std::pair{0u, SOUND_CONTROL_CLICK}, {1u, SOUND_CONTROL_TICK}, {2u, SOUND_CARD_SELECT}}) {
        FrameSendMsg(FrameGetChild(window, button), CTL_BTN_MSG_CLICK);
        stage.ui.Step();
        expectOnly(sound);
    }
    FrameSendMsg(FrameGetChild(window, 3), CTL_TEXTBTN_MSG_CLICK);
    stage.ui.Step();
    expectOnly(SOUND_CONTROL_CLICK);
    FrameDestroy(window);
    stage.ui.Step();
    expectOnly(SOUND_CONTROL_CLOSED);
    SndSetDeviceChoice(SND_DEVICE_DEFAULT);
}
