#include "Vq/Ui/Game/Skills/Bar/GmSkSlot.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Account/Cli/AccountCli.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Const/ConstSealedDeck.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmRosterMsg.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/Bar/Assets.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"
#include "Vq/Ui/Game/Skills/GmTipSkill.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgHud.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

uint32_t CountCopies(AgentId agent, uint32_t skill) {
    if (agent != CharCliAgentGetControlled())
        return CharCliHeroFind(agent) && AccountCliUnlockGetSkillBits().Test(skill);
    const uint32_t mission = MissionCliGetMissionId();
    // Until a deck has been dealt, the agent has his own skills in these missions too.
    if (ConstSealedDeckIsSealedMission(mission) && PrefGetValue(PREF_VALUE_SEALED_SEED))
        return GmSkIsInSealedDeck(skill);
    return ConstSealedDeckIsAllSkillsMission(mission) ? 1 : CharCliSkillGetCopyCount(skill);
}

GmSkillTime GetRecharge(const CharSkillSlot& slot) {
    constexpr float NEVER = std::numeric_limits<float>::infinity();
    if (slot.recharge == CharSkillSlot::NEVER_READY) return {NEVER, NEVER};
    const float left = static_cast<float>(slot.GetRechargeMs()) / 1000;
    const uint32_t usual = ConstSkillGetData(slot.skill.skill).rechargeSeconds;
    return {left, usual == SKILL_RECHARGE_NEVER ? left : std::max(left, static_cast<float>(usual))};
}

class CDarkener final : public CFrameClass {
public:
    void OnFrameCreate() { FrameIgnoreMouse(m_frame); }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddColor(m_frame, update.frameRect, 0xA0000000, FRAME_CONTENT_BACKGROUND);
    }
};
constinit const TFrameProc<> GmSkDarkenerProc = FrameProcOf<CDarkener>("GmSkDarkener");

class CSkSlot final : public CFrameClass {
    enum { DARKENER, IMAGE = 2 };

public:
    void OnFrameCreate(uint32_t hotKey) {
        m_hotKey = hotKey;
        const FrameId image =
            Create(IMAGE, GmCtlSkImageProc(),
                   FRAME_STYLE_FILL_PARENT | GM_CTL_SKILL_IMAGE_STYLE_WARN_ON_FAILED_REQUIREMENTS);
        FrameIgnoreMouse(image);
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        FrameRegisterMsg(m_frame, UI_MSG_SKILL_ADRENALINE_GAIN, UI_MSG_SKILL_ADRENALINE,
                         UI_MSG_SKILL_SLOT_DISABLED, UI_MSG_SKILL_PENDING, UI_MSG_SKILL_ACTIVE,
                         UI_MSG_SKILL_RECHARGE, UI_MSG_SKILLBAR_CHANGED, UI_MSG_PREF_CHANGED,
                         UI_MSG_HINT_ELEMENT);
        if (IsButton()) FrameRegisterMsg(m_frame, FRAME_MSG_MOUSE_FOCUS_CHANGED, UI_MSG_DECK_BUILDER_AGENT);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_MSG_SET_AGENT, [&](AgentId agent) { SetAgent(agent); });
        OnSkillNews(msg);
        OnInterfaceNews(msg);
        OnDrag(msg);
    }

    void OnFrameMouseFocus(bool isOver) override {
        if (!IsButton()) Tell(GM_CTL_SKILL_IMAGE_MSG_SHOW_HOVER, isOver && m_skill.skill);
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT || !m_agent) return;
        const bool isHero = CharCliHeroFind(m_agent);
        if (isHero && m_skill.skill && FrameBroadcastMsg(UI_MSG_HERO_SKILL_QUERY))
            return CharCliHeroToggleSkill(m_agent, m_hotKey);
        if (MissionCliIsInOutpost() && GmChatIsCallKeyDown())
            return CharCliSendCallout(CHAR_CALLOUT_SKILL_BAR, m_agent);
        if (IsButton()) return FrameBroadcastMsg(UI_MSG_DECK_BUILDER_OPEN, m_agent);
        if (!m_skill.skill) return;

        if (!HasStyle(SKILL_SLOT_STYLE_PLAYED) || !MissionCliIsInGameMap())
            GmCtlSkImageBeginDrag(m_drag, {m_skill.skill, m_agent, m_hotKey}, FrameGetClientSize(m_frame));
        else if (!isHero)
            GmSkUseByHotkey(m_agent, m_hotKey);
        else if (CharCliSkillbarIsSlotActive(m_agent, m_hotKey))
            CharCliHeroReleaseSkill(m_agent, m_hotKey);
        else
            CharCliHeroUseSkill(m_agent, m_hotKey, AvGetTarget());
    }

