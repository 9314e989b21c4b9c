// A character's queue of actions. An action that waits for a moment of the animation is parked on that
// moment's trigger, and blocks the actions behind it.
#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvScene.h"

namespace {

constexpr double BLOCKED_SECONDS_MAX = 6;
// A view that is BEHIND_SECONDS late hurries until it is only CAUGHT_UP_SECONDS late.
constexpr double BEHIND_SECONDS = 2, CAUGHT_UP_SECONDS = 0.05;
constexpr uint32_t ACTIONS_PER_RUN = 500;

std::optional<EAvTriggerType> GetAwaitedTrigger(const AvAction& what) {
    if (AvIsAny<Av::WaitStrike, Av::SkillWaitStrike>(what)) return TRIGGER_TYPE_STRIKE_WARNING;
    if (AvIsAny<Av::Projectile, Av::SkillWaitRelease>(what)) return TRIGGER_TYPE_STRIKE;
    if (AvIsAny<Av::WaitFollowThrough, Av::SkillWaitFollowThrough>(what)) return TRIGGER_TYPE_FOLLOW_THROUGH;
    return {};
}

double GetHeadAge(const AvActionQueue& queue) {
    return queue.IsEmpty() ? -1 : AvTriggerGetClock() - queue.Head()->time;
}

}  // namespace

void CAvChar::QueueAction(const AvAction& what) {
    ActionChar& action = m_scene.sequencer.AddAction(m_agent, what);
    if (AvIsAny<Av::Attack, Av::Skill>(what))
        action.isAlternate = std::exchange(m_isNextAttackAlternate, false);
    m_actions.LinkTail(action);
}

void CAvChar::ServeActions() {
    if (m_isDeathPending) return FallDead();
    if (m_actions.IsEmpty()) return;
    if (m_isBlocked) {
        if (GetHeadAge(m_actions) <= BLOCKED_SECONDS_MAX) return;
        Log("ActionChar queue congestion");
        m_isBlocked = false;
    }
    if (GetHeadAge(m_actions) < BEHIND_SECONDS) return RunActions();
    while (GetHeadAge(m_actions) >= CAUGHT_UP_SECONDS) {
        m_triggers.Flush();
        RunActions();
    }
    ScheduleFidget();
}

void CAvChar::RunActions() {
    for (uint32_t count = 0; count < ACTIONS_PER_RUN && !m_actions.IsEmpty(); ++count) {
        RunAction(*m_actions.Head());
        if (m_isBlocked && !(m_actions.Head() && GetAwaitedTrigger(m_actions.Head()->what))) return;
    }
}

void CAvChar::RunAction(ActionChar& action) {
    if (const std::optional<EAvTriggerType> type = GetAwaitedTrigger(action.what)) {
        Park(action, m_triggers.FindOrAdd(*type));
        EnterAlert();
        m_isBlocked = true;
    } else if (const auto* wait = std::get_if<Av::ImpactWait>(&action.what)) {
        // Nothing else has to wait while a projectile flies.
        action.sequenceLink.Unlink();
        Park(action, m_triggers.FindOrAdd(TRIGGER_TYPE_IMPACT, wait->impactKey));
    } else {
        const AvAction what = action.what;
        const bool isAlternate = action.isAlternate;
        m_scene.sequencer.Complete(action);
        std::visit(
            [&](const auto& deed) {
                if constexpr (requires { this->Run(deed, isAlternate); })
                    Run(deed, isAlternate);
                else if constexpr (requires { this->Run(deed); })
                    Run(deed);
            },
            what);
    }
}

void CAvChar::Park(ActionChar& action, AvTrigger& trigger) {
    m_scene.sequencer.StopBinding(action);
    m_parked.LinkTail(action);
    trigger.actions.LinkTail(action);
}

// Unless the present animation blocks actions itself.
void CAvChar::Unblock() { m_isBlocked = AvAnimGet(m_animation).flags & ANIM_FLAG_BLOCKS && !m_hasFallen; }

void CAvChar::ReleaseActions(AvTrigger& trigger) {
    while (ActionChar* action = trigger.actions.Head()) AvCharActionRelease(m_scene, *action);
}

void CAvChar::FlushQueues() {
    while (EffectChar* effect = m_effects.Head()) ApplyEffect(*effect);
    FlushActions();
    ScheduleFidget();
}

void CAvChar::FlushActions() {
    if (!m_isBlocked) RunActions();
    // The loop ends: a trigger adds only a few others, and each run removes an action.
    while (!m_triggers.IsEmpty() || !m_actions.IsEmpty()) {
        m_triggers.Flush();
        RunActions();
    }
    m_scene.sequencer.CompleteAll(m_parked);
    Unblock();
}

void CAvChar::Run(const Av::PickUp&) {
    if (AvAnimGet(m_animation).priority < AvAnimGet(ANIM_PICK_UP).priority) Play(ANIM_PICK_UP);
    m_triggers.Add(TRIGGER_TYPE_PICKUP,
                   AvSeqGetEventTime(m_model, m_sequence, AV_EVENT_STRIKE).value_or(0) / m_speed);
}
