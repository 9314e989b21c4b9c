// Point location: down the graph of query nodes to a trapezoid.

#include "Engine/Map/Path/IPath.h"

namespace {

constexpr uint32_t MAX_NODES = 49'999;

uint32_t GetRoot(const PathStaticData& data, const AgentPoint& point) {
    return point.plane < data.maps.Count() && PathIsFinite(point.Xy()) ? data.maps[point.plane].root
                                                                       : PATH_NONE;
}

// Positive on the side of the node's second child, and 0 on the border between the two.
float GetSide(const PathXNode& node, Coord2f point) { return MathCross(node.vector, point - node.start); }
float GetSide(const PathYNode& node, Coord2f point) {
    return point.y != node.point.y ? node.point.y - point.y : node.point.x - point.x;
}

// The graph shares its nodes, so a search that takes both children must remember where it has been.
class CVisits {
public:
    explicit CVisits(PathState& path) : m_data(*path.data), m_scratch(*path.scratch) {
        if (++m_scratch.locationCount) return;
        std::ranges::fill(m_scratch.nodeVisits, 0);
        m_scratch.locationCount = 1;
    }

    bool IsFirst(uint32_t node) {
        size_t index = node;
        if (node >= FIRST_SINK_NODE_INDEX)
            index = node - FIRST_SINK_NODE_INDEX + m_data.xNodes.Count() + m_data.yNodes.Count();
        else if (node >= FIRST_Y_NODE_INDEX)
            index = node - FIRST_Y_NODE_INDEX + m_data.xNodes.Count();
        return std::exchange(m_scratch.nodeVisits[index], m_scratch.locationCount) != m_scratch.locationCount;
    }

private:
    const PathStaticData& m_data;
    PathScratch& m_scratch;
};

// Pushes the children that come within the buffer distance. The one on top is searched first.
void PushNearChildren(const PathStaticData& data, uint32_t node, Coord2f point, TArray<uint32_t>& stack) {
    const auto push = [&](float distance, uint32_t negative, uint32_t positive) {
        if (distance <= PATH_BUFFER_DISTANCE) stack.Add(negative);
        if (distance >= -PATH_BUFFER_DISTANCE) stack.Add(positive);
    };
    if (node >= FIRST_Y_NODE_INDEX) {
        const PathYNode& y = data.yNodes[node - FIRST_Y_NODE_INDEX];
        push(point.y - y.point.y, y.children[1], y.children[0]);
    } else {
        const PathXNode& x = data.xNodes[node];
        push(GetSide(x, point) * MathRSqrt(MathLengthSq(x.vector)), x.children[0], x.children[1]);
    }
}

}  // namespace

uint32_t FindTrapezoid(PathState& path, const AgentPoint& point) {
    // The loader has checked each node's children.
    const std::span xNodes(path.data->xNodes);
    const std::span yNodes(path.data->yNodes);
    TArray<uint32_t>& untried = path.scratch->nodeStack;
    untried.Clear();
    uint32_t node = GetRoot(*path.data, point);
    for (uint32_t count = 0; count < MAX_NODES; ++count) {
        if (node < FIRST_Y_NODE_INDEX) {
            const PathXNode& x = xNodes[node];
            const float side = GetSide(x, point.Xy());
            if (side == 0) untried.Add(x.children[0]);
            node = x.children[side >= 0];
        } else if (node < FIRST_SINK_NODE_INDEX) {
            const PathYNode& y = yNodes[node - FIRST_Y_NODE_INDEX];
            const float side = GetSide(y, point.Xy());
            if (side == 0) untried.Add(y.children[1]);
            node = y.children[side > 0];
        } else if (node != PATH_NONE) {
            return node - FIRST_SINK_NODE_INDEX;
        } else if (untried.IsEmpty()) {
            return PATH_NONE;
        } else {
            node = untried.Pop();
        }
    }
    static std::atomic_flag s_logged;
    PathLogOnce(path, s_logged, "Path: FindTrapezoid loop count exceeded");
    return PATH_NONE;
}

uint32_t FindBufferTrapezoid(PathState& path, const AgentPoint& point) {
    CVisits visits(path);
    TArray<uint32_t>& stack = path.scratch->nodeStack;
    stack.Clear();
    stack.Add(GetRoot(*path.data, point));
    uint32_t nearest = PATH_NONE;
    float nearestSq = PATH_BUFFER_DISTANCE * PATH_BUFFER_DISTANCE;
    for (uint32_t count = 0; count < MAX_NODES; ++count) {
        if (stack.IsEmpty() || nearestSq == 0) return nearest;
        const uint32_t node = stack.Pop();
        if (node == PATH_NONE || !visits.IsFirst(node)) continue;
        if (node < FIRST_SINK_NODE_INDEX) {
            PushNearChildren(*path.data, node, point.Xy(), stack);
            continue;
        }
        const uint32_t trapezoid = node - FIRST_SINK_NODE_INDEX;
        const float distanceSq = TrapezoidDistanceSq(point.Xy(), path.data->trapezoids[trapezoid]);
        if (distanceSq < nearestSq) nearest = trapezoid, nearestSq = distanceSq;
    }
    static std::atomic_flag s_logged;
    PathLogOnce(path, s_logged, "Path: FindBufferTrapezoid loop count exceeded");
    return PATH_NONE;
}

AgentPoint FindPointTrapezoid(PathState& path, const AgentPoint& point) {
    if (const uint32_t exact = FindTrapezoid(path, point); exact != PATH_NONE)
        return {point.x, point.y, point.plane, exact};
    const uint32_t near = FindBufferTrapezoid(path, point);
    const Coord2f place = near == PATH_NONE
                              ? point.Xy()
                              : TrapezoidGetNearestEdgePoint(point.Xy(), path.data->trapezoids[near]);
    return {place.x, place.y, point.plane, near};
}

bool PathLocatePoint(PathState& path, AgentPoint& point) {
    point.trapezoid = FindPointTrapezoid(path, point).trapezoid;
    return point.trapezoid != PATH_NONE;
}

bool PathValidatePoint(PathState& path, const AgentPoint& point) {
    const AgentPoint found = FindPointTrapezoid(path, point);
    return found.trapezoid != PATH_NONE && found == point &&
           !ObstacleGridContains(path.data->obstacles, path.data->params.rect, point.Xy());
}
