#include "Engine/Map/Path/PathWalker.h"

namespace {

constexpr float EDGE_OVERHANG = 0.001f;  // of its length: how far beside an edge a ray still meets it
constexpr float MAP_MARGIN = 1024;       // a walk that ends further outside has no last point

// A direction along an axis would run along edges.
Coord2f TurnOffAxes(Coord2f direction) {
    constexpr float LITTLE = 0.001f, NEARLY_ALL = 0.99999899f;
    if (std::abs(direction.y) < LITTLE) return {direction.x > 0 ? NEARLY_ALL : -NEARLY_ALL, LITTLE};
    if (std::abs(direction.x) < LITTLE) return {LITTLE, direction.y > 0 ? NEARLY_ALL : -NEARLY_ALL};
    return direction;
}

bool IsNearMap(const RectF& map, Coord2f point) {
    return point.x >= map.x0 - MAP_MARGIN && point.x < map.x1 + MAP_MARGIN &&
           point.y >= map.y0 - MAP_MARGIN && point.y < map.y1 + MAP_MARGIN;
}

Coord2f GetNearestCorner(const PathTrapezoid& trapezoid, Coord2f point) {
    const bool isTop = std::abs(trapezoid.top.y - point.y) < std::abs(trapezoid.bottom.y - point.y);
    const PathSpan& span = isTop ? trapezoid.top : trapezoid.bottom;
    return std::abs(span.xLeft - point.x) < std::abs(span.xRight - point.x) ? span.Left() : span.Right();
}

}  // namespace

CPathWalker::CPathWalker(const PathState& path, const AgentPoint& asked, const AgentPoint& start,
                         Coord2f direction, float distance, std::span<AgentPoint> points)
    : m_path(path),
      m_asked(asked),
      m_direction(TurnOffAxes(direction)),
      m_remaining(distance),
      m_position(start.Xy()),
      m_plane(start.plane),
      m_trapezoid(start.trapezoid),
      m_output(points) {}

bool CPathWalker::StepAndSlide() {
    uint32_t stoppedIn = PATH_NONE;
    for (uint32_t pass = 0; pass <= MAX_PASSES; ++pass) {
        if (!StepStraight()) return false;
        if (m_remaining == 0 || std::exchange(stoppedIn, m_trapezoid) == m_trapezoid) return true;
        if (!Slide()) return false;
        if (m_remaining == 0) return true;
    }
    return FailAtLimit(MAX_PASSES);
}

bool CPathWalker::StepStraight() {
    EPathEdge entry = EDGE_NONE;
    for (uint32_t crossings = 0; crossings < MAX_PASSES; ++crossings) {
        const std::optional<Exit> exit = FindExit(entry);
        if (!exit) return false;
        MoveToExit(*exit);
        if (m_remaining == 0) {
            if (IsNearMap(m_path.data->params.rect, m_position)) WritePoint();
            return true;
        }
        if (!(PathEdgeIsSide(exit->edge) ? CrossSide(exit->edge) : CrossEdge(exit->edge))) {
            WritePoint();
            return true;
        }
        entry = PathEdgeOpposite(exit->edge);
    }
    return FailAtLimit(MAX_PASSES);
}

// The ray may start on an edge, so of those that it meets the furthest is the way out.
std::optional<CPathWalker::Exit> CPathWalker::FindExit(EPathEdge entry) const {
    const PathTrapezoid& trapezoid = GetTrapezoid(m_trapezoid);
    std::array<Exit, 3> furthest;
    size_t count = 0;
    std::optional<Exit> nearestMiss;
    float leastMiss = std::numeric_limits<float>::infinity();
    for (const EPathEdge edge : {m_direction.y > 0 ? EDGE_TOP : EDGE_BOTTOM, EDGE_LEFT, EDGE_RIGHT}) {
        const PathLine line = trapezoid.GetEdge(edge);
        float distance, fraction;
        if (edge == entry ||
            !MathLineIntersect2d(m_position, m_direction, line.from, line.Vector(), distance, fraction))
            continue;
        if (fraction >= -EDGE_OVERHANG && fraction <= 1 + EDGE_OVERHANG) {
            if (count && distance > furthest[0].distance + PATH_TOLERANCE) count = 0;
            if (!count || distance >= furthest[0].distance - PATH_TOLERANCE)
                furthest[count++] = {edge, distance};
        } else if (const float miss = fraction < 0 ? -fraction : fraction - 1; miss < leastMiss) {
            leastMiss = miss;
            nearestMiss = {edge, distance};
        }
    }
    if (!count) return nearestMiss;
    return count == 1 ? furthest[0] : BreakTie({furthest.data(), count});
}

// At a corner, the edge wins that leads away from it most as the walk does.
CPathWalker::Exit CPathWalker::BreakTie(std::span<const Exit> tied) const {
    const PathTrapezoid& trapezoid = GetTrapezoid(m_trapezoid);
    const Coord2f corner = GetNearestCorner(trapezoid, m_position);
    return std::ranges::max(tied, {}, [&](const Exit& exit) {
        if (trapezoid.IsFlat() && PathEdgeIsSide(exit.edge)) return -std::numeric_limits<float>::infinity();
        const PathLine line = trapezoid.GetEdge(exit.edge);
        const float along = MathDot(m_direction, MathNormalize(line.Vector()));
        return PathIsNear(line.from, corner) ? along : -along;
    });
}

