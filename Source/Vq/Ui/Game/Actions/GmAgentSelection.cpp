#include "Vq/Ui/Game/Actions/GmAgentSelection.h"

#include "Engine/Agent/Agent.h"
#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Protocol/CharClassMsg.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Actions/Assets.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmPanels.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"

namespace {

// ARGB; 0 for a target without a team.
uint32_t GetTint(AgentId target) {
    if (!MissionCliIsInGameMap() || !AvIsChar(target) || ConstCharIsNonPlayerTag(AgentGetTeamToken(target)))
        return 0;
    if (MissionCliGetMissionFlags() & GM_MISSION_FLAG_SHOWPIECE &&
        AvCharGetAllegiance(target) != CHAR_ALLEGIANCE_FOE)
        return 0;
    return (AvCharGetColor(target, AV_COLOR_MARKER) & 0xFFFFFF) | 0x8000'0000;
}

class CClearButton final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlBtnProc(); }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        desired = {16, 16};
        Stop();
    }
    void OnFrameGetInsets(FrameInsets&) override { Stop(); }
    void OnFrameMouseFocus(bool) override { FrameClearContent(m_frame); }
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        const uint32_t image = CtlBtnIsPushed(m_frame) ? 2 : FrameHasMouseFocus(m_frame) ? 1 : 0;
        model = FrameAddImage(m_frame, draw.rect, UiArtGetImages<PICTURE_CLEAR_TARGET>(), image, draw.layer);
        Stop();
    }
};
constinit const TFrameProc<> GmAgentSelectionButtonProc = FrameProcOf<CClearButton>("GmAgentSelectionButton");

class CAgentSelection final : public CFrameClass {
    enum { STATUS, GROUND, CLEAR };

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        GmCreate(m_frame, STATUS, GmPanelsGet().targetStatus(), FRAME_STYLE_PARENT_LAYOUT);
        FrameSetLayer(Create(GROUND, UiCtlTipProc(), FRAME_STYLE_FILL_PARENT), -1);
        FrameSetLayer(Create(CLEAR, GmAgentSelectionButtonProc(), FRAME_STYLE_PARENT_LAYOUT), 1);
        FrameRegisterMsg(m_frame, UI_MSG_TARGET_CHANGED);
        Refresh();
    }

    void OnFrameGetInsets(FrameInsets& insets) override { insets = {0, 1, 0, 2}; }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = {available.x, std::min(0.2f * available.x, available.y)};
    }
    void Arrange(CFrameMargins& margins) override {
        const bool isCompact = HasStyle(AGENT_SELECTION_STYLE_COMPACT);
        margins.Shrink(isCompact ? 3 : 7, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        margins.Shrink(isCompact ? 3 : 9, FRAME_MARGINS_BOTTOM | FRAME_MARGINS_TOP);
        margins.Place(Child(CLEAR), FRAME_MARGINS_RIGHT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X);
        margins.Place(Child(STATUS), FRAME_MARGINS_FILL);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_TARGET_CHANGED, [&] { Refresh(); });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CLEAR, CTL_BTN_NOTIFY_CLICKED, [] { AvSetTarget(0); });
    }

private:
    void Refresh() {
        const AgentId target = AvGetTarget();
        const bool isShown = target && AvGetManualTarget();
        const FrameId status = Child(STATUS);
        GmSend(status, GM_MSG_SET_AGENT, target);
        if (isShown) {
            // Blinks for another target, which may have the same name.
            if (status && FrameIsShown(status))
                FrameFadeOpacity(status, 0.65f, 1, 0.25f, FRAME_FADE_FROM_SOURCE);
            UiCtlTipSetFill(Child(GROUND), GetTint(target));
        }
        for (const FrameId child : CtlGetChildren(m_frame)) FrameShow(child, isShown);
    }
};

}  // namespace

constinit const TFrameProc<> GmAgentSelectionProc = FrameProcOf<CAgentSelection>("GmAgentSelection");
