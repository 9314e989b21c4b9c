#include "Engine/Agent/AgentHistory.h"

#include <algorithm>

namespace {

constexpr int32_t NODE_REUSE_MS = 2500;
constexpr int32_t KEPT_MS = 5000;
constexpr size_t NODES_MAX = 512;  // more than a player's keys make in that time
constexpr float PASSING_DISTANCE = 100;
constexpr float AT_END_FRACTION = 0.99f;

}  // namespace

void CAgentHistory::Shift(uint32_t ms) {
    for (Node& node : m_nodes) node.timeMs += ms;
    m_endMs += ms;
}

void CAgentHistory::Record(const CAgent& agent, uint32_t nowMs) {
    const Node node = {nowMs,
                       agent.GetPoint(),
                       agent.GetVelocity(),
                       agent.GetMaxSpeed(),
                       agent.GetMoveSpeed(),
                       agent.GetFacing()};
    const AgentPoint end = agent.IsMoving() ? agent.GetSegmentPoint() : node.point;
    if (!IsEmpty() && end == m_end) {
        const Node& newest = m_nodes.Top();
        if (AgentTimeDiff(nowMs, newest.timeMs) <= NODE_REUSE_MS && newest.velocity == node.velocity &&
            newest.maxSpeed == node.maxSpeed && newest.moveSpeed == node.moveSpeed &&
            newest.facing == node.facing) {
            if (!agent.IsMoving()) m_endMs = nowMs;
            return;
        }
    }
    m_nodes.Add(node);
    m_end = end;
    m_endMs = agent.IsMoving() ? agent.GetTimeStopMovement() : nowMs;
    while (Count() > NODES_MAX || (Count() > 1 && AgentTimeDiff(nowMs, m_nodes[1].timeMs) > KEPT_MS))
        m_nodes.RemoveAt(0);
}

CAgentHistory::Motion CAgentHistory::GetMotion(size_t index) const {
    if (index + 1 == Count()) return {m_nodes[index], m_end, m_endMs};
    return {m_nodes[index], m_nodes[index + 1].point, m_nodes[index + 1].timeMs};
}

CAgentHistory::Place CAgentHistory::Motion::GetPlaceAt(uint32_t time) const {
    const Coord2f at = point.Xy() + velocity * (static_cast<float>(AgentTimeDiff(time, timeMs)) * 0.001f);
    return {time == endMs ? end : AgentPoint{at.x, at.y, point.plane},
            IsMoving() ? end : AGENT_INVALID_POSITION, moveSpeed, facing};
}

// None when the motion has no part within the tolerance of that time.
std::optional<CAgentHistory::Place> CAgentHistory::Motion::FindNearest(uint32_t time,
                                                                       Coord2f position) const {
    if (!IsMoving()) return Place{point};
    float fraction = 0;
    if (MathLengthSq(end.Xy() - point.Xy()) >= 1)
        MathSegmentDistSq2d(position, point.Xy(), end.Xy(), &fraction);
    const uint32_t nearestMs =
        timeMs +
        static_cast<uint32_t>(MathRoundToInt(static_cast<float>(AgentTimeDiff(endMs, timeMs)) * fraction));
    const uint32_t allowedMs =
        time + static_cast<uint32_t>(
                   std::clamp(AgentTimeDiff(nearestMs, time), -AGENT_TOLERANCE_MS, AGENT_TOLERANCE_MS));
    if (allowedMs - timeMs > endMs - timeMs) return {};
    return GetPlaceAt(allowedMs);
}

std::optional<CAgentHistory::Place> CAgentHistory::Follow(uint32_t timeMs, Coord2f position,
                                                          bool isStanding) {
    if (AgentTimeDiff(timeMs, m_endMs) > AGENT_TOLERANCE_MS) return Place{m_end};
    size_t index = Count();
    while (index && AgentTimeDiff(m_nodes[index - 1].timeMs, timeMs) > AGENT_TOLERANCE_MS) --index;
    if (!index) return Place{m_nodes[0].point};

    std::optional<Place> place;
    size_t placeIndex = 0;
    bool isNear = false;
    float bestSq = AGENT_TOLERANCE_DISTANCE * AGENT_TOLERANCE_DISTANCE;
    while (index--) {
        const Motion motion = GetMotion(index);
        const int32_t toStartMs = AgentTimeDiff(motion.timeMs, timeMs),
                      toEndMs = AgentTimeDiff(motion.endMs, timeMs);
        const int32_t offMs = std::min(std::max(toStartMs, 0), toEndMs);
        // Only while the clocks are half their round apart.
        if (offMs < -AGENT_TOLERANCE_MS || offMs > AGENT_TOLERANCE_MS) return {};
        if (!isNear && (!place || offMs >= 0)) {
            place = motion.GetPlaceAt(timeMs + static_cast<uint32_t>(offMs));
            placeIndex = index;
        }
        const std::optional<Place> nearest = motion.FindNearest(timeMs, position);
        if (const float distanceSq = nearest ? MathLengthSq(position - nearest->point.Xy()) : INFINITY;
            distanceSq <= bestSq) {
            place = nearest;
            placeIndex = index;
            bestSq = distanceSq;
            isNear = true;
        }
        if ((isStanding && isNear) || toStartMs < -AGENT_TOLERANCE_MS) break;
    }
    m_nodes.RemoveAt(0, placeIndex);
    return place;
}

bool CAgentHistory::Passes(const AgentPoint& point, IAgentMap& map) {
    for (size_t index = 0; index < Count(); ++index) {
        const Motion motion = GetMotion(index);
        float fraction = 0;
        const float distanceSq =
            MathSegmentDistSq2d(point.Xy(), motion.point.Xy(), motion.end.Xy(), &fraction);
        if (distanceSq > PASSING_DISTANCE * PASSING_DISTANCE) continue;
        const Coord2f at = motion.point.Xy() + (motion.end.Xy() - motion.point.Xy()) * fraction;
        const AgentPoint nearest =
            fraction >= AT_END_FRACTION ? motion.end : AgentPoint{at.x, at.y, motion.point.plane};
        if (map.GetPathLength(point, nearest, PASSING_DISTANCE) > PASSING_DISTANCE) continue;
        m_nodes.RemoveAt(0, index);
        return true;
    }
    return false;
}
