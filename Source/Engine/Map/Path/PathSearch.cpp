// A* over trapezoids. The server finds its routes in the same way, so every constant, the approximate roots
// and the order among equals are part of the result.

#include "Base/Rtl/MathFloat4.h"
#include "Engine/Map/Path/IPath.h"

namespace {

// Where the goal isn't ahead, a window is crossed mostly where the route is, and a little toward the goal.
float Blend(float here, float goal) {
    constexpr float WEIGHT = 0.9f;
    return WEIGHT * here + (1 - WEIGHT) * goal;
}

class CSearch {
public:
    CSearch(PathState& path, Coord2f goal, float maxDistance);
    ~CSearch() { m_scratch.openQueue.Clear(); }

    // Whether it reached that trapezoid. If not, it has closed all that it can reach.
    bool Run(const AgentPoint& start, uint32_t goalTrapezoid);
    // The goal's place on whatever plane came nearest, if that holds it: under a bridge, or on one.
    std::optional<AgentPoint> FindGoalOnOtherPlane() const;
    void CollectCorridor(uint32_t last);

private:
    bool IsClosed(uint32_t trapezoid) const {
        return m_nodes[trapezoid].search == m_scratch.searchCount && !m_nodes[trapezoid].open.IsLinked();
    }
    void ExpandEdge(uint32_t from, EPathEdge edge);
    void ExpandPortal(uint32_t from, EPathEdge side);
    Coord2f GetCrossing(Coord2f entry, const PathSpan& window) const;
    Coord2f GetCrossing(Coord2f entry, const PathLine& window) const;
    void Consider(uint32_t from, const AgentPoint& entry);
    void Open(const AgentPoint& entry, uint32_t parent, float length, float estimate);

    const PathState& m_path;
    PathScratch& m_scratch;
    std::span<const PathTrapezoid> m_trapezoids;
    std::span<PathNode> m_nodes;
    Coord2f m_goal;
    float m_maxDistance;
};

CSearch::CSearch(PathState& path, Coord2f goal, float maxDistance)
    : m_path(path),
      m_scratch(*path.scratch),
      m_trapezoids(path.data->trapezoids),
      m_nodes(m_scratch.nodes.get(), m_trapezoids.size()),
      m_goal(goal),
      m_maxDistance(maxDistance) {
    m_scratch.closed.Clear();
    if (++m_scratch.searchCount) return;
    for (PathNode& node : m_nodes) node.search = 0;
    m_scratch.searchCount = 1;
}

[[gnu::flatten]] bool CSearch::Run(const AgentPoint& start, uint32_t goalTrapezoid) {
    Open(start, PATH_NONE, 0, 0);
    while (const PathNode* node = m_scratch.openQueue.Pop()) {
        const auto trapezoid = uint32_t(node - m_nodes.data());
        if (trapezoid == goalTrapezoid) return true;
        m_scratch.closed.Add(trapezoid);
        ExpandEdge(trapezoid, EDGE_TOP);
        ExpandEdge(trapezoid, EDGE_BOTTOM);
        if (m_trapezoids[trapezoid].portalLeft != PATH_NONE) ExpandPortal(trapezoid, EDGE_LEFT);
        if (m_trapezoids[trapezoid].portalRight != PATH_NONE) ExpandPortal(trapezoid, EDGE_RIGHT);
    }
    return false;
}

std::optional<AgentPoint> CSearch::FindGoalOnOtherPlane() const {
    for (const uint32_t trapezoid : m_scratch.closed)
        if (TrapezoidContains(m_goal, m_trapezoids[trapezoid]))
            return AgentPoint{m_goal.x, m_goal.y, m_nodes[trapezoid].plane, trapezoid};
    return {};
}

void CSearch::CollectCorridor(uint32_t last) {
    m_scratch.corridor.Clear();
    for (uint32_t at = last; at != PATH_NONE; at = m_nodes[at].parent) m_scratch.corridor.Add(at);
    std::ranges::reverse(m_scratch.corridor);
}

void CSearch::ExpandEdge(uint32_t from, EPathEdge edge) {
    const PathTrapezoid& trapezoid = m_trapezoids[from];
    for (const uint32_t to : trapezoid.GetNeighbours(edge)) {
        if (to == PATH_NONE) break;
        if (IsClosed(to)) continue;
        const PathSpan window =
            m_trapezoids[to].GetSpan(PathEdgeOpposite(edge)).SharedWith(trapezoid.GetSpan(edge));
        const Coord2f crossing = GetCrossing(m_nodes[from].entry, window);
        Consider(from, {crossing.x, crossing.y, m_nodes[from].plane, to});
    }
}

void CSearch::ExpandPortal(uint32_t from, EPathEdge side) {
    const PathTrapezoid& trapezoid = m_trapezoids[from];
    const PathPortal* pair = PathGetOpenPair(m_path, trapezoid, side);
    if (!pair || m_path.data->portals[trapezoid.GetPortal(side)].sides & PATH_PORTAL_NO_SEARCH) return;
    for (const uint32_t to : m_path.data->GetTrapezoids(*pair)) {
        if (IsClosed(to)) continue;
        if (const std::optional<PathLine> window = PathGetPortalWindow(trapezoid, side, m_trapezoids[to])) {
            const Coord2f crossing = GetCrossing(m_nodes[from].entry, *window);
            Consider(from, {crossing.x, crossing.y, pair->map, to});
        }
    }
}

Coord2f CSearch::GetCrossing(Coord2f entry, const PathSpan& window) const {
    const Coord2f toGoal = m_goal - entry;
    const float fraction = toGoal.y == 0 ? -1 : (window.y - entry.y) * MathReciprocal(toGoal.y);
    if (fraction >= 0) return {window.Clamp(entry.x + toGoal.x * fraction), window.y};
    return {Blend(window.Clamp(entry.x), window.Clamp(m_goal.x)), window.y};
}

Coord2f CSearch::GetCrossing(Coord2f entry, const PathLine& window) const {
    const Coord2f vector = window.Vector();
    float fraction, alongRoute;
    if (MathLineIntersect2d(window.from, vector, entry, m_goal - entry, fraction, alongRoute) &&
        fraction >= 0)
        return window.from + vector * std::min(fraction, 1.0f);
    const auto project = [&](Coord2f point) {
        return std::clamp(MathDot(point - window.from, vector) * MathReciprocal(MathLengthSq(vector)), 0.0f,
                          1.0f);
    };
    return window.from + vector * Blend(project(entry), project(m_goal));
}

// What remains is estimated from the nearer of the trapezoid's top and bottom edges.
void CSearch::Consider(uint32_t from, const AgentPoint& entry) {
    const PathSpan &top = m_trapezoids[entry.trapezoid].top, &bottom = m_trapezoids[entry.trapezoid].bottom;
    const Float4 x = Float4{entry.x, top.Clamp(m_goal.x), bottom.Clamp(m_goal.x)} -
                     Float4{m_nodes[from].entry.x, m_goal.x, m_goal.x};
    const Float4 y = Float4{entry.y, top.y, bottom.y} - Float4{m_nodes[from].entry.y, m_goal.y, m_goal.y};
    const Float4 distances = MathSqrt(x * x + y * y);
    const float length = m_nodes[from].length + distances[0];
    float rest = std::min(distances[1], distances[2]);
    if (std::clamp(m_goal.y, bottom.y, top.y) == m_goal.y) rest -= PATH_TOLERANCE;
    if (length < m_maxDistance) Open(entry, from, length, length + rest);
}

void CSearch::Open(const AgentPoint& entry, uint32_t parent, float length, float estimate) {
    PathNode& node = m_nodes[entry.trapezoid];
    if (node.open.IsLinked()) {
        if (estimate > node.open.GetPriority()) return;
        m_scratch.openQueue.Remove(node);
    }
    node.search = m_scratch.searchCount;
    node.parent = parent;
    node.plane = entry.plane;
    node.length = length;
    node.entry = entry.Xy();
    m_scratch.openQueue.Add(node, estimate);
}

}  // namespace

