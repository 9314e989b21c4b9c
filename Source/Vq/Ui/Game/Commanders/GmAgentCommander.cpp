// A hero's commander window. In addition to the base it has his energy and skills, and a button that sends
// him at the player's target, or has him drop the bundle that he carries.
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Game/Commanders/Assets.h"
#include "Vq/Ui/Game/Commanders/GmCommander.h"
#include "Vq/Ui/Game/Commanders/GmCommanderBase.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmCommanderMsg.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/Bar/GmSkBar.h"
#include "Vq/Ui/Game/Status/GmAgentStatus.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"

namespace {

constexpr TextId HERO_MODE_TIPS[] = {TEXT_COMMANDER_FIGHT, TEXT_COMMANDER_GUARD, TEXT_COMMANDER_AVOID};
enum ETargetCell : uint32_t { TARGET_FREE, TARGET_LOCKED, TARGET_DISABLED, TARGET_DROP };

CodedString GetTargetTip(AgentId agent) {
    const CharHero* hero = CharCliHeroFind(agent);
    const CodedView name = CharCliAgentGetName(agent);
    if (const ItemId bundle = CharCliAgentGetBundle(agent); ItemCliValidate(bundle))
        return CodedString(TextEncodeId(TEXT_COMMANDER_DROP, name, ItemCliGetName(bundle, 0)));
    if (MissionCliIsInOutpost()) return CodedString(TextEncodeId(TEXT_COMMANDER_TARGET_LATER, name));
    return GmCommanderGetTargetText(name, hero ? hero->target : 0);
}

class CAgentCommander final : public CGmCommander {
    enum : uint32_t { ENERGY = OWN_CHILDREN, SKILLS, TARGET };
    static constexpr float TARGET_SIZE = 32;

public:
    void OnFrameCreate() {
        Build({.sheet = PICTURE_COMMANDER_MODES, .checked = 1}, HERO_MODE_TIPS);
        Create(ENERGY, GmAgentStatusProc(), AGENT_STATUS_STYLE_STAT | AGENT_STATUS_STYLE_SHOW_ENERGY);
        Create(SKILLS, GmSkBarProc(),
               SKILL_BAR_STYLE_ONE_ROW | (GmSkBarGetHudStyles() & ~SKILL_BAR_STYLE_BACKGROUND));
        Create(TARGET, GmCtlPictureBtnProc({{.sheet = PICTURE_COMMANDER_TARGET}}),
               CTL_BTN_STYLE_CLICK_ON_PRESS);
        FrameRegisterMsg(m_frame, UI_MSG_AGENT_LEVEL, UI_MSG_AGENT_PROFESSIONS, UI_MSG_CHAR_NAME,
                         UI_MSG_HERO_COMMANDER_REINDEX, UI_MSG_AGENT_COMMANDER_IS_OPEN, UI_MSG_HERO_AI_MODE,
                         UI_MSG_HERO_TARGET, UI_MSG_TARGET_CHANGED, UI_MSG_CHAR_BUNDLE_TAKEN,
                         UI_MSG_CHAR_BUNDLE_DROPPED);
        RefreshOrders();
    }

