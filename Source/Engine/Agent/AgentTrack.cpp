#include "Engine/Agent/AgentTrack.h"

namespace {

constexpr int32_t REFRESH_MS = 3333;
constexpr float CATCH_UP_DISTANCE = 300;

}  // namespace

void CAgentTrack::AddAgent(AgentId agent) {
    if (agent >= m_states.Count()) m_states.SetCount(agent + 1);
    ++m_agentCount;
    if (agent == m_lastControlledAgent) m_lastControlledAgent = 0;
}

bool CAgentTrack::RemoveAgent(AgentId agent) {
    m_states[agent] = {};
    if (--m_agentCount) return false;
    m_states.Free();
    m_lastControlledAgent = 0;
    return true;
}

void CAgentTrack::SetControlled(AgentId agent) {
    State& state = m_states[agent];
    if (std::exchange(state.clientControlled, true)) return;
    m_lastControlledAgent = agent;
    state.history.Clear();
}

void CAgentTrack::EndControl(AgentId agent) {
    if (std::exchange(m_states[agent].clientControlled, false)) m_states[agent].history.Clear();
}

void CAgentTrack::OnSyncMovement(const CAgent& agent) {
    if (!agent.IsInWorld()) return;
    State& state = m_states[agent.GetId()];
    const bool wasControlled = state.clientControlled;
    if (wasControlled && AgreesWithPrediction(agent)) return;
    EndControl(agent.GetId());
    state.history.Record(agent, m_sync.GetTime());
    if (wasControlled) Resync();
}

void CAgentTrack::OnPredictedMovement(const CAgent& agent) {
    State& state = m_states[agent.GetId()];
    if (state.clientControlled) state.history.Record(agent, m_predicted.GetTime());
}

bool CAgentTrack::AgreesWithPrediction(const CAgent& agent) {
    if (agent.IsMoving() && agent.GetFacing() == AGENT_FACING_UNPREDICTED) return true;
    IAgentMap& map = m_sync.GetMap();
    const AgentPoint server = agent.GetPoint();
    if (m_states[agent.GetId()].history.Passes(server, map)) return true;

    // Elsewhere, but near, and nothing keeps it from catching up.
    const AgentPoint predicted = m_predicted.Find(agent.GetId())->GetPoint();
    std::array<AgentPoint, 4> corners;
    return MathLength(predicted.Xy() - server.Xy()) <= CATCH_UP_DISTANCE &&
           map.FindPath(server, predicted, CATCH_UP_DISTANCE, corners) &&
           agent.IsPathFree(server, corners[0]);
}

void CAgentTrack::Step() {
    for (AgentId id = 0; id < m_states.Count(); ++id) {
        State& state = m_states[id];
        if (state.history.IsEmpty()) continue;
        CAgent& agent = *m_predicted.Find(id);
        if (!agent.IsInWorld()) continue;
        if (!state.clientControlled) Steer(agent, state.history);
        if (AgentTimeDiff(m_predicted.GetTime(), state.history.GetNewestTime()) <= REFRESH_MS) continue;
        const CAgentWorld& recorded = state.clientControlled ? m_predicted : m_sync;
        state.history.Record(*recorded.Find(id), recorded.GetTime());
    }
}

void CAgentTrack::Steer(CAgent& agent, CAgentHistory& history) {
    const AgentPoint position = agent.GetPoint();
    const auto place = history.Follow(m_predicted.GetTime(), position.Xy(), agent.GetVelocity() == Coord2f{});
    if (!place) return;
    const bool isOnTrack = place->point == position ||
                           m_predicted.GetMap().GetPathLength(
                               place->point, position, AGENT_TOLERANCE_DISTANCE) <= AGENT_TOLERANCE_DISTANCE;
    if (!isOnTrack) agent.Place(place->point);
    if (!place->next.IsValid() || place->next == agent.GetPoint() || place->next == agent.GetTargetPoint())
        return;
    agent.SetMoveParams(place->moveSpeed, place->facing);
    agent.MoveTo(place->next);
}

void CAgentTrack::Resync() {
    ++m_resyncCount;
    for (AgentId id = 0; id < m_predicted.GetIdEnd(); ++id) {
        CAgent* agent = m_predicted.Find(id);
        if (!agent || !agent->IsInWorld()) continue;
        EndControl(id);
        agent->CopyFrom(*m_sync.Find(id), id != m_lastControlledAgent);
    }
}

void CAgentTrack::ShiftTo(uint32_t timeMs) {
    for (State& state : m_states)
        state.history.Shift(timeMs - (state.clientControlled ? m_predicted : m_sync).GetTime());
}

size_t CAgentTrack::CountNodes() const {
    size_t count = 0;
    for (const State& state : m_states) count += state.history.Count();
    return count;
}