std::optional<PathLine> PathGetPortalWindow(const PathTrapezoid& from, EPathEdge side,
                                            const PathTrapezoid& to) {
    const auto getDownward = [](const PathTrapezoid& trapezoid, EPathEdge edge) {
        const PathLine line = trapezoid.GetEdge(edge);
        return edge == EDGE_RIGHT ? line : PathLine{line.to, line.from};
    };
    const PathLine ours = getDownward(from, side), theirs = getDownward(to, PathEdgeOpposite(side));
    // Along a horizontal portal the greater x counts as higher.
    const bool isHorizontal =
        from.IsFlat() && to.IsFlat() && ours.from != ours.to && theirs.from != theirs.to;
    const auto height = [&](Coord2f point) { return isHorizontal ? point.x : point.y; };
    const PathLine window = {height(theirs.from) <= height(ours.from) ? theirs.from : ours.from,
                             height(theirs.to) >= height(ours.to) ? theirs.to : ours.to};
    if (height(window.to) > height(window.from)) return {};
    return window;
}

PathRoute PathSearch(PathState& path, const AgentPoint& start, const AgentPoint& goal, float maxDistance,
                     std::span<AgentPoint> points) {
    ASSERT(!points.empty());
    const AgentPoint from = {start.x, start.y, start.plane, FindBufferTrapezoid(path, start)};
    if (from.trapezoid == PATH_NONE || !PathIsFinite(goal.Xy())) return {};
    const AgentPoint to = FindPointTrapezoid(path, goal);
    if (to.trapezoid == from.trapezoid) {
        points[0] = to;
        return {1, true};
    }

    CSearch search(path, to.Xy(), maxDistance);
    const bool isReached = search.Run(from, to.trapezoid);
    if (const std::optional<AgentPoint> target = isReached ? to : search.FindGoalOnOtherPlane()) {
        search.CollectCorridor(target->trapezoid);
        return {PathFindBuild(path, from, *target, points), isReached};
    }
    const Coord2f direction = MathNormalizeRoughly(goal.Xy() - start.Xy());
    return {PathWalk(path, start, direction, maxDistance, PATH_WALK_SINGLE_STEP, points).value_or(0), false};
}
