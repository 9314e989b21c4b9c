// The effects' icons that stand for no skill: the mission, a counter, and morale.

#include "Base/Rtl/Format.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlProgress.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Effects/Assets.h"
#include "Vq/Ui/Game/Effects/GmEffectFloater.h"
#include "Vq/Ui/Game/Effects/GmEffectIcon.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Icons/UiIcon.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"

namespace {

HFrameImageList CreateFramedImages(std::initializer_list<PictureAsset> pictures) {
    const HFrameImageList list =
        UiIconCreateOverlay(static_cast<uint32_t>(pictures.size()), UI_ICON_LIST_COLOR);
    for (uint32_t image = 0; const PictureAsset& picture : pictures)
        UiIconSetOverlayImage(list, image++, picture);
    return list;
}

// A picture with a number on it.
class CStateIcon : public CGmEffectIcon {
public:
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT && GmChatIsCallKeyDown()) CharCliSendCallout(m_callout, m_agent);
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const Coord2f text = FrameMeasureUnbounded(Child(TEXT));
        FrameSetPosSize(Child(TEXT), {(layout.size.x - text.x) / 2, 0}, text);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        CGmEffectIcon::OnFrameNotify(notify);
        notify.On(POP_IN, EFFECT_FLOATER_NOTIFY_DONE, [&] { Refresh(); });
    }

protected:
    virtual void Refresh() = 0;

    void Build(AgentId agent, ECharCallout callout) {
        m_agent = agent;
        m_callout = callout;
        Create(IMAGE, UiCtlImageFitProc({UI_IMAGE_FIT_STRETCH}), FRAME_STYLE_FILL_PARENT);
        FrameSetLayer(
            AddText(TEXT, CodedView(),
                    {TEXT_STYLE_BODY, UI_COLOR_WHITE, GR_FONT_FLAG_OUTLINE, CTLTEXT_STYLE_SINGLE_LINE}),
            1);
    }

    void Show(const HFrameImageList& list, uint32_t image, CodedView text) {
        CtlImageListSetImage(Child(IMAGE), list, image);
        CtlTextSetCodedText(Child(TEXT), text);
        FrameShow(Child(TEXT), true);
        RefreshTip();
    }

    HGrModel BuildModel() override {
        const CtlImage image = CtlImageListGetImage(Child(IMAGE));
        return GmEffectBuildModel(image.list, image.index.value_or(0));
    }

    bool IsOwn() const { return m_agent == CharCliAgentGetControlled(); }

    AgentId m_agent = 0;

private:
    ECharCallout m_callout = {};
};

class CCounterIcon final : public CStateIcon {
public:
    struct Shared {
        HFrameImageList images = CreateFramedImages({PICTURE_EFFECT_COUNTER});
    };

    void OnFrameCreate(AgentId agent) {
        Build(agent, CHAR_CALLOUT_COUNTER);
        Refresh();
        FrameRegisterMsg(m_frame, UI_MSG_COUNTER_CHANGED);
    }
    void OnMessage(FrameMsg& msg) override {
        CGmEffectIcon::OnMessage(msg);
        msg.On(UI_MSG_COUNTER_CHANGED, [&] { Refresh(); });
    }

private:
    void Refresh() override {
        if (!CharCliGetCounter(m_agent)) return FrameDestroy(m_frame);
        Show(FrameGetShared<Shared>().images, 0, TextEncodeId(TEXT_ID_NUMBER, CharCliGetCounter(m_agent)));
    }
    FrameRecipe GetTip() override {
        const uint32_t count = CharCliGetCounter(m_agent);
        return UiTipTextProc(IsOwn()
                                 ? TextEncodeId(TEXT_COUNTER_OWN, count)
                                 : TextEncodeId(TEXT_COUNTER_OF_OTHER, count, CharCliAgentGetName(m_agent)));
    }
};

class CMoraleIcon final : public CStateIcon {
public:
    struct Shared {
        HFrameImageList images = CreateFramedImages({PICTURE_EFFECT_MORALE_HIGH, PICTURE_EFFECT_MORALE_LOW});
    };

    void OnFrameCreate(AgentId agent) {
        Build(agent, CHAR_CALLOUT_MORALE);
        if (!IsCompact()) FrameSetTextStyle(Child(TEXT), TEXT_STYLE_HEADER2);
        Refresh();
        FrameRegisterMsg(m_frame, UI_MSG_MORALE_CHANGED);
    }
    void OnMessage(FrameMsg& msg) override {
        CGmEffectIcon::OnMessage(msg);
        msg.On(UI_MSG_MORALE_CHANGED, [&] { Refresh(); });
    }

private:
    int32_t GetBoost() const {
        return static_cast<int32_t>(CharCliMoraleGet(m_agent) - EFFECT_MORALE_NEUTRAL);
    }
    void Refresh() override {
        if (!GetBoost()) return FrameDestroy(m_frame);
        Show(FrameGetShared<Shared>().images, GetBoost() < 0,
             TextEncodeId(TEXT_ID_LITERAL, StrPrintf(u"%+d%%", GetBoost())));
    }
    FrameRecipe GetTip() override {
        const bool isHigh = GetBoost() > 0;
        return UiTipTextProc(IsOwn()
                                 ? TextEncodeId(isHigh ? TEXT_MORALE_HIGH_OWN : TEXT_MORALE_LOW_OWN)
                                 : TextEncodeId(isHigh ? TEXT_MORALE_HIGH_OF_OTHER : TEXT_MORALE_LOW_OF_OTHER,
                                                CharCliAgentGetName(m_agent)));
    }
};

