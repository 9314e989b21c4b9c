#include "Engine/Agent/World/AgentMap.h"

#include <algorithm>

#include "Base/Rtl/Math.h"

float AgentGetTimeToContact(Coord2f offset, Coord2f velocity, float reachSq) {
    const float speedSq = MathLengthSq(velocity), approach = MathDot(offset, velocity);
    const float discriminant = approach * approach - (MathLengthSq(offset) - reachSq) * speedSq;
    if (speedSq == 0 || discriminant <= 0) return INFINITY;
    const float seconds = (-approach - std::sqrt(discriminant)) / speedSq;
    return seconds >= 0 ? seconds : INFINITY;
}

AgentObstacleContact CAgentOpenField::QueryObstacle(Coord2f start, Coord2f velocity, float radius,
                                                    const RectF&) {
    AgentObstacleContact first;
    for (const AgentObstacle& obstacle : obstacles) {
        const Coord2f offset = start - obstacle.center;
        if (MathDot(offset, velocity) >= 0) continue;
        const float reachSq = (radius + obstacle.radius) * (radius + obstacle.radius);
        const float seconds =
            MathLengthSq(offset) < reachSq ? 0 : AgentGetTimeToContact(offset, velocity, reachSq);
        if (seconds < first.seconds) first = {seconds, obstacle};
    }
    return first;
}

bool CAgentOpenField::ValidatePoint(const AgentPoint& point) {
    return std::ranges::none_of(obstacles, [&](const AgentObstacle& obstacle) {
        return MathLength(point.Xy() - obstacle.center) < obstacle.radius;
    });
}

size_t CAgentOpenField::WalkPath(const AgentPoint& start, Coord2f offset, std::span<AgentPoint> points) {
    points.front() = {start.x + offset.x, start.y + offset.y, start.plane};
    return 1;
}

float CAgentOpenField::GetPathLength(const AgentPoint& from, const AgentPoint& to, float limit) {
    return std::min(MathLength(to.Xy() - from.Xy()), limit + 1);
}

size_t CAgentOpenField::FindPath(const AgentPoint&, const AgentPoint& to, float,
                                 std::span<AgentPoint> points) {
    points.front() = to;
    return 1;
}
