// Collision avoidance: how an agent keeps out of obstacles and other agents, by side-stepping or else by
// stopping.

#include <algorithm>

#include "Engine/Agent/World/AgentWorld.h"

namespace {

constexpr uint32_t SIDE_STEPS_MAX = 6;  // in a row, without walking one to its end
constexpr float SIDE_STEP_CLEARANCE = 10;
constexpr float AHEAD_COSINE = 0.5f;
constexpr float FORECAST_MS = 60'000;                 // cells and contacts are looked at again after that
constexpr float OBSTACLE_FORECAST_SECONDS = 536'870;  // obstacles don't move, so as far as times reach
constexpr float TOUCHING_SECONDS = 0.0005f;

uint32_t GetEventTime(uint32_t nowMs, float ms) {
    return AgentTimeNonZero(nowMs + std::max(MathCeilToUnsigned(std::min(ms, FORECAST_MS)), 1u));
}

bool IsAhead(Coord2f unitWay, Coord2f offset) {
    return MathDot(unitWay, MathNormalize(offset)) > AHEAD_COSINE;
}

// Along one axis, until a disc reaches the edge that it moves towards.
float GetMsToEdge(float position, float velocity, float radius, float low, float high) {
    if (velocity == 0) return INFINITY;
    const float margin = velocity > 0 ? high - (position + radius) : position - radius - low;
    return std::max(margin, 0.0f) * 1000 / std::abs(velocity);
}

}  // namespace

bool CAgent::UpdateCells() {
    m_timeCellEvent = 0;
    if (!m_isInWorld) return m_world.m_cells.Move(m_agentId, m_cellRect, {});
    const Coord2f at = GetPoint().Xy();
    const float radius = m_boundingRadius + AGENT_DEF_DEFAULT_SPACING / 2;
    const RectI cells = CAgentCells::GetRect(at, radius);
    if (m_velocity != Coord2f{}) {
        const RectF edges = CAgentCells::ToWorld(cells);
        m_timeCellEvent =
            GetEventTime(GetTime(), std::min(GetMsToEdge(at.x, m_velocity.x, radius, edges.x0, edges.x1),
                                             GetMsToEdge(at.y, m_velocity.y, radius, edges.y0, edges.y1)));
    }
    return m_world.m_cells.Move(m_agentId, m_cellRect, cells);
}

RectF CAgent::GetObstacleArea() const {
    return m_flags & AGENT_FLAG_INVISIBLE ? RectF{} : CAgentCells::ToWorld(m_cellRect);
}

bool CAgent::CheckObstacles() {
    for (bool hasChanged = false;; hasChanged = true) {
        m_timeObstacleEvent = 0;
        if (!IsMoving() || !(m_flags & AGENT_FLAG_SOLID)) return hasChanged;
        const AgentPoint point = GetPoint();
        const auto [seconds, obstacle] =
            m_world.GetMap().QueryObstacle(point.Xy(), m_velocity, m_boundingRadius, GetObstacleArea());
        if (!(seconds <= OBSTACLE_FORECAST_SECONDS)) return hasChanged;
        if (const uint32_t ms = MathRoundToUnsigned(seconds * 1000)) {
            m_timeObstacleEvent = AgentTimeNonZero(GetTime() + ms);
            return hasChanged;
        }

        const float reachSq = (m_boundingRadius + obstacle.radius) * (m_boundingRadius + obstacle.radius);
        if (!(m_flags & AGENT_FLAG_KEEP_BLOCKED_TARGET) &&
            MathLengthSq(m_targetPoint.Xy() - obstacle.center) < reachSq) {
            m_world.m_observer.OnMoveStopped(*this);
            StopAt(point);
        } else if (SideStep(obstacle.center, reachSq)) {
            UpdateCells();
        } else {
            StopAt(point);
        }
    }
}

// False when there is no way round.
bool CAgent::SideStep(Coord2f center, float reachSq) {
    if (m_sideStepCount >= SIDE_STEPS_MAX) return false;
    ++m_sideStepCount;
    const std::optional<AgentPoint> point = FindSideStepPoint(center, reachSq);
    if (point) StartSegment(*point, SEGMENT_SIDE_STEP);
    return point.has_value();
}

// At a right angle to the way, and so far that the line from there to the target clears the circle.
std::optional<AgentPoint> CAgent::FindSideStepPoint(Coord2f center, float reachSq) const {
    const AgentPoint from = GetPoint();
    const Coord2f toTarget = m_targetPoint.Xy() - from.Xy();
    if (toTarget == Coord2f{} || MathLengthSq(m_targetPoint.Xy() - center) < reachSq) return {};
    const float reach = std::sqrt(reachSq);
    const float distFromLine = MathCross(center - from.Xy(), toTarget) / MathLength(toTarget);
    if (distFromLine > reach + 1) return {};

    const Coord2f left = MathNormalize(Coord2f{-m_velocity.y, m_velocity.x});
    const Coord2f step =
        (distFromLine >= 0 ? left : -left) * (reach + SIDE_STEP_CLEARANCE - std::abs(distFromLine));
    const AgentPoint to = {from.x + step.x, from.y + step.y, from.plane};
    IAgentMap& map = m_world.GetMap();
    if (!m_world.Contains(to) || !map.ValidatePoint(to) || !IsPathFree(from, to)) return {};
    std::array<AgentPoint, 4> walk;
    for (const AgentPoint& point : std::span(walk).first(map.WalkPath(from, step, walk)))
        if (point.plane != from.plane) return {};
    return to;
}

