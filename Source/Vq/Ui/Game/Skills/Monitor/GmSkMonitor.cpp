#include "Vq/Ui/Game/Skills/Monitor/GmSkMonitor.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Ui/Game/Help/GmHelpRecent.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmRow.h"
#include "Vq/Ui/Game/Skills/Monitor/GmCtlSkProgress.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"

namespace {

constexpr float QUICK_FADE_SECONDS = 0.1f;

// Puts a skill that the player's target has used at the top of the help window's list.
void TellHelp(AgentId agent, uint32_t skill) {
    if (skill != SKILL_EMPTY && agent == AvGetTarget()) GmHelpAddSkill(skill);
}

// The base of frames whose children are uses of skills, the latest on top.
class CSkillUses : public CFrameClass {
public:
    void OnFrameCreate() { FrameIgnoreMouse(m_frame); }

protected:
    FrameId Add(const GmSkillUse& use, uint32_t styles, float fadeSeconds) {
        const FrameId child = Create(++m_lastCode, GmCtlSkProgressProc(use), styles);
        FrameSetLayer(child, static_cast<int32_t>(m_lastCode));
        FrameFadeOpacity(child, 0, 1, fadeSeconds, FRAME_FADE_FROM_SOURCE);
        if (use.seconds > 0) m_warmupCode = m_lastCode;
        return child;
    }
    // Sends the outcome to the skill that is being prepared, if any, and returns its frame.
    FrameId EndWarmup(const TFrameMsg<>& outcome) {
        const FrameId child = Child(std::exchange(m_warmupCode, 0));
        GmSend(child, outcome);
        return child;
    }

private:
    uint32_t m_lastCode = 0, m_warmupCode = 0;
};

constexpr TFrameMsg<GmSkillUse> AGENT_MSG_ADD;

class CAgentUses final : public CSkillUses {
public:
    void OnFrameCreate(AgentId agent) {
        CSkillUses::OnFrameCreate();
        m_agent = agent;
        FrameRegisterMsg(m_frame, UI_MSG_SKILL_WARMUP_DONE, UI_MSG_SKILL_WARMUP_BREAK);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(AGENT_MSG_ADD, [&](const GmSkillUse& use) {
            constexpr float STAYING_SECONDS = 5;
            const FrameId child = Add(use, FRAME_STYLE_PARENT_LAYOUT, QUICK_FADE_SECONDS);
            FrameSetTimer(m_frame, FrameGetChildCode(child), use.seconds + STAYING_SECONDS);
            m_shown.RemoveIf([](const Shown& shown) { return !FrameIsValid(shown.frame); });
            m_shown.Add({child, use.seconds == 0});
            FrameInvalidateLayout(m_frame);
        });
        for (const auto& [message, outcome] :
             {std::pair(&UI_MSG_SKILL_WARMUP_DONE, &SKILL_PROGRESS_MSG_TOOK_EFFECT),
              std::pair(&UI_MSG_SKILL_WARMUP_BREAK, &SKILL_PROGRESS_MSG_INTERRUPTED)})
            msg.On(*message, [&](const UiAgentValue& end) {
                if (end.agent != m_agent) return;
                EndWarmup(*outcome);
                TellHelp(end.agent, end.value);
            });
    }

    void OnFrameTimer(const FrameMsgTimer& timer) override {
        FrameFadeOpacity(Child(timer.code), 1, 0, 1, FRAME_FADE_DESTROY);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(SKILL_PROGRESS_NOTIFY_CLICKED, [&](uint32_t skill) {
            if (GmChatIsCallKeyDown()) CharCliSendSkillCallout(m_agent, skill);
        });
    }

    // A skill that takes effect at once stands aside, since it can be used while another is being prepared.
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const float aside = std::min(layout.size.x, layout.size.y) / 2;
        for (const auto& [frame, isInstant] : m_shown)
            if (FrameIsValid(frame))
                FrameSetPosSize(frame, isInstant ? Coord2f{aside, -aside} : Coord2f{}, layout.size);
    }

private:
    struct Shown {
        FrameId frame;
        bool isInstant;
    };

    AgentId m_agent = 0;
    TArray<Shown> m_shown;
};
constinit const TFrameProc<AgentId> GmSkMonitorAgentProc = FrameProcOf<CAgentUses>("GmSkMonitorAgent");

