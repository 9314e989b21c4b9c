#include "Vq/Ui/Game/Hud/GmLevelProgress.h"

#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlProgress.h"
#include "Vq/Ui/Game/Hud/Assets.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmHudMsg.h"
#include "Vq/Ui/Game/Panels/GmRosterMsg.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

class CLevelProgress final : public CFrameClass {
    enum { BUTTON, BAR };

public:
    void OnFrameCreate() {
        const FrameId bar = Create(BAR, UiCtlProgressStatProc(),
                                   FRAME_STYLE_FILL_PARENT | UI_CTL_PROGRESS_STAT_STYLE_THIN_FRAME);
        UiCtlProgressStatSetSkin(bar, UI_STAT_SKIN_EXPERIENCE);
        Refresh();
        ShowButton();
        FrameRegisterMsg(m_frame, UI_MSG_ATTRIB_POINTS, UI_MSG_CHAR_STAT_CHANGED, UI_MSG_PREF_CHANGED);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = GmMeasureThinBar(available);
    }
    void OnFrameRect(const FrameMsgRectChanged&) override { FrameInvalidateLayout(m_frame); }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        if (!Child(BUTTON)) return;
        const GmCorner corner = GmCornerOf(m_frame);
        Coord2f size = FrameMeasureUnbounded(Child(BUTTON));
        if (!corner.isTall) size.x = std::max(size.x, layout.size.x);
        const float room = layout.size.x - size.x;
        FrameSetPosSize(Child(BUTTON),
                        {corner.isTall    ? room / 2
                         : corner.isRight ? room
                                          : 0,
                         corner.isLow ? layout.size.y + 1 : -1 - size.y},
                        size);
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        const AgentId own = CharCliAgentGetControlled();
        if (mouse.button != MOUSE_LEFT || !AvValidate(own)) return;
        AvSetTarget(own);
        if (GmChatIsCallKeyDown()) CharCliSendCallout(CHAR_CALLOUT_EXPERIENCE, own);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(BUTTON, CTL_BTN_NOTIFY_CLICKED, [&] {
            PrefSetFlag(PREF_FLAG_HINT_ATTRIBUTES, false);
            FrameNotify(m_frame, LEVEL_PROGRESS_NOTIFY_SPEND);
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_CHAR_STAT_CHANGED, [&](uint32_t stat) {
            if (stat == CHAR_STAT_EXPERIENCE || stat == CHAR_STAT_LEVEL) Refresh();
            if (stat == CHAR_STAT_LEVEL) PrefSetFlag(PREF_FLAG_HINT_ATTRIBUTES, true);
        });
        msg.On(UI_MSG_ATTRIB_POINTS, [&](const UiAgentValue& points) {
            if (points.agent == CharCliAgentGetControlled() && !points.value)
                PrefSetFlag(PREF_FLAG_HINT_ATTRIBUTES, false);
        });
        msg.On(UI_MSG_PREF_CHANGED, [&] { ShowButton(); });
    }

private:
    void Refresh() {
        GmShowExperience(Child(BAR));
        CtlProgressSetCodedText(Child(BAR), TextEncodeId(TEXT_LEVEL_BAR, CharCliGetStat(CHAR_STAT_LEVEL)));
    }

    void ShowButton() const {
        if (!PrefGetFlag(PREF_FLAG_HINT_ATTRIBUTES)) return FrameDestroy(Child(BUTTON));
        if (Child(BUTTON)) return;
        Create(BUTTON, UiCtlBtnHolderProc(TextEncodeId(TEXT_LEVEL_SPEND)),
               FRAME_STYLE_POPUP | FRAME_STYLE_PARENT_LAYOUT | UI_CTL_BTN_STYLE_FACE);
        FrameInvalidateLayout(m_frame);
    }
};

}  // namespace

constinit const TFrameProc<> GmLevelProgressProc = FrameProcOf<CLevelProgress>("GmLevelProgress");