    void OnFrameClose(bool&) override { FrameBroadcastMsg(UI_MSG_AGENT_COMMANDER_CLOSED, m_agent); }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(TARGET, CTL_BTN_NOTIFY_CLICKED, [&] { PressTarget(); });
        notify.On(CTL_BTN_NOTIFY_CLICKED, [&] {
            if (notify.childCode < CHAR_AI_MODES && CharCliHeroFind(m_agent))
                CharCliHeroSetAiMode(m_agent, notify.childCode);
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_MSG_SET_AGENT, [&](AgentId agent) { SetAgent(agent); });
        msg.On(UI_MSG_AGENT_COMMANDER_IS_OPEN,
               [&](AgentId agent, bool& isOpen) { isOpen |= agent == m_agent; });

        const auto retitle = [&](AgentId agent) {
            if (agent == m_agent) RefreshTitle();
        };
        msg.On(UI_MSG_AGENT_LEVEL, [&](const UiAgentValue& level) { retitle(level.agent); });
        msg.On(UI_MSG_AGENT_PROFESSIONS, [&](const UiProfessions& change) { retitle(change.agent); });
        msg.On(UI_MSG_CHAR_NAME, [&](const TUiOfAgent<CodedView>& name) { retitle(name.agent); });
        msg.On(UI_MSG_HERO_COMMANDER_REINDEX, retitle);

        for (const auto* news : {&UI_MSG_HERO_AI_MODE, &UI_MSG_HERO_TARGET})
            msg.On(*news, [&](const CharHero* hero) {
                if (hero->agent == m_agent) RefreshOrders();
            });
        msg.On(UI_MSG_TARGET_CHANGED, [&] { RefreshOrders(); });
        msg.On(UI_MSG_CHAR_BUNDLE_TAKEN, [&] { RefreshOrders(); });
        msg.On(UI_MSG_CHAR_BUNDLE_DROPPED, [&] { RefreshOrders(); });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float GAP = 2;
        const auto [width, height] = layout.size;
        const Coord2f skills = FrameMeasure(Child(SKILLS), {width - TARGET_SIZE - GAP, 0});
        const float row = std::max(TARGET_SIZE, skills.y);
        FrameSetPosSize(Child(TARGET), {0, (row - TARGET_SIZE) / 2}, {TARGET_SIZE, TARGET_SIZE});
        FrameSetPosSize(Child(SKILLS), {TARGET_SIZE + GAP, (row - skills.y) / 2}, skills);

        RectF band = {3, row + 3, width, height};
        PlaceDoll(band);
        const FrameLength side = FrameExactly(std::max(band.Height() - 4, 0.0f));
        for (const ECharAiMode mode : {CHAR_AI_AVOID, CHAR_AI_GUARD, CHAR_AI_FIGHT})
            FrameMarginsPlace(Child(mode),
                              FRAME_MARGINS_RIGHT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X, band,
                              {side, side});
        FrameMarginsShrink(4, FRAME_MARGINS_LEFT, band);
        FrameMarginsShrink(2, FRAME_MARGINS_RIGHT, band);
        FrameMarginsPlace(Child(HEALTH), FRAME_MARGINS_TOP | FRAME_MARGINS_ROW, band,
                          {.height = FrameExactly(band.Height() / 2)});
        FrameMarginsPlace(Child(ENERGY), FRAME_MARGINS_FILL, band);
        HangEffects(width, skills.y);
    }

private:
    void SetAgent(AgentId agent) {
        if (std::exchange(m_agent, agent) == agent) return;
        RefreshTitle();
        Follow(agent);
        FrameSendMsg(Child(ENERGY), GM_MSG_SET_AGENT, agent);
        FrameSendMsg(Child(SKILLS), GM_SKILL_BAR_MSG_SET_AGENT, agent);
        FrameSetTip(Child(TARGET), 0, GmCommanderTargetTip([agent] { return GetTargetTip(agent); }));
        RefreshOrders();
        FrameBroadcastMsg(UI_MSG_AGENT_COMMANDER_OPENED, agent);
    }

    void RefreshTitle() const {
        const CharHero* hero = CharCliHeroFind(m_agent);
        const GmHeroCommander* commander = hero ? GmHeroCommanderFind(hero->hero) : nullptr;
        const CodedString professions(GmPosseAgentProfessionText(m_agent, true));
        const CodedView name = CharCliAgentGetName(m_agent);
        FrameSetTitle(m_frame, commander ? TextEncodeId(TEXT_COMMANDER_OF_HERO, commander->rosterIndex + 1,
                                                        professions, name)
                                         : TextEncodeId(TEXT_COMMANDER_OF_OTHER, professions, name));
    }

    void RefreshOrders() const {
        const CharHero* hero = CharCliHeroFind(m_agent);
        const bool isCarrying = CharCliAgentGetBundle(m_agent), isLocked = hero && hero->target;
        ShowMode(hero ? hero->aiMode : CHAR_AI_MODES);
        GmCtlPictureBtnSetCells(Child(TARGET), {.sheet = PICTURE_COMMANDER_TARGET,
                                                .atRest = isCarrying ? TARGET_DROP
                                                          : isLocked ? TARGET_LOCKED
                                                                     : TARGET_FREE,
                                                .disabled = TARGET_DISABLED});
        FrameEnable(Child(TARGET),
                    hero && MissionCliIsInGameMap() && (isCarrying || isLocked || GmCommanderGetSelection()));
    }

    void PressTarget() const {
        const CharHero* hero = CharCliHeroFind(m_agent);
        if (CharCliAgentGetBundle(m_agent))
            m_agent == CharCliAgentGetControlled() ? CharCliDropBundle() : CharCliHeroDropBundle(m_agent);
        else if (hero)
            CharCliHeroLockTarget(m_agent, hero->target ? 0 : GmCommanderGetSelection());
    }

    AgentId m_agent = 0;
};

}  // namespace

constinit const TFrameProc<> GmAgentCommanderProc = FrameProcOf<CAgentCommander>("GmAgentCommander");