private:
    bool IsButton() const { return HasStyle(SKILL_SLOT_STYLE_DECK_BUILDER_BUTTON); }
    CharSkillSlot GetSlot() const { return CharCliSkillbarGetSlot(m_agent, m_hotKey); }

    template <class Data>
    void Tell(const TFrameMsg<Data>& message, const std::type_identity_t<Data>& data = {}) const {
        FrameSendMsg(Child(IMAGE), message, data);
    }

    void OnSkillNews(const FrameMsg& msg) {
        const auto isOwn = [&](const auto& news) { return news.agent == m_agent && news.skill == m_skill; };
        msg.On(UI_MSG_SKILLBAR_CHANGED, [&](AgentId agent) {
            if (agent != m_agent) return;
            const uint32_t skill = GetSlot().skill.skill;
            if (skill && skill != m_skill.skill && MissionCliIsInGameMap())
                Tell(GM_CTL_SKILL_IMAGE_MSG_PLAY_CAPTURE);
            Refresh();
        });
        msg.On(UI_MSG_SKILL_ADRENALINE, [&](AgentId agent) {
            if (agent == m_agent) ShowAdrenaline();
        });
        msg.On(UI_MSG_SKILL_ADRENALINE_GAIN, [&](const TUiOfAgent<float>& gain) {
            if (gain.agent == m_agent) Tell(GM_CTL_SKILL_IMAGE_MSG_SET_ADRENALINE_TIMER, gain.value);
        });
        msg.On(UI_MSG_SKILL_SLOT_DISABLED, [&](const UiSlotState& state) {
            if (state.agent == m_agent && state.hotKey == m_hotKey) Refresh();
        });
        msg.On(UI_MSG_SKILL_PENDING, [&](const UiSkillState& state) {
            if (isOwn(state)) Tell(GM_CTL_SKILL_IMAGE_MSG_SHOW_PENDING, state.isOn);
        });
        msg.On(UI_MSG_SKILL_ACTIVE, [&](const UiSkillState& state) {
            if (isOwn(state)) Tell(GM_CTL_SKILL_IMAGE_MSG_SHOW_ACTIVE, state.isOn);
        });
        msg.On(UI_MSG_SKILL_RECHARGE, [&](const UiSkillRecharge& news) {
            if (isOwn(news)) Tell(GM_CTL_SKILL_IMAGE_MSG_SET_RECHARGE, {news.secondsLeft, news.totalSeconds});
        });
    }

    void OnInterfaceNews(const FrameMsg& msg) {
        constexpr uint32_t FIRST_SLOT_ELEMENT = 6;
        msg.On(UI_MSG_PREF_CHANGED, [&](const UiPrefFlag& flag) {
            if (flag.pref == PREF_FLAG_NO_SKILL_BAR_TIPS) SetTip();
        });
        msg.On(UI_MSG_DECK_BUILDER_AGENT, [&](AgentId edited) { Darken(edited); });
        msg.On(UI_MSG_HINT_ELEMENT, [&](uint32_t element) {
            if (element == FIRST_SLOT_ELEMENT + m_hotKey && m_agent == CharCliAgentGetControlled())
                Tell(GM_CTL_SKILL_IMAGE_MSG_PLAY_CAPTURE);
        });
        // All slots light up together, since the whole bar is one button.
        msg.On(FRAME_MSG_MOUSE_FOCUS_CHANGED, [&](const FrameMsgMouseFocusChanged& change) {
            const FrameId bar = FrameGetParent(m_frame);
            Tell(GM_CTL_SKILL_IMAGE_MSG_SHOW_HOVER,
                 change.focus && (change.focus == bar || FrameGetParent(change.focus) == bar));
        });
    }

    void OnDrag(const FrameMsg& msg) {
        constexpr int32_t TAKEN = 3;
        msg.On(FRAME_MSG_DRAG_OVER, [&](const FrameMsgDrag& drag, int32_t& result) {
            result = Accepts(drag) ? TAKEN : 0;
            Tell(GM_CTL_SKILL_IMAGE_MSG_SHOW_SELECTED, result != 0);
        });
        msg.On(FRAME_MSG_DRAG_HOVER, [&](bool isOver) {
            if (!isOver) Tell(GM_CTL_SKILL_IMAGE_MSG_SHOW_SELECTED, false);
        });
        msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& result) {
            result = Accepts(drag) ? TAKEN : 0;
            if (result) Take(*drag.data.Get<GmSkillDrag>());
            Tell(GM_CTL_SKILL_IMAGE_MSG_SHOW_SELECTED, false);
        });
        m_drag.OnMessage(msg, [](const FrameMsgDrag& drag) {
            const GmSkillDrag& dragged = *drag.data.Get<GmSkillDrag>();
            if (drag.result == GM_DROP_DISCARD && IsInItsSlot(dragged))
                CharCliSkillbarSetSlot(dragged.agent, dragged.hotKey, {});
        });
    }

    bool Accepts(const FrameMsgDrag& drag) const {
        const GmSkillDrag* dragged =
            drag.kind == MOUSE_OP_DRAG_SKILL ? drag.data.Get<GmSkillDrag>() : nullptr;
        return dragged && m_agent && dragged->agent == m_agent && dragged->skill != m_skill.skill &&
               (MissionCliIsInOutpost() || dragged->hotKey != GmSkillDrag::NO_HOT_KEY);
    }

    // Whether the slot still has the skill. During the drag the bar may have changed, and this slot may have
    // got another agent.
    static bool IsInItsSlot(const GmSkillDrag& dragged) {
        return CharCliSkillbarGetSlot(dragged.agent, dragged.hotKey).skill.skill == dragged.skill;
    }
    void Take(const GmSkillDrag& dragged) const {
        if (dragged.hotKey == GmSkillDrag::NO_HOT_KEY)
            GmSkSlotPlaceSkill(m_agent, m_hotKey, dragged.skill);
        else if (IsInItsSlot(dragged))
            CharCliSkillbarSwapSlots(m_agent, dragged.hotKey, m_hotKey);
    }

    void SetAgent(AgentId agent) {
        if (std::exchange(m_agent, agent) == agent) return;
        Tell(GM_CTL_SKILL_IMAGE_MSG_SET_AGENT, agent);
        Refresh();
        const bool hasKey = HasStyle(SKILL_SLOT_STYLE_PLAYED) && !HasStyle(SKILL_SLOT_STYLE_NO_KEY) &&
                            agent && agent == CharCliAgentGetControlled();
        Tell(GM_CTL_SKILL_IMAGE_MSG_SET_ACTION_KEY, hasKey ? CONST_KEY_SKILL1 + m_hotKey : 0);
        if (IsButton()) Darken(FrameBroadcastMsg(UI_MSG_DECK_BUILDER_GET_AGENT));
    }

    void Refresh() {
        const CharSkillSlot slot = GetSlot();
        m_skill = slot.skill;
        const bool isFilled = m_skill.skill != SKILL_EMPTY;
        Tell(GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, m_skill.skill);
        ShowAdrenaline();
        Tell(GM_CTL_SKILL_IMAGE_MSG_SHOW_SLOT_DISABLED, isFilled && slot.isDisabled);
        Tell(GM_CTL_SKILL_IMAGE_MSG_SHOW_PENDING,
             isFilled && CharCliSkillbarIsSlotPending(m_agent, m_hotKey));
        Tell(GM_CTL_SKILL_IMAGE_MSG_SHOW_ACTIVE, isFilled && CharCliSkillbarIsSlotActive(m_agent, m_hotKey));
        Tell(GM_CTL_SKILL_IMAGE_MSG_SET_RECHARGE, GetRecharge(slot));
        Tell(GM_CTL_SKILL_IMAGE_MSG_SHOW_NOT_ALLOWED, !GmSkIsAllowedInMission(m_skill.skill));
        Tell(GM_CTL_SKILL_IMAGE_MSG_SET_IDLE_OVERLAY,
             isFilled && HasStyle(SKILL_SLOT_STYLE_PLAYED) && MissionCliIsInGameMap());
        SetTip();
    }

    void ShowAdrenaline() const {
        const uint32_t needed = MissionCliIsInGameMap() ? ConstSkillGetData(m_skill.skill).adrenaline : 0;
        Tell(GM_CTL_SKILL_IMAGE_MSG_SET_ADRENALINE, {GetSlot().adrenalineShown, needed});
    }

    void SetTip() const {
        if (!m_skill.skill ||
            (PrefGetFlag(PREF_FLAG_NO_SKILL_BAR_TIPS) && !HasStyle(SKILL_SLOT_STYLE_ALWAYS_TIP)))
            return FrameClearTip(m_frame);
        TipSkillMsgCreate tip = {m_skill.skill, m_agent};
        if (CharCliHeroFind(m_agent)) tip.hint = GetSlot().isDisabled ? tip.HERO_WAITS : tip.HERO_USES;
        FrameSetTip(m_frame, 0, GmTipSkillProc(tip));
    }

    void Darken(bool isDark) const {
        Tell(GM_CTL_SKILL_IMAGE_MSG_SET_DESATURATED, isDark);
        FrameDestroy(Child(DARKENER));
        if (isDark) FrameSetLayer(Create(DARKENER, GmSkDarkenerProc(), FRAME_STYLE_FILL_PARENT), 2);
    }

    uint32_t m_hotKey = 0;
    AgentId m_agent = 0;
    CharSkillCopy m_skill;
    CGmDrag m_drag{m_frame};
};

}  // namespace

