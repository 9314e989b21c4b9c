#include "Engine/Agent/World/AgentWorld.h"

namespace {

constexpr float MAP_MARGIN = 1024;

// The clock may jump by weeks, and an agent that is wedged in side-steps for ever. So much of a jump is
// played, and the rest passes without anything happening.
constexpr uint32_t JUMP_PLAYED_MS = 60'000, JUMP_PLAYED_TIMERS = 100'000;

}  // namespace

void CAgentWorld::SetMapRect(const RectF& mapRect) {
    m_dims = {mapRect.x0 - MAP_MARGIN, mapRect.y0 - MAP_MARGIN, mapRect.x1 + MAP_MARGIN,
              mapRect.y1 + MAP_MARGIN};
    ASSERT(MathRectIsValid(m_dims));
    m_cells.SetWorldRect(m_dims);
    for (const auto& agent : m_agents)
        if (agent) agent->EnterNewGrid();
}

bool CAgentWorld::Contains(const AgentPoint& point) const {
    return point.x >= m_dims.x0 && point.x <= m_dims.x1 && point.y >= m_dims.y0 && point.y <= m_dims.y1;
}

CAgent& CAgentWorld::Create(const AgentMsgCreate& description) {
    ASSERT(description.IsValid() && !Find(description.agent) && Contains(description.point));
    if (description.agent >= m_agents.Count()) m_agents.SetCount(description.agent + 1);
    m_agents[description.agent] = std::make_unique<CAgent>(*this, description);
    CAgent& agent = *m_agents[description.agent];
    agent.EnterWorld();
    return agent;
}

void CAgentWorld::Delete(AgentId agent) {
    m_agents[agent]->Remove();
    m_agents[agent].reset();
}

void CAgentWorld::Advance(uint32_t elapsedMs) {
    ASSERT(static_cast<int32_t>(elapsedMs) >= 0);
    ASSERT(!m_advancing);
    m_advancing = true;
    const uint32_t startMs = GetTime(), endMs = startMs + elapsedMs;
    uint32_t played = 0;
    do {
        m_observer.OnSettled();
        if (++played > JUMP_PLAYED_TIMERS && GetTime() - startMs > JUMP_PLAYED_MS && GetTime() != endMs)
            SetTime(endMs);
    } while (m_timers.RunNext(endMs));
    m_advancing = false;
}

void CAgentWorld::SetTime(uint32_t timeMs) {
    const uint32_t shiftMs = timeMs - GetTime();
    m_timers.Shift(shiftMs);
    for (const auto& agent : m_agents)
        if (agent) agent->ShiftTimes(shiftMs);
}
