#include "Vq/AgentView/Select/AvTargetCycle.h"

#include "Vq/AgentView/Core/AvScene.h"

namespace {

// In units of distance.
constexpr float SCORE_MAX = 4500, SCORE_PER_RADIAN = 10 / MATH_PI, SCORE_PER_WEIGHT = 750;

}  // namespace

void CAvTargetCycle::Reset() {
    m_current = 0;
    m_visited.clear();
}

bool CAvTargetCycle::Begin(uint32_t filter) {
    const CAvAgent* controlled = m_manager.Find(m_manager.GetControlledAgent());
    if (!controlled) return false;
    if (std::exchange(m_filter, filter) != filter) Reset();
    m_origin = AvFlat(controlled->GetPosition());
    m_heading = controlled->GetDirection();
    return true;
}

std::optional<float> CAvTargetCycle::Score(AgentId agent) const {
    const CAvAgent* view = m_manager.Find(agent);
    const std::optional<float> weight = view ? view->FilterTest(m_filter) : std::nullopt;
    if (!weight) return {};
    const Coord2f way = AvFlat(view->GetPosition()) - m_origin;
    const float turn = std::abs(std::atan2(MathCross(m_heading, way), MathDot(m_heading, way)));
    const float score = MathLength(way) + turn * SCORE_PER_RADIAN + *weight * SCORE_PER_WEIGHT;
    return score <= SCORE_MAX ? std::optional(score) : std::nullopt;
}

AgentId CAvTargetCycle::Nearest(uint32_t filter) {
    if (!Begin(filter)) return 0;
    Reset();
    return Visit(FindUnvisited(FORWARD, TIES_TO_FIRST), FORWARD);
}

AgentId CAvTargetCycle::Step(uint32_t filter, EDirection direction) {
    if (!Begin(filter)) return 0;
    if (const AgentId next = WalkVisited(direction)) return m_current = next;
    if (const AgentId fresh = FindUnvisited(direction, TIES_TO_LAST)) return Visit(fresh, direction);
    // Every agent has had its turn, so the cycle starts over.
    std::erase_if(m_visited, [&](AgentId agent) { return !Score(agent); });
    if (m_visited.empty()) return m_current = 0;
    return Visit(direction == FORWARD ? m_visited.front() : m_visited.back(), direction);
}

// Removes agents that no longer count.
AgentId CAvTargetCycle::WalkVisited(EDirection direction) {
    for (;;) {
        const ptrdiff_t at = std::ranges::find(m_visited, m_current) - m_visited.begin(),
                        next = at + direction;
        if (at == std::ssize(m_visited) || next < 0 || next == std::ssize(m_visited)) return 0;
        if (Score(m_visited[next])) return m_visited[next];
        m_visited.erase(m_visited.begin() + next);
    }
}

AgentId CAvTargetCycle::FindUnvisited(EDirection direction, ETies ties) const {
    AgentId best = 0;
    float bestScore = INFINITY;
    m_manager.ForEach([&](const CAvAgent& view) {
        const std::optional<float> score = Score(view.GetAgent());
        if (!score || std::ranges::count(m_visited, view.GetAgent())) return;
        const float rank = *score * float(direction);
        if (rank > bestScore || (rank == bestScore && ties == TIES_TO_FIRST)) return;
        best = view.GetAgent();
        bestScore = rank;
    });
    return best;
}

AgentId CAvTargetCycle::Visit(AgentId agent, EDirection direction) {
    std::erase(m_visited, agent);
    if (agent) m_visited.insert(direction == FORWARD ? m_visited.end() : m_visited.begin(), agent);
    return m_current = agent;
}

std::optional<Coord2f> CAvTargetCycle::Project(const CAvAgent& view) const {
    const bool isAhead = MathDot(view.GetPosition() - m_settings.eye, m_settings.viewDirection) > 0;
    if (!isAhead || !m_manager.GetCamera()) return {};
    return GrTransformPointToScreen(m_manager.GetCamera(), view.GetPosition());
}

AgentId CAvTargetCycle::StepOnScreen(uint32_t filter, EDirection direction) {
    if (!Begin(filter)) return 0;
    const CAvAgent* current = m_manager.Find(m_current);
    const float from = current ? Project(*current).value_or(Coord2f{}).x : 0;
    AgentId best = 0;
    // Agents on the wrong side come after all others, beginning at the far edge of the screen.
    std::pair<bool, float> bestRank = {true, INFINITY};
    m_manager.ForEach([&](const CAvAgent& view) {
        const std::optional<Coord2f> at =
            &view != current && Score(view.GetAgent()) ? Project(view) : std::nullopt;
        if (!at || std::abs(at->x) > 1 || std::abs(at->y) > 1) return;
        const float step = (at->x - from) * float(direction);
        if (const std::pair rank = {step <= 0, step}; rank < bestRank) {
            best = view.GetAgent();
            bestRank = rank;
        }
    });
    return best ? Visit(best, FORWARD) : m_current;
}

void CAvTargetCycle::OnRemove(AgentId agent) {
    if (agent == m_current) {
        const AgentId next = WalkVisited(FORWARD);
        m_current = next ? next : WalkVisited(BACKWARD);
    }
    std::erase(m_visited, agent);
}
