// The base of the effects' icons, and the icons of skills.

#include "Vq/Ui/Game/Effects/GmEffectIcon.h"

#include "Base/Rtl/Time.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Effects/Assets.h"
#include "Vq/Ui/Game/Effects/GmEffectFloater.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/GmTipSkill.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Pref/UiPref.h"

CGmEffectIcon::CGmEffectIcon() { FrameRegisterMsg(m_frame, UI_MSG_PREF_CHANGED); }

void CGmEffectIcon::OnFrameNotify(FrameNotifyMsg& notify) {
    notify.On(POP_IN, EFFECT_FLOATER_NOTIFY_DONE, [&] {
        FrameShow(Child(IMAGE), true);
        FrameDestroy(notify.frame);
    });
}

void CGmEffectIcon::OnFrameRect(const FrameMsgRectChanged&) {
    GmCornerPlaceTip(m_frame, GmCornerOf(FrameGetParent(m_frame)));
}

void CGmEffectIcon::OnMessage(FrameMsg& msg) {
    msg.On(EFFECT_ICON_MSG_POP_IN, [&] { PopIn(); });
    msg.On(UI_MSG_PREF_CHANGED, [&](const UiPrefFlag& flag) {
        if (flag.pref == PREF_FLAG_NO_EFFECT_TIPS) RefreshTip();
    });
}

void CGmEffectIcon::RefreshTip() {
    if (PrefGetFlag(PREF_FLAG_NO_EFFECT_TIPS)) return FrameClearTip(m_frame);
    FrameSetTip(m_frame, 0, GetTip());
}

void CGmEffectIcon::PopIn() {
    static constexpr GmCurveKey opacity[] = {{0, 0}, {0.2f, 1, GM_EASE_OUT}};
    static constexpr GmCurveKey compact[] = {{0, 0.25f}, {0.2f, 1.6f, GM_EASE_OUT}, {0.5f, 1, GM_EASE_IN}};
    static constexpr GmCurveKey large[] = {{0, 0.25f}, {0.2f, 4, GM_EASE_OUT}, {0.5f, 1, GM_EASE_IN}};
    if (Child(POP_IN)) return;
    const GmCurve scale = IsCompact() ? GmCurve(compact) : large;
    FrameSetLayer(
        Create(POP_IN, GmEffectFloaterProc({BuildModel(), opacity, scale}), FRAME_STYLE_FILL_PARENT), 3);
    for (const uint32_t code : {IMAGE, BAR, TEXT})
        if (Child(code)) FrameShow(Child(code), false);
}

namespace {

class CSkillIconBase : public CGmEffectIcon {
protected:
    void CreateImage(uint32_t skill, uint32_t styles) {
        const FrameId image =
            FrameIgnoreMouse(Create(IMAGE, GmCtlSkImageProc(), FRAME_STYLE_FILL_PARENT | styles));
        FrameSendMsg(image, GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, skill);
        RefreshTip();
    }
    HGrModel BuildModel() override {
        return FrameSendMsg(Child(IMAGE), GM_CTL_SKILL_IMAGE_MSG_GET_ICON_MODEL);
    }
};

class CSkillIcon final : public CSkillIconBase {
    static constexpr float DIM = 0.25f;
    static constexpr uint32_t RANK_OFFSET = 100;

public:
    void OnFrameCreate(const GmEffectOf& of) {
        m_of = of;
        CreateImage(of.skill, GM_CTL_SKILL_IMAGE_STYLE_TYPED);
        FrameRegisterMsg(m_frame, UI_MSG_BUFF_TARGET_EXTEND, UI_MSG_BUFF_TARGET_REMOVE);
    }

    // Towards the effect's end the icon blinks ever faster.
    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        m_secondsLeft -= update.seconds;
        if (m_secondsLeft < 0) {
            FrameSetOpacity(Child(IMAGE), DIM);
            FrameUnregisterMsg(m_frame, FRAME_MSG_UPDATE);
        } else if (m_secondsLeft < m_nextBlink) {
            FrameSetOpacity(Child(IMAGE), FrameGetOpacity(Child(IMAGE)) <= DIM ? 1 : DIM);
            m_nextBlink -= std::clamp(m_nextBlink / 8, 1 / 16.0f, 0.333f);
        }
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT) return;
        const auto found = std::find_if(m_buffs.rbegin(), m_buffs.rend(), [](const CharBuffTarget& buff) {
            return AvValidate(buff.sourceAgent);
        });
        const uint32_t twice = mouse.flags & FRAME_MOUSE_DOUBLE_CLICK ? UiMsgGameSelect::FLAG_DBL_CLICK : 0;
        if (found != m_buffs.rend())
            FrameBroadcastMsg(UI_MSG_GAME_SELECT,
                              {UiMsgGameSelect::FLAG_DUE_TO_CLICK | UiMsgGameSelect::FLAG_NO_INTERACT | twice,
                               found->sourceAgent});
        if (!GmChatIsCallKeyDown()) return;
        if (m_of.skill == SKILL_CALLED_TARGET)
            return CharCliSendCallout(CHAR_CALLOUT_CALLED_TARGET, m_of.agent);
        CharCliSendEffectCallout(m_of.agent, m_of.skill);
    }

    void OnMessage(FrameMsg& msg) override {
        CGmEffectIcon::OnMessage(msg);
        msg.On(EFFECT_ICON_MSG_ADD, [&](const CharBuffTarget& buff) { Add(buff); });
        msg.On(UI_MSG_BUFF_TARGET_EXTEND, [&](const TUiOfAgent<const CharBuffTarget*>& extended) {
            const auto found = std::ranges::find(m_buffs, extended.value->buffId, &CharBuffTarget::buffId);
            if (found == m_buffs.end()) return;
            found->rank = extended.value->rank;
            Follow(*extended.value);
        });
        msg.On(UI_MSG_BUFF_TARGET_REMOVE, [&](uint32_t buffId) {
            if (std::erase_if(m_buffs, [&](const CharBuffTarget& buff) { return buff.buffId == buffId; }))
                m_buffs.empty() ? FrameDestroy(m_frame) : RefreshTip();
        });
    }

