#include "Vq/AgentView/Core/AvSequencer.h"

#include "Vq/AgentView/Fx/AvTrigger.h"

namespace {

constexpr double CONGESTED_SECONDS = 5;
// Delays are normal while a new map's files are loaded.
constexpr double SETTLING_SECONDS = 30;

bool Binds(const AvAction& what) {
    using namespace Av;
    return AvIsAny<WaitStrike, WaitFollowThrough, Projectile, ImpactWait, SkillWaitStrike,
                   SkillWaitFollowThrough, SkillWaitRelease>(what);
}

bool LeavesBindingAlone(const AvAction& what) {
    return AvIsAny<Av::Interrupt, Av::SkillStop, Av::InstantStop, Av::ActivationTime>(what);
}

}  // namespace

ActionChar& CAvSequencer::AddAction(AgentId agent, const AvAction& what) {
    ActionChar& action = *m_actions.Alloc();
    action.what = what;
    action.agent = agent;
    action.time = AvTriggerGetClock();
    action.serial = ++m_serial;
    m_sequence.LinkTail(action);
    ++m_actionCount;
    if (!LeavesBindingAlone(what)) m_binding = Binds(what) ? &action : nullptr;
    return action;
}

void CAvSequencer::StopBinding(const ActionChar& action) {
    if (m_binding == &action) m_binding = nullptr;
}

void CAvSequencer::Complete(ActionChar& action) {
    StopBinding(action);
    for (EffectChar& effect : action.effects) effect.action = nullptr;
    m_actions.Free(&action);
    --m_actionCount;
}

void CAvSequencer::CompleteAll(AvActionQueue& queue) {
    while (ActionChar* action = queue.Head()) Complete(*action);
}

EffectChar& CAvSequencer::AddEffect(AgentId agent, const AvEffect& what) {
    EffectChar& effect = *m_effects.Alloc();
    effect.what = what;
    effect.agent = agent;
    effect.action = m_binding;
    if (m_binding) m_binding->effects.LinkTail(effect);
    return effect;
}

void CAvSequencer::FreeAll(AvEffectQueue& queue) {
    while (EffectChar* effect = queue.Head()) Free(*effect);
}

void CAvSequencer::Defer(std::function<void()> call) {
    m_deferred.push_back({m_serial, std::move(call)});
    RunDeferred();
}

void CAvSequencer::RunDeferred() {
    while (!m_deferred.empty()) {
        const ActionChar* oldest = m_sequence.Head();
        if (oldest && oldest->serial <= m_deferred.front().lastSerial) return;
        const std::function<void()> call = std::move(m_deferred.front().call);
        m_deferred.pop_front();
        call();
    }
}

bool CAvSequencer::IsCongested() const {
    const double now = AvTriggerGetClock();
    return !m_sequence.IsEmpty() && now > SETTLING_SECONDS &&
           now - m_sequence.Head()->time > CONGESTED_SECONDS;
}
