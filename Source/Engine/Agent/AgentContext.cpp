#include "Engine/Agent/AgentContext.h"

#include "Base/Rtl/Prop.h"

using Client = CAgentNotifier::Client;

void CAgentSyncObserver::OnMovementChange(CAgent& agent) { m_context.track.OnSyncMovement(agent); }
void CAgentSyncObserver::OnSettled() { m_context.notifier.Dispatch(); }

void CAgentPredictedObserver::OnMovementChange(CAgent& agent) { m_context.track.OnPredictedMovement(agent); }
void CAgentPredictedObserver::OnMoveDone(CAgent& agent, const CAgent* touched) {
    Post(NOTIFY_MOVE_DONE, agent, &Client::moveCookie, touched);
}
void CAgentPredictedObserver::OnMoveStopped(CAgent& agent) {
    Post(NOTIFY_MOVE_STOPPED, agent, &Client::moveCookie);
}
void CAgentPredictedObserver::OnRotateDone(CAgent& agent) {
    Post(NOTIFY_ROTATE_DONE, agent, &Client::rotateCookie);
}
void CAgentPredictedObserver::OnRotateStopped(CAgent& agent) {
    Post(NOTIFY_ROTATE_STOPPED, agent, &Client::rotateCookie);
}

void CAgentPredictedObserver::Post(EAgentNotify code, const CAgent& agent, uint32_t Client::*cookie,
                                   const CAgent* source) {
    CAgentNotifier& notifier = m_context.notifier;
    notifier.Post(code, agent, std::exchange(notifier.GetClient(agent.GetId()).*cookie, 0), source);
}

void AgentContext::Create(const AgentMsgCreate& description) {
    track.AddAgent(description.agent);
    const CAgent& agent = sync.Create(description);

    // As much of its walk and its turn is left on the other clock.
    AgentMsgCreate shifted = description;
    for (uint32_t* time : {&shifted.timeStopMovement, &shifted.timeRotateEnd})
        if (*time) *time = AgentTimeNonZero(*time + predicted.GetTime() - sync.GetTime());
    predicted.Create(shifted);
    // Without a history the twin would run on past the place where the server ends this walk.
    if (agent.IsMoving()) track.OnSyncMovement(agent);

    notifier.Register(description.agent, nullptr);
    notifier.Post(NOTIFY_CREATE, agent);
    notifier.GetClient(description.agent).object =
        factories[description.def](description.agent, description.defData);
}

void AgentContext::Remove(AgentId agent) {
    notifier.Post(NOTIFY_DESTROY, *sync.Find(agent));
    sync.Find(agent)->Remove();
    predicted.Find(agent)->Remove();
}

void AgentContext::Delete(AgentId agent) {
    sync.Delete(agent);
    predicted.Delete(agent);
    if (track.RemoveAgent(agent)) rate.Reset();
}

AgentContext& AgentContextGet() { return PropContextGet()->Get<AgentContext>(PROP_SLOT_AGENT); }

void AgentContextRegister() {
    PropRegister<AgentContext>(PROP_SLOT_AGENT);
    AgentChannelRegister();
}
