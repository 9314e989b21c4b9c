#include "Engine/Map/Route/Route.h"

#include "Base/Rtl/Math.h"

namespace {

constexpr float OVERSHOOT = 0.5f;  // so that rounding doesn't leave a walk short of its goal

// 0 when the straight way doesn't lead there.
size_t WalkToGoal(PathState& path, const AgentPoint& start, const AgentPoint& goal,
                  std::span<AgentPoint> points) {
    const Coord2f toGoal = goal.Xy() - start.Xy();
    const float distance = MathLength(toGoal);
    size_t count =
        PathWalk(path, start, toGoal * (1 / distance), distance + OVERSHOOT, PATH_WALK_SINGLE_STEP, points)
            .value_or(0);
    if (!count) return 0;
    const AgentPoint& end = points[count - 1];
    if (MathLength(end.Xy() - start.Xy()) < distance || end.plane != goal.plane ||
        !PathValidatePoint(path, goal))
        return 0;
    while (count > 1 && points[count - 2].Xy() == goal.Xy()) --count;
    points[count - 1] = goal;
    return count;
}

}  // namespace

size_t RouteWalk(PathState& path, const PeObject& mesh, const AgentPoint& start, Coord2f motion,
                 EPathWalk mode, std::span<AgentPoint> points) {
    ASSERT(!points.empty());
    if (PeIsLoaded(mesh)) return PeWalk(mesh, start, motion, mode, points);
    const float length = MathLength(motion);
    if (length == 0) {
        points[0] = start;
        return 1;
    }
    return PathWalk(path, start, {motion.x / length, motion.y / length}, length + OVERSHOOT, mode, points)
        .value_or(0);
}

size_t RouteFind(PathState& path, PeObject& mesh, const AgentPoint& start, const AgentPoint& goal,
                 float maxLength, std::span<AgentPoint> points) {
    ASSERT(!points.empty());
    if (MathLengthSq(goal.Xy() - start.Xy()) <= std::numeric_limits<float>::epsilon()) {
        points[0] = goal;
        return 1;
    }
    if (PeIsLoaded(mesh)) return PeFindPath(mesh, start, goal, points);
    if (const size_t count = WalkToGoal(path, start, goal, points)) return count;
    return PathSearch(path, start, goal, maxLength, points).count;
}

float RouteGetLength(PathState& path, AgentPoint start, AgentPoint goal, float maxLength, bool isStraight) {
    constexpr float SEARCH_MARGIN = 500;  // the search measures a little more than the route's corners do
    const float tooFar = maxLength + 1;
    // The length must be the same from either end.
    if (goal.plane > start.plane || (goal.plane == start.plane && goal.y > start.y)) std::swap(start, goal);
    const float distanceSq = MathLengthSq(goal.Xy() - start.Xy());
    if (isStraight || (start.plane == goal.plane && distanceSq <= 1))
        return std::min(tooFar, std::sqrt(distanceSq));

    std::array<AgentPoint, 20> corners;
    const PathRoute route = PathSearch(path, start, goal, maxLength + SEARCH_MARGIN, corners);
    if (!route.count || !route.reachesGoal) return tooFar;
    float length = 0;
    Coord2f at = start.Xy();
    for (const AgentPoint& corner : std::span(corners).first(route.count))
        length += MathLength(corner.Xy() - std::exchange(at, corner.Xy()));
    return std::min(tooFar, length + MathLength(goal.Xy() - at));
}
