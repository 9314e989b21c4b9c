#include "Vq/Ui/Game/Hud/GmMissionProgress.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/Assets.h"
#include "Vq/Ui/Controls/UiCtlProgress.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Msg/UiMsgMission.h"

namespace {

constexpr TFrameMsg<bool> BAR_MSG_SET_UPRIGHT;

class CCaption final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= CTLTEXT_STYLE_SINGLE_LINE;
        return CtlTextProc();
    }
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {5, 2, 5, 5}; }
};
constinit const TFrameProc<> CaptionProc = FrameProcOf<CCaption>("GmMissionProgressCaption");

// A bar, with its id as child code. After its removal it keeps its last look while it fades.
class CBar final : public CUiPanel {
    enum { STRIP, CAPTION };
    static constexpr float STEPS = 2048, THICKNESS = 16;

public:
    void OnFrameCreate() {
        GmTakeMouse(m_frame, true);
        CtlProgressSetMax(Create(STRIP, UiCtlProgressFillProc()), static_cast<uint32_t>(STEPS));
        Create(CAPTION, CaptionProc(), FRAME_STYLE_MEASURED);
        Refresh();
        FrameRegisterMsg(m_frame, UI_MSG_MISSION_PROGRESS_ADDED, UI_MSG_MISSION_PROGRESS_CHANGED);
        if (m_isSmooth) FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
    }

    void OnFrameRect(const FrameMsgRectChanged&) override {
        GmCornerPlaceTip(m_frame, {GmCornerOf(m_frame).isRight, true, true});
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddArtFrameThirds(m_frame, update.frameRect, PICTURE_TIP, FRAME_CONTENT_BACKGROUND);
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = m_isUpright ? Coord2f{THICKNESS, available.y}
                              : Coord2f{available.x, FrameMeasure(Child(CAPTION), available).y + THICKNESS};
    }
    void Arrange(CFrameMargins& margins) override {
        if (!m_isUpright)
            margins.Place(Child(CAPTION), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_Y);
        margins.Place(Child(STRIP), FRAME_MARGINS_FILL);
    }

    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        m_shown.Step(update.seconds);
        Fill(m_shown.value);
    }

    void OnMessage(FrameMsg& msg) override {
        for (const auto* change : {&UI_MSG_MISSION_PROGRESS_ADDED, &UI_MSG_MISSION_PROGRESS_CHANGED})
            msg.On(*change, [&](uint32_t id) {
                if (id == FrameGetChildCode(m_frame)) Refresh();
            });
        msg.On(BAR_MSG_SET_UPRIGHT, [&](bool isUpright) {
            if (std::exchange(m_isUpright, isUpright) == isUpright) return;
            FrameShow(Child(CAPTION), !isUpright);
            FrameInvalidateSize(m_frame);
            FrameInvalidateLayout(m_frame);
        });
    }

private:
    void Fill(float value) {
        CtlProgressSetCurr(Child(STRIP), MathRoundToUnsigned(std::max(0.0f, value) * STEPS));
    }

    void Refresh() {
        const MissionProgressBar* bar = MissionCliGetProgressBar(FrameGetChildCode(m_frame));
        if (!bar) return;
        CtlTextSetCodedText(Child(CAPTION), bar->caption);
        if (bar->tooltip.IsEmpty())
            FrameClearTip(m_frame);
        else
            FrameSetTip(m_frame, 0, UiTipTextProc(bar->tooltip));

        const FrameId strip = Child(STRIP);
        m_shown.target = bar->state.value;
        if (!m_isSmooth) {
            Fill(m_shown.target);
            CtlProgressSetSpeed(strip, bar->state.ratePerSecond * STEPS);
        }
        UiCtlProgressSetRate(strip, bar->state.marker);
        FrameSendMsg(strip, UI_CTL_PROGRESS_FILL_MSG_SET_COLOR, bar->state.fillColor);
        FrameSendMsg(strip, UI_CTL_PROGRESS_FILL_MSG_SET_BORDER_COLOR, bar->state.borderColor);
    }

    const bool m_isSmooth = MissionCliGetMissionId() == MISSION_BY_KEYS;
    bool m_isUpright = false;
    TSpringDamp<float> m_shown{0.5f, 0, 0, 0};
};
constinit const TFrameProc<> BarProc = FrameProcOf<CBar>("GmMissionProgressBar");

class CMeter final : public CFrameClass {
    static constexpr uint32_t BARS = 32;

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        for (uint32_t id = 0; id < BARS; ++id)
            if (MissionCliGetProgressBar(id)) Add(id);
        FrameRegisterMsg(m_frame, UI_MSG_MISSION_PROGRESS_ADDED, UI_MSG_MISSION_PROGRESS_REMOVED);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override { desired = available; }
    void OnFrameRect(const FrameMsgRectChanged&) override { FrameInvalidateLayout(m_frame); }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const GmCorner corner = GmCornerOf(m_frame);
        const bool isUpright = layout.size.y >= layout.size.x;
        Coord2f way = {};
        for (const FrameId bar : CtlGetChildren(m_frame)) {
            FrameSendMsg(bar, BAR_MSG_SET_UPRIGHT, isUpright);
            const Coord2f size = FrameMeasure(bar, layout.size), far = layout.size - size - way;
            FrameSetPosSize(bar, {corner.isRight ? far.x : way.x, corner.isLow ? way.y : far.y}, size);
            way += isUpright ? Coord2f{size.x + 2, 0} : Coord2f{0, size.y + 3};
        }
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_MISSION_PROGRESS_ADDED, [&](uint32_t id) { Add(id); });
        msg.On(UI_MSG_MISSION_PROGRESS_REMOVED, [&](uint32_t id) {
            if (Child(id)) FrameFadeOpacity(Child(id), 1, 0, 0.4f, FRAME_FADE_DESTROY);
        });
    }

private:
    void Add(uint32_t id) {
        if (!Child(id)) FrameSetOpacity(Create(id, BarProc(), FRAME_STYLE_PARENT_LAYOUT), 0);
        FrameFadeOpacity(Child(id), 0, 1, 0.2f);
    }
};

}  // namespace

constinit const TFrameProc<> GmMissionProgressProc = FrameProcOf<CMeter>("GmMissionProgress");
