#include "Vq/Item/Cli/ItemTimer.h"

#include "Engine/Agent/Agent.h"

CItemTimer::~CItemTimer() {
    if (m_onCancel)
        for (const Pending& pending : m_pending) m_onCancel(pending.id, pending.data);
}

void CItemTimer::Set(uint32_t id, uint32_t delayMs, uint32_t data) {
    if (!delayMs) return m_onTimer(id, data);
    const uint32_t dueMs = AgentGetTime() + delayMs;
    size_t index = 0;
    while (index < m_pending.Count() && AgentTimeDiff(m_pending[index].dueMs, dueMs) < 0) ++index;
    m_pending.Insert(index, {dueMs, id, data});
    if (!index) AgentTimerSet(m_timer, dueMs);
}

void CItemTimer::Cancel(uint32_t id) {
    const auto found = std::ranges::find(m_pending, id, &Pending::id);
    if (found == m_pending.end()) return;
    const Pending pending = Take(static_cast<size_t>(found - m_pending.begin()));
    if (m_onCancel) m_onCancel(pending.id, pending.data);
}

CItemTimer::Pending CItemTimer::Take(size_t index) {
    const Pending pending = m_pending[index];
    m_pending.RemoveAt(index);
    if (m_pending.IsEmpty())
        m_timer.Cancel();
    else if (!index)
        AgentTimerSet(m_timer, m_pending[0].dueMs);
    return pending;
}

void CItemTimer::Fire() {
    const Pending pending = Take(0);
    m_onTimer(pending.id, pending.data);
}