constinit const TFrameProc<uint32_t> GmSkSlotProc = FrameProcOf<CSkSlot>("GmSkSlot");

void GmSkSlotPlaceSkill(AgentId agent, uint32_t hotKey, uint32_t shownSkill) {
    constexpr uint32_t LIMITED_SKILLS = 3;
    const uint32_t skill = GmSkGetStored(shownSkill), copies = CountCopies(agent, skill);
    if (!copies) return;

    std::array<CharSkillCopy, CHAR_SKILL_HOTKEYS> bar;
    std::array<uint32_t, CHAR_SKILL_HOTKEYS> skills;
    for (uint32_t slot = 0; slot < bar.size(); ++slot) {
        bar[slot] = CharCliSkillbarGetSlot(agent, slot).skill;
        skills[slot] = bar[slot].skill;
    }
    CharSkillCopy placed = {skill, 0};
    while (std::ranges::count(bar, placed)) ++placed.copy;

    // When all copies of the skill are on the bar, the first one moves.
    const bool moves = placed.copy >= copies;
    if (moves) placed.copy = 0;
    const uint32_t displaced = moves ? 1u << (std::ranges::find(bar, placed) - bar.begin())
                                     : ConstSkillCanEquipInBar(skill, hotKey, skills);
    for (uint32_t slot = 0; slot < bar.size(); ++slot) {
        if (!(displaced >> slot & 1)) continue;
        CharCliSkillbarSetSlot(agent, slot, {});
        if (const SkillData& removed = ConstSkillGetData(skills[slot]);
            !moves && (removed.flags & SKILLFLAG_LIMITED))
            CommCliPostCodedText(COMM_TYPE_NOTICE,
                                 TextEncodeId(TEXT_SKILL_LIMIT, LIMITED_SKILLS, TextEncodeId(removed.name)));
    }
    CharCliSkillbarSetSlot(agent, hotKey, placed);
}