private:
    // The tip describes the skill at the rank of the strongest effect.
    FrameRecipe GetTip() override {
        uint32_t rank = 0;
        for (const CharBuffTarget& buff : m_buffs) rank = std::max(rank, buff.rank);
        return GmTipSkillProc({.skill = m_of.skill, .rank = rank >= RANK_OFFSET ? rank - RANK_OFFSET : rank});
    }

    void Add(const CharBuffTarget& buff) {
        m_buffs.push_back(buff);
        Follow(buff);
    }

    void Follow(const CharBuffTarget& buff) {
        RefreshTip();
        const float seconds = buff.seconds - static_cast<float>(TimeGetMs() - buff.startMs) / 1000;
        if (!(seconds > std::max(m_secondsLeft, 0.0f))) return;
        m_longest = std::max(m_longest, seconds);
        m_secondsLeft = seconds;
        m_nextBlink = std::min(seconds, std::clamp(0.2f * seconds, 2.0f, 4.0f));
        FrameSetOpacity(Child(IMAGE), 1);
        FrameSendMsg(Child(IMAGE), GM_CTL_SKILL_IMAGE_MSG_SET_PROGRESS, {seconds, m_longest});
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
    }

    GmEffectOf m_of = {};
    std::vector<CharBuffTarget> m_buffs;  // the newest last
    float m_secondsLeft = 0, m_longest = 0;
    float m_nextBlink = 0;  // the seconds left at the next blink
};

class CUpkeepInfo final : public CUiPanel {
    enum { SKILL, TARGET, HOW };

public:
    static FrameRecipe Base() { return UiCtlPanelProc(); }

    void OnFrameCreate(const CharBuffSource& buff) {
        FrameSetTextStyle(FrameIgnoreMouse(m_frame), TEXT_STYLE_BODY);
        const bool isSeen = AvGetType(buff.targetAgent) == AV_TYPE_CHAR;
        AddText(SKILL, ConstSkillGetData(buff.skill).name, {.color = 0xFFFFFF80});
        AddText(TARGET, isSeen ? CharCliAgentGetName(buff.targetAgent) : TextEncodeId(TEXT_OUT_OF_SIGHT),
                {.color = UI_COLOR_WHITE});
        AddText(HOW, TEXT_UPKEEP_HOW_TO_DROP, {.color = UI_COLOR_WHITE});
    }
    void Arrange(CFrameMargins& margins) override {
        for (const uint32_t code : {SKILL, TARGET, HOW})
            margins.Place(Child(code), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_Y);
    }
};
constinit const TFrameProc<CharBuffSource> UpkeepInfoProc = FrameProcOf<CUpkeepInfo>("GmUpkeepInfo");

class CUpkeepIcon final : public CSkillIconBase {
public:
    void OnFrameCreate(const TUiOfAgent<CharBuffSource>& upkeep) {
        m_source = upkeep.agent;
        m_buff = upkeep.value;
        CreateImage(m_buff.skill, 0);
        FrameRegisterMsg(m_frame, UI_MSG_BUFF_SOURCE_REMOVE);
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT) return;
        if (mouse.flags & FRAME_MOUSE_DOUBLE_CLICK) return CharCliDropUpkeep(m_buff.buffId);
        if (AvValidate(m_buff.targetAgent)) AvSetTarget(m_buff.targetAgent);
        if (GmChatIsCallKeyDown()) CharCliSendUpkeepCallout(m_source, m_buff.buffId);
    }

    void OnMessage(FrameMsg& msg) override {
        CGmEffectIcon::OnMessage(msg);
        msg.On(UI_MSG_BUFF_SOURCE_REMOVE, [&](const UiAgentValue& removed) {
            if (removed.value == m_buff.buffId) FrameDestroy(m_frame);
        });
    }

private:
    FrameRecipe GetTip() override { return UpkeepInfoProc(m_buff); }

    AgentId m_source = 0;
    CharBuffSource m_buff = {};
};

}  // namespace

constinit const TFrameProc<GmEffectOf> GmEffectSkillIconProc = FrameProcOf<CSkillIcon>("GmEffectSkillIcon");
constinit const TFrameProc<TUiOfAgent<CharBuffSource>> GmEffectUpkeepIconProc =
    FrameProcOf<CUpkeepIcon>("GmEffectUpkeepIcon");