bool CAgent::IsPathFree(const AgentPoint& from, const AgentPoint& to) const {
    const Coord2f way = MathNormalize(to.Xy() - from.Xy());
    m_world.m_cells.Query(m_flags & AGENT_FLAG_INVISIBLE ? RectI{} : m_cellRect, m_world.m_blockers);
    for (const AgentId id : m_world.m_blockers) {
        const CAgent& other = *m_world.Find(id);
        if (id == m_agentId || other.m_flags & AGENT_FLAG_INVISIBLE) continue;
        const Coord2f offset = other.GetPoint().Xy() - from.Xy();
        if (MathLengthSq(offset) <= GetContactDistanceSq(other) && IsAhead(way, offset)) return false;
    }
    const Coord2f velocity = way * (m_maxSpeed * m_moveSpeed);
    return m_world.GetMap().QueryObstacle(from.Xy(), velocity, m_boundingRadius, GetObstacleArea()).seconds >=
           TOUCHING_SECONDS;
}

float CAgent::GetContactDistanceSq(const CAgent& other) const {
    float distance = m_boundingRadius + other.m_boundingRadius;
    if (m_def == other.m_def) {
        const bool areMates = m_teamToken && m_teamToken == other.m_teamToken &&
                              m_targetAgent != other.m_agentId && other.m_targetAgent != m_agentId;
        distance =
            areMates ? 2 * std::min(m_teamRadius, other.m_teamRadius) : distance + AGENT_DEF_DEFAULT_SPACING;
    }
    return distance * distance;
}

// Whether this agent has to mind the other, who stands at `offset` from it.
bool CAgent::MayMeet(const CAgent& other, Coord2f offset, EContacts which) const {
    if (!IsMoving() || !(m_flags & other.m_flags & AGENT_FLAG_SOLID) || other.m_flags & AGENT_FLAG_INVISIBLE)
        return false;
    return offset != Coord2f{} &&
           (which == CONTACTS_FORCED || MathDot(offset, other.m_velocity - m_velocity) <= 0);
}

bool CAgent::CheckContacts(EContacts which) {
    float soonest = INFINITY;
    if (which == CONTACTS_NEW && m_timeRadiusEvent)
        soonest = static_cast<float>(AgentTimeDiff(m_timeRadiusEvent, GetTime())) * 0.001f;
    const auto findTouching = [&]() -> const CAgent* {
        const Coord2f at = GetPoint().Xy(), way = MathNormalize(m_velocity);
        for (const AgentId id : m_world.m_neighbours) {
            const CAgent& other = *m_world.Find(id);
            const Coord2f offset = other.GetPoint().Xy() - at;
            if (!MayMeet(other, offset, which) || !IsAhead(way, offset)) continue;
            const float reachSq = GetContactDistanceSq(other);
            if (MathLengthSq(offset) <= reachSq) return &other;
            soonest =
                std::min(soonest, AgentGetTimeToContact(offset, other.m_velocity - m_velocity, reachSq));
        }
        return nullptr;
    };

    bool hasChanged = false;
    if (IsMoving() && m_flags & AGENT_FLAG_SOLID) {
        m_world.m_cells.Query(m_cellRect, m_world.m_neighbours);
        for (const CAgent* other; IsMoving() && (other = findTouching()); hasChanged = true) OnTouch(*other);
    }
    m_timeRadiusEvent = std::isinf(soonest) ? 0 : GetEventTime(GetTime(), soonest * 1000);
    return hasChanged;
}

void CAgent::OnTouch(const CAgent& other) {
    if (other.m_agentId == m_targetAgent) {
        m_world.m_observer.OnMoveDone(*this, &other);
        StopAt(GetPoint());
    } else if (m_targetPoint.Xy() != m_point.Xy() &&
               SideStep(other.GetPoint().Xy(), GetContactDistanceSq(other))) {
        CheckObstacles();
        UpdateCells();
    } else {
        m_world.m_observer.OnMoveStopped(*this);
        StopAt(GetPoint());
    }
}

// Wakes those who would run into this agent, now that it has come or turned into their way.
void CAgent::ScheduleNeighbours(EContacts which) {
    if (!(m_flags & AGENT_FLAG_SOLID) || m_flags & AGENT_FLAG_INVISIBLE) return;
    const Coord2f at = GetPoint().Xy();
    m_world.m_cells.Query(m_cellRect, m_world.m_neighbours);
    for (const AgentId id : m_world.m_neighbours) {
        CAgent& other = *m_world.Find(id);
        if (!other.IsMoving()) continue;
        const Coord2f offset = at - other.GetPoint().Xy();
        if (!other.MayMeet(*this, offset, which)) continue;
        const float reachSq = GetContactDistanceSq(other);
        const float seconds = MathLengthSq(offset) <= reachSq
                                  ? 0
                                  : AgentGetTimeToContact(offset, m_velocity - other.m_velocity, reachSq);
        const float known =
            other.m_timeRadiusEvent
                ? static_cast<float>(AgentTimeDiff(other.m_timeRadiusEvent, GetTime())) * 0.001f
                : INFINITY;
        if (seconds >= known) continue;
        other.m_timeRadiusEvent = GetEventTime(GetTime(), seconds * 1000);
        other.Reschedule();
    }
}
