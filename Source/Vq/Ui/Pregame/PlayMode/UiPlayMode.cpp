#include "Vq/Ui/Pregame/PlayMode/UiPlayMode.h"

#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiCtlText.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Pregame/Cards/UiCardSelect.h"
#include "Vq/Ui/Pregame/PlayMode/Assets.h"

namespace {

class CPlayMode final : public CUiPanel {
    enum : uint32_t { TITLE = 1, CARDS, BACK, NEXT };
    enum : uint32_t { CARD_PVM, CARD_PVP };

public:
    void OnFrameCreate() {
        AddButton(BACK, TEXT_BACK, {.styles = CTL_BTN_STYLE_CANCEL, .name = u"Back"});
        AddButton(NEXT, TEXT_NEXT, {.styles = CTL_BTN_STYLE_DEFAULT, .name = u"Next"});
        Create(TITLE, UiCtlTextStripProc(TextEncodeId(TEXT_PLAY_MODE_TITLE)),
               CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER, u"Title");
        FrameSetLayer(Child(TITLE), 1);

        const FrameId cards =
            Create(CARDS, UiCardSelectProc({.cardSize = {0.6f, 0.6f}, .endDepth = -0.2f, .visibleCards = 4}),
                   FRAME_STYLE_FILL_PARENT);
        FrameSetLayer(cards, -1);
        FrameSetTextStyle(cards, TEXT_STYLE_BANNER_SUB);
        UiCardSelectAdd(cards, {UiCardCreateMaterial(PICTURE_PLAY_MODE_PVM)});
        UiCardSelectSetText(cards, CARD_PVM, TextEncodeId(TEXT_PLAY_MODE_PVM));
        UiCardSelectAdd(cards, {UiCardCreateMaterial(PICTURE_PLAY_MODE_PVP)});
        UiCardSelectSetText(cards, CARD_PVP, TextEncodeId(TEXT_PLAY_MODE_PVP));
        UiCardSelectSetSelection(cards, CARD_PVM);
        FrameSetForm(m_frame, u"CharCreate-PvpPvm");
        FrameGamepadRegister(m_frame);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            UiArtDrawBanner(m_frame, update.size.x, FRAME_CONTENT_BACKGROUND);
    }

    void OnFrameShow(bool show) override {
        if (show) FrameSendMsg(Child(CARDS), UI_CARD_MSG_RESTART_INTRO);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CARDS, UI_CARD_NOTIFY_SELECTED, [&](const UiCardChoice& choice) {
            if (choice.isActivated) Proceed();
        });
        notify.On(BACK, CTL_BTN_NOTIFY_CLICKED, [&] {
            UiPlaySound(SOUND_CLICK);
            FrameEnable(m_frame, false);
            FrameNotify(m_frame, UI_PLAY_MODE_NOTIFY_BACK);
        });
        notify.On(NEXT, CTL_BTN_NOTIFY_CLICKED, [&] {
            UiPlaySound(SOUND_CLICK);
            Proceed();
        });
    }

private:
    void Proceed() const {
        FrameNotify(m_frame, UI_PLAY_MODE_NOTIFY_CHOSEN, UiCardSelectGetSelection(Child(CARDS)) == CARD_PVP);
    }
};

}  // namespace

constinit const TFrameProc<> UiPlayModeProc = FrameProcOf<CPlayMode>("CharCreate-PvpPvm");
