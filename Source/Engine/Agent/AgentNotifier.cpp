#include "Engine/Agent/AgentNotifier.h"

void CAgentNotifier::Register(AgentId agent, std::unique_ptr<IAgentObject> object) {
    if (agent >= m_clients.Count()) m_clients.SetCount(agent + 1);
    m_clients[agent] = {std::move(object)};
}

void CAgentNotifier::Post(EAgentNotify code, const CAgent& target, uint32_t cookie, const CAgent* source) {
    if (!target.IsInWorld() || (source && !source->IsInWorld())) return;
    AgentNotify notify = {
        .code = code, .targetAgent = target.GetId(), .targetDef = target.GetDef(), .cookie = cookie};
    if (source) {
        notify.sourceAgent = source->GetId();
        notify.sourceDef = source->GetDef();
        notify.sourceObject = m_clients[source->GetId()].object.get();
    }
    m_posted.Add(notify);
}

void CAgentNotifier::Dispatch() {
    if (m_posted.IsEmpty() || !m_delivering.IsEmpty()) return;
    std::swap(m_posted, m_delivering);
    for (const AgentNotify& notify : m_delivering) {
        if (IAgentObject* object = m_clients[notify.targetAgent].object.get()) object->OnAgentNotify(notify);
        if (notify.code != NOTIFY_DESTROY) continue;
        m_clients[notify.targetAgent].object.reset();
        m_onDestroyed(notify.targetAgent);
    }
    m_delivering.Clear();
}
