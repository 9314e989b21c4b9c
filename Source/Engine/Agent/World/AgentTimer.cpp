#include "Engine/Agent/World/AgentTimer.h"

void CAgentTimer::Cancel() {
    if (IsLinked()) m_queue->m_heap.Remove(*this);
}

void CAgentTimerQueue::Schedule(CAgentTimer& timer, uint32_t targetMs) {
    timer.Cancel();
    timer.m_queue = this;
    m_heap.Add(timer, {AgentTimeDiff(targetMs, m_time) < 0 ? m_time : targetMs, timer.m_orderKey});
}

bool CAgentTimerQueue::RunNext(uint32_t endMs) {
    if (GetMsToNext() > endMs - m_time) {
        m_time = endMs;
        return false;
    }
    CAgentTimer* timer = m_heap.Pop();
    m_time = timer->GetTargetMs();
    // A crowd's checks fall on one instant on purpose, so each timer counts for itself.
    timer->m_repsAtTime = std::exchange(timer->m_lastRunMs, m_time) == m_time ? timer->m_repsAtTime + 1 : 0;
    ASSERT(timer->m_repsAtTime < 0x1000 && "a timer keeps setting itself for now");
    timer->m_onTimer();
    return true;
}

void CAgentTimerQueue::Shift(uint32_t ms) {
    TArray<CAgentTimer*> timers;
    while (CAgentTimer* timer = m_heap.Pop()) timers.Add(timer);
    m_time += ms;
    for (CAgentTimer* timer : timers) Schedule(*timer, timer->GetTargetMs() + ms);
}