// Keeps a child for each agent who has used a skill, with his id as child code, so that a new target's skills
// show at once.
class CSkMonitor final : public CFrameClass {
public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        FrameRegisterMsg(m_frame, UI_MSG_AGENT_VIEW_DESTROYED, UI_MSG_TARGET_CHANGED, UI_MSG_SKILL_USED,
                         UI_MSG_SKILL_WARMUP_START);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_SKILL_USED, [&](const UiAgentValue& used) { Add(used.agent, {used.value}); });
        msg.On(UI_MSG_SKILL_WARMUP_START, [&](const UiSkillWarmup& start) {
            Add(start.agent, {start.skill, start.seconds});
        });
        msg.On(UI_MSG_AGENT_VIEW_DESTROYED, [&](AgentId agent) { FrameDestroy(Child(agent)); });
        msg.On(UI_MSG_TARGET_CHANGED, [&] { Select(AvGetManualTarget()); });
    }

private:
    void Add(AgentId agent, const GmSkillUse& use) const {
        if (!agent || use.skill == SKILL_EMPTY || use.skill >= SKILLS) return;
        if (!Child(agent))
            FrameSetOpacity(Create(agent, GmSkMonitorAgentProc(agent), FRAME_STYLE_FILL_PARENT),
                            agent == m_selected ? 1 : 0);
        FrameSendMsg(Child(agent), AGENT_MSG_ADD, use);
        TellHelp(agent, use.skill);
    }

    void Select(AgentId agent) {
        const AgentId before = std::exchange(m_selected, agent);
        if (before == agent) return;
        if (Child(before)) FrameFadeOpacity(Child(before), 1, 0, QUICK_FADE_SECONDS);
        if (!Child(agent)) return;
        FrameFadeOpacity(Child(agent), 0, 1, QUICK_FADE_SECONDS);
        FrameSetLayer(Child(agent), ++m_topLayer);
    }

    AgentId m_selected = AvGetManualTarget();
    int32_t m_topLayer = 0;
};

class CSkWarmup final : public CSkillUses {
public:
    void OnFrameCreate() {
        CSkillUses::OnFrameCreate();
        FrameRegisterMsg(m_frame, UI_MSG_SKILL_WARMUP_START, UI_MSG_SKILL_WARMUP_DONE,
                         UI_MSG_SKILL_WARMUP_BREAK);
    }

    void OnMessage(FrameMsg& msg) override {
        constexpr float LONG_SECONDS = 1.5f;
        const auto isOwn = [](const auto& news) { return news.agent == CharCliAgentGetControlled(); };
        msg.On(UI_MSG_SKILL_WARMUP_START, [&](const UiSkillWarmup& start) {
            if (isOwn(start) && start.seconds >= LONG_SECONDS)
                Add({start.skill, start.seconds}, FRAME_STYLE_FILL_PARENT | SKILL_PROGRESS_STYLE_NO_ICON, 1);
        });
        msg.On(UI_MSG_SKILL_WARMUP_DONE, [&](const UiAgentValue& end) {
            if (isOwn(end)) FadeOut(EndWarmup(SKILL_PROGRESS_MSG_TOOK_EFFECT), 1);
        });
        msg.On(UI_MSG_SKILL_WARMUP_BREAK, [&](const UiAgentValue& end) {
            if (isOwn(end)) FadeOut(EndWarmup(SKILL_PROGRESS_MSG_INTERRUPTED), 2);
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(notify.childCode, SKILL_PROGRESS_NOTIFY_FULL, [&] { FadeOut(notify.frame, 1); });
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float HEIGHT_FOR_WIDTH = 0.08f, LEAST_HEIGHT = 20;
        desired = {available.x,
                   std::max(std::min(available.x * HEIGHT_FOR_WIDTH, available.y), LEAST_HEIGHT)};
    }

private:
    static void FadeOut(FrameId child, float seconds) {
        if (child) FrameFadeOpacity(child, 1, 0, seconds, FRAME_FADE_DESTROY | FRAME_FADE_FROM_SOURCE);
    }
};

}  // namespace

constinit const TFrameProc<> GmSkMonitorProc = FrameProcOf<CSkMonitor>("GmSkMonitor");
constinit const TFrameProc<> GmSkWarmupProc = FrameProcOf<CSkWarmup>("GmSkWarmup");