void CPathWalker::MoveToExit(const Exit& exit) {
    const PathTrapezoid& trapezoid = GetTrapezoid(m_trapezoid);
    const Coord2f onRay = m_position + m_direction * exit.distance;
    Coord2f point = onRay;
    bool isClamped;
    if (PathEdgeIsSide(exit.edge)) {
        const PathLine side = trapezoid.GetEdge(exit.edge);
        const bool isAbove = onRay.y > trapezoid.top.y;
        isClamped = isAbove || onRay.y < trapezoid.bottom.y;
        if (isClamped) point = isAbove == (exit.edge == EDGE_LEFT) ? side.to : side.from;
    } else {
        point = {trapezoid.GetSpan(exit.edge).Clamp(onRay.x), trapezoid.GetSpan(exit.edge).y};
        isClamped = point.x != onRay.x;
    }

    const float distance = isClamped ? MathLength(point - m_position) : std::max(exit.distance, 0.0f);
    if (distance <= m_remaining) {
        m_position = point;
        m_remaining -= distance;
    } else {
        // A ray that had to be clamped runs outside the trapezoid before it gets there.
        m_position += isClamped ? (point - m_position) * (m_remaining / distance) : m_direction * m_remaining;
        m_remaining = 0;
    }
}

bool CPathWalker::CrossEdge(EPathEdge edge) {
    const PathEdgePieces pieces = PathGetEdgePieces(*m_path.data, GetTrapezoid(m_trapezoid), edge);
    uint32_t next = PATH_NONE;
    PathSpan wall = pieces.pieces[0].span;
    for (const auto& [span, neighbour] : pieces.All()) {
        if (m_position.x < span.xLeft || m_position.x > span.xRight) continue;
        if (neighbour == PATH_NONE)
            wall = span;
        else if (next == PATH_NONE || m_direction.x > 0)  // where two neighbours meet, the direction decides
            next = neighbour;
    }
    if (next == PATH_NONE) {
        SetBarrier(PathGetWallLine(wall, edge), edge);
        return false;
    }
    if (std::abs(GetTrapezoid(next).GetSpan(PathEdgeOpposite(edge)).y - wall.y) >= PATH_TOLERANCE) {
        static std::atomic_flag s_logged;
        PathLogOnce(m_path, s_logged, "PathDir: map=%d (0x%x,0x%x,%d) (0x%08x,0x%08x)", m_path.mapId,
                    PathGetBits(m_asked.x), PathGetBits(m_asked.y), m_asked.plane, PathGetBits(m_direction.x),
                    PathGetBits(m_direction.y));
    }
    m_trapezoid = next;
    return true;
}

bool CPathWalker::CrossSide(EPathEdge side) {
    const PathTrapezoid& trapezoid = GetTrapezoid(m_trapezoid);
    if (const PathPortal* pair = PathGetOpenPair(m_path, trapezoid, side))
        for (const uint32_t beyond : m_path.data->GetTrapezoids(*pair))
            if (IsAlong(beyond, PathEdgeOpposite(side))) {
                m_trapezoid = beyond;
                m_plane = pair->map;
                WritePoint();
                return true;
            }
    SetBarrier(trapezoid.GetEdge(side), side);
    return false;
}

bool CPathWalker::IsAlong(uint32_t trapezoid, EPathEdge side) const {
    const PathLine line = GetTrapezoid(trapezoid).GetEdge(side);
    if (line.from == line.to) return PathIsNear(line.from, m_position);
    const float fraction = MathDot(m_position - line.from, line.Vector()) / MathLengthSq(line.Vector());
    return fraction >= -PATH_TOLERANCE && fraction <= 1 + PATH_TOLERANCE;
}

void CPathWalker::SetBarrier(const PathLine& line, EPathEdge edge) {
    m_barrier = {line, edge, m_plane, m_trapezoid};
    m_isClockwise = MathDot(m_direction, line.Vector()) > 0;
}

bool CPathWalker::FailAtLimit(uint32_t limit) const {
    static std::atomic_flag s_logged;
    PathLogOnce(m_path, s_logged, "PathDir: map=%d (0x%x,0x%x,%d) (0x%08x,0x%08x)  value < %d", m_path.mapId,
                PathGetBits(m_asked.x), PathGetBits(m_asked.y), m_asked.plane, PathGetBits(m_direction.x),
                PathGetBits(m_direction.y), limit);
    return false;
}

std::optional<size_t> PathWalk(PathState& path, const AgentPoint& start, Coord2f direction, float distance,
                               EPathWalk mode, std::span<AgentPoint> points) {
    if (!PathIsFinite(direction) || !(distance >= 0)) return 0;
    const AgentPoint located = FindPointTrapezoid(path, start);
    if (located.trapezoid == PATH_NONE) return 0;
    CPathWalker walker(path, start, located, direction, distance, points);
    if (!(mode == PATH_WALK_SINGLE_STEP ? walker.StepStraight() : walker.StepAndSlide())) return {};
    return walker.GetCount();
}
