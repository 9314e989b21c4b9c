// A pet's commander window. It remembers the pet's target and mode by itself: a pet that is sent at a target
// fights, and returns to its mode when it is called off.
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Game/Commanders/Assets.h"
#include "Vq/Ui/Game/Commanders/GmCommander.h"
#include "Vq/Ui/Game/Commanders/GmCommanderBase.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmCommanderMsg.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

constexpr TextId PET_MODE_TIPS[] = {TEXT_COMMANDER_PET_FIGHT, TEXT_COMMANDER_PET_GUARD,
                                    TEXT_COMMANDER_PET_AVOID};

CodedString GetFightTip(AgentId agent) {
    const CharPet* pet = CharCliPetFind(agent);
    return pet ? GmCommanderGetTargetText(pet->name, pet->target)
               : CodedString(TextEncodeId(PET_MODE_TIPS[CHAR_AI_FIGHT]));
}

class CPetCommander final : public CGmCommander {
public:
    void OnFrameCreate(AgentId agent) {
        m_pet = agent;
        const CharPet* pet = CharCliPetFind(agent);
        m_mode = pet ? pet->aiMode : CHAR_AI_MODES;
        Build({.sheet = PICTURE_COMMANDER_PET_MODES, .checked = 1}, PET_MODE_TIPS);
        FrameSetTip(Child(CHAR_AI_FIGHT), 0, GmCommanderTargetTip([agent] { return GetFightTip(agent); }));
        Follow(agent);
        RefreshTitle();
        RefreshMode();
        FrameRegisterMsg(m_frame, UI_MSG_PET_NAME, UI_MSG_PET_ADDED, UI_MSG_PET_REMOVED, UI_MSG_PET_AI_MODE,
                         UI_MSG_PET_TARGET, UI_MSG_COMMANDER_IS_OPEN_FOR, UI_MSG_CHAR_HERO_ACTIVATED,
                         UI_MSG_HERO_REMOVED, UI_MSG_TARGET_CHANGED);
        FrameBroadcastMsg(UI_MSG_PET_COMMANDER_OPENED, agent);
    }

    void OnFrameClose(bool&) override { FrameBroadcastMsg(UI_MSG_PET_COMMANDER_CLOSED, m_pet); }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CTL_BTN_NOTIFY_CLICKED, [&] {
            if (notify.childCode < CHAR_AI_MODES && CharCliPetFind(m_pet)) Press(notify.childCode);
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(PET_COMMANDER_MSG_GET_AGENT, [&](const FrameNothing&, AgentId& agent) { agent = m_pet; });
        msg.On(UI_MSG_COMMANDER_IS_OPEN_FOR, [&](AgentId agent, bool& isOpen) { isOpen |= agent == m_pet; });

        msg.On(UI_MSG_PET_REMOVED, [&](AgentId agent) {
            if (agent == m_pet) return FrameDestroy(m_frame);
            RefreshTitle();
        });
        msg.On(UI_MSG_PET_AI_MODE, [&](const UiAgentValue& change) {
            if (change.agent != m_pet) return;
            if (!m_target) m_mode = change.value;
            RefreshMode();
        });
        msg.On(UI_MSG_PET_TARGET, [&](const UiAgentValue& change) {
            if (change.agent == m_pet) Hold(change.value);
        });
        msg.On(UI_MSG_TARGET_CHANGED, [&] {
            const CharPet* pet = CharCliPetFind(m_pet);
            FrameEnable(Child(CHAR_AI_FIGHT), pet && (pet->target || GmCommanderGetSelection()));
        });

        // The title has the pet's name, and its number after those of the heroes.
        msg.On(UI_MSG_PET_NAME, [&] { RefreshTitle(); });
        msg.On(UI_MSG_PET_ADDED, [&] { RefreshTitle(); });
        msg.On(UI_MSG_CHAR_HERO_ACTIVATED, [&] { RefreshTitle(); });
        msg.On(UI_MSG_HERO_REMOVED, [&] { RefreshTitle(); });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const auto [width, height] = layout.size;
        RectF band = {3, 0, width, height};
        PlaceDoll(band);
        const float side = std::max(height - 24, 0.0f);
        RectF buttons = band;
        for (const ECharAiMode mode : {CHAR_AI_FIGHT, CHAR_AI_GUARD, CHAR_AI_AVOID})
            FrameMarginsPlace(Child(mode), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                              buttons, {FrameExactly(side), FrameExactly(side)});
        FrameMarginsShrink(side + 2, FRAME_MARGINS_TOP, band);
        FrameMarginsPlace(Child(HEALTH), FRAME_MARGINS_FILL, band);
        HangEffects(width, EFFECT_SIZE_MAX);
    }

private:
    void RefreshTitle() const {
        const CharPet* pet = CharCliPetFind(m_pet);
        FrameSetTitle(m_frame, TextEncodeId(TEXT_COMMANDER_OF_PET, GmPetGetNumber(m_pet),
                                            pet ? CodedView(pet->name) : TextEncodeId(TEXT_OUT_OF_SIGHT)));
    }
    void RefreshMode() const { ShowMode(m_target ? CHAR_AI_FIGHT : m_mode); }
    void Hold(AgentId target) {
        m_target = target;
        RefreshMode();
    }

    // Fighting needs a foe as target. The same target again, or none, calls the pet off.
    void Press(uint32_t mode) {
        const AgentId selection = mode == CHAR_AI_FIGHT ? GmCommanderGetSelection() : 0;
        const AgentId target = selection == m_target ? 0 : selection;
        if (mode == CHAR_AI_FIGHT && !target) mode = m_mode;
        Hold(target);
        CharCliHeroLockTarget(m_pet, target);
        CharCliHeroSetAiMode(m_pet, mode);
    }

    AgentId m_pet = 0, m_target = 0;
    uint32_t m_mode = CHAR_AI_MODES;
};

}  // namespace

constinit const TFrameProc<AgentId> GmPetCommanderProc = FrameProcOf<CPetCommander>("GmPetCommander");