// What the player has achieved here in hard mode.
enum EStanding { NOTHING_TO_DO, GOALS_OPEN, MEDALS_OPEN, COMPLETE };

EStanding GetStanding() {
    constexpr uint32_t allGoals = 3;
    const uint32_t mission = MissionCliGetMissionId();
    const MissionClientData& data = ConstMissionGetClientData(mission);
    if (data.type != MISSION_TYPE_STORY && data.type != MISSION_TYPE_LADDER) return NOTHING_TO_DO;
    return CharCliGetMissionMedal(mission, true) == allGoals ? COMPLETE
           : data.chapter                                    ? MEDALS_OPEN
                                                             : GOALS_OPEN;
}

bool CanBeCleared() {
    constexpr uint32_t countsFoes = 0x1000'0000;
    return MissionCliGetMissionFlags() & countsFoes;
}

class CMissionIcon final : public CStateIcon {
public:
    struct Shared {
        HFrameImageList images = UiArtCreateImageList(PICTURE_EFFECT_MISSION);
    };

    void OnFrameCreate(AgentId agent) {
        Build(agent, CHAR_CALLOUT_MISSION);
        FrameSetLayer(Create(BAR, UiCtlProgressRectProc()), 2);
        Refresh();
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_COUNTERS_CHANGED, UI_MSG_MISSION_CLEARED);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const auto [width, height] = layout.size;
        const Coord2f text = FrameMeasureUnbounded(Child(TEXT));
        const float pixel = FrameGetPixelSize();
        FrameSetPosSize(Child(TEXT), {0.89f * width - text.x, height / 8}, text);
        FrameSetPosSize(Child(BAR), {0.075f * width, std::floor(0.04f * height / pixel) * pixel},
                        {0.85f * width, FrameMeasure(Child(BAR), layout.size).y});
    }

    void OnMessage(FrameMsg& msg) override {
        CGmEffectIcon::OnMessage(msg);
        msg.On(UI_MSG_CHAR_COUNTERS_CHANGED, [&](const CharFoeCount& foes) {
            Refresh();
            if (foes.left && !foes.slain) PopIn();
        });
        msg.On(UI_MSG_MISSION_CLEARED, [&] { Refresh(); });
    }

private:
    void Refresh() override {
        const auto [left, slain] = CharCliGetFoeCount();
        const bool isClear =
            !(CanBeCleared() && left) && (GetStanding() == NOTHING_TO_DO || GetStanding() == COMPLETE);
        Show(FrameGetShared<Shared>().images, isClear, TextEncodeId(TEXT_ID_NUMBER, slain));
        FrameShow(Child(TEXT), left != 0);

        const FrameId bar = Child(BAR);
        FrameShow(bar, left || slain);
        if (slain > CtlProgressGetCurr(bar)) FrameSendMsg(bar, UI_CTL_PROGRESS_RECT_MSG_FLASH);
        CtlProgressSetMax(bar, left + slain);
        CtlProgressSetCurr(bar, slain);
        FrameSendMsg(bar, UI_CTL_PROGRESS_RECT_MSG_SET_COLOR, isClear ? 0xFFCCAA00 : 0xFFCC0000);
    }

    FrameRecipe GetTip() override {
        constexpr TextId standings[] = {TEXT_HARD_MODE, TEXT_HARD_GOALS_OPEN, TEXT_HARD_MEDALS_OPEN,
                                        TEXT_HARD_COMPLETE};
        const auto [left, slain] = CharCliGetFoeCount();
        return UiTipTextProc(CanBeCleared()
                                 ? TextEncodeId(left ? TEXT_HARD_FOES_SLAIN : TEXT_HARD_CLEARED, slain)
                                 : TextEncodeId(standings[GetStanding()]));
    }
};

}  // namespace

constinit const TFrameProc<AgentId> GmEffectMissionIconProc =
    FrameProcOf<CMissionIcon>("GmEffectMissionIcon");
constinit const TFrameProc<AgentId> GmEffectCounterIconProc =
    FrameProcOf<CCounterIcon>("GmEffectCounterIcon");
constinit const TFrameProc<AgentId> GmEffectMoraleIconProc = FrameProcOf<CMoraleIcon>("GmEffectMoraleIcon");
