// The funnel algorithm: it turns a corridor of trapezoids into the corners of the shortest line through them.

#include "Engine/Map/Path/IPath.h"

namespace {

constexpr uint32_t MAX_STEPS = 3000;

// The cross product, or 0 for vectors that are nearly in line.
float GetTurn(Coord2f a, Coord2f b) {
    const float cross = MathCross(a, b), size = std::abs(cross);
    if (size < PATH_TOLERANCE) return 0;
    if (size < 1 && std::abs(MathCross(MathNormalize(a), MathNormalize(b))) < PATH_TOLERANCE) return 0;
    return cross;
}

Coord2f GetCrossingPoint(const PathLine& route, const PathLine& window) {
    float fraction, alongRoute;
    // A route that runs along the window crosses where it first meets it.
    if (!MathLineIntersect2d(window.from, window.Vector(), route.from, route.Vector(), fraction, alongRoute))
        MathSegmentDistSq2d(route.from, window.from, window.to, &fraction);
    if (fraction < -PATH_TOLERANCE) return window.from;
    return fraction > 1 + PATH_TOLERANCE ? window.to : window.from + window.Vector() * fraction;
}

class CFunnel {
public:
    CFunnel(PathState& path, const AgentPoint& start, std::span<AgentPoint> points)
        : m_path(path),
          m_corridor(path.scratch->corridor),
          m_crossings(path.scratch->crossings),
          m_output(points) {
        m_crossings.Clear();
        SetApex({start, 0, 0});
    }

    size_t Run(const AgentPoint& target);

private:
    // An end of a window between two trapezoids, with all that is needed to go on from there.
    struct Corner {
        AgentPoint point;
        size_t index;          // in the corridor, of the trapezoid behind the window
        size_t crossingCount;  // portals between the apex and there
    };
    struct Window {
        Coord2f left, right;  // as the traveller sees them
    };

    Coord2f FromApex(const Corner& corner) const { return corner.point.Xy() - m_apex; }
    std::optional<Window> PassToNext();
    void Narrow(const Window& window);
    bool Finish(const AgentPoint& target);
    void TurnAt(Corner corner);
    void SetApex(const Corner& corner);
    void WriteUpTo(const AgentPoint& point);

    const PathState& m_path;
    const TArray<uint32_t>& m_corridor;
    TArray<PathCrossing>& m_crossings;
    CPathOutput m_output;
    size_t m_index = 0;
    uint32_t m_plane = 0;
    Coord2f m_apex{};
    Corner m_left{}, m_right{};
};

size_t CFunnel::Run(const AgentPoint& target) {
    const AgentPoint start = m_left.point;
    for (uint32_t step = 1; !m_output.IsFull(); ++step) {
        if (step == MAX_STEPS) {
            static std::atomic_flag s_logged;
            PathLogOnce(m_path, s_logged, "PathFind: map=%d (0x%x,0x%x,%d) (0x%08x,0x%08x,%d)", m_path.mapId,
                        PathGetBits(start.x), PathGetBits(start.y), start.plane, PathGetBits(target.x),
                        PathGetBits(target.y), target.plane);
            break;
        }
        if (m_index + 1 == m_corridor.Count()) {
            if (Finish(target)) break;
        } else if (const std::optional<Window> window = PassToNext()) {
            Narrow(*window);
        } else {
            static std::atomic_flag s_logged;
            PathLogOnce(m_path, s_logged, "Next pathing trapezoid not found");
            break;
        }
    }
    return m_output.Count();
}

std::optional<CFunnel::Window> CFunnel::PassToNext() {
    const PathStaticData& data = *m_path.data;
    const PathTrapezoid& from = data.trapezoids[m_corridor[m_index]];
    const uint32_t next = m_corridor[++m_index];
    const PathTrapezoid& to = data.trapezoids[next];
    if (from.above[0] == next || from.above[1] == next) {
        const PathSpan shared = from.top.SharedWith(to.bottom);
        return Window{shared.Left(), shared.Right()};
    }
    if (from.below[0] == next || from.below[1] == next) {
        const PathSpan shared = from.bottom.SharedWith(to.top);
        return Window{shared.Right(), shared.Left()};
    }
    for (const EPathEdge side : {EDGE_RIGHT, EDGE_LEFT}) {
        const PathPortal* pair = PathGetOpenPair(m_path, from, side);
        if (!pair || !std::ranges::count(data.GetTrapezoids(*pair), next)) continue;
        const std::optional<PathLine> window = PathGetPortalWindow(from, side, to);
        if (!window) continue;
        m_plane = pair->map;
        m_crossings.Add({*window, m_plane, next});
        return side == EDGE_RIGHT ? Window{window->from, window->to} : Window{window->to, window->from};
    }
    return {};
}

void CFunnel::Narrow(const Window& window) {
    const auto makeCorner = [&](Coord2f at) {
        return Corner{{at.x, at.y, m_plane, m_corridor[m_index]}, m_index, m_crossings.Count()};
    };
    const Corner left =
        GetTurn(window.left - m_apex, FromApex(m_left)) < 0 ? m_left : makeCorner(window.left);
    const Corner right =
        GetTurn(window.right - m_apex, FromApex(m_right)) > 0 ? m_right : makeCorner(window.right);
    const bool isClosed = FromApex(m_left) != Coord2f{0, 0} && GetTurn(FromApex(left), FromApex(right)) > 0;
    if (!isClosed) {
        m_left = left;
        m_right = right;
    } else if (left.point.Xy() == m_left.point.Xy()) {
        TurnAt(m_left);
    } else if (right.point.Xy() == m_right.point.Xy()) {
        TurnAt(m_right);
    } else {
        TurnAt(MathLengthSq(FromApex(left)) < MathLengthSq(FromApex(right)) ? m_left : m_right);
    }
}

bool CFunnel::Finish(const AgentPoint& target) {
    if (GetTurn(target.Xy() - m_apex, FromApex(m_left)) < 0) {
        TurnAt(m_left);
        return false;
    }
    if (GetTurn(target.Xy() - m_apex, FromApex(m_right)) > 0) {
        TurnAt(m_right);
        return false;
    }
    WriteUpTo(target);
    return true;
}

void CFunnel::TurnAt(Corner corner) {
    m_crossings.SetCount(corner.crossingCount);
    WriteUpTo(corner.point);
    SetApex(corner);
}

void CFunnel::SetApex(const Corner& corner) {
    m_apex = corner.point.Xy();
    m_index = corner.index;
    m_plane = corner.point.plane;
    m_left = m_right = {corner.point, corner.index, 0};
}

void CFunnel::WriteUpTo(const AgentPoint& point) {
    for (const PathCrossing& crossing : m_crossings) {
        Coord2f at = GetCrossingPoint({m_apex, point.Xy()}, crossing.window);
        // A corner on the portal is found twice. Rounding must not make a leg of the difference.
        for (const Coord2f corner : {m_apex, point.Xy()})
            if (PathIsNear(at, corner)) at = corner;
        m_output.Write({at.x, at.y, crossing.plane, crossing.trapezoid});
    }
    m_crossings.Clear();
    m_output.Write(point);
}

}  // namespace

size_t PathFindBuild(PathState& path, const AgentPoint& start, const AgentPoint& target,
                     std::span<AgentPoint> points) {
    return CFunnel(path, start, points).Run(target);
}
