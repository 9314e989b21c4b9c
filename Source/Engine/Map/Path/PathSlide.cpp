// Sliding: from the end of one stretch of wall, round the corner through the trapezoids that meet there, to
// the next stretch.

#include "Engine/Map/Path/PathWalker.h"

namespace {

constexpr uint32_t MAX_EXAMINATIONS = 20;

}  // namespace

bool CPathWalker::Slide() {
    MoveAlongBarrier();
    for (uint32_t pass = 0; pass < MAX_PASSES; ++pass) {
        if (m_remaining == 0) {
            TakeOver(m_barrier);
            return true;
        }
        const std::optional<Barrier> next = FindNextBarrier();
        if (!next) return FailAtLimit(MAX_EXAMINATIONS);

        const Coord2f vector = next->line.Vector();
        if (MathLengthSq(vector) >= PATH_TOLERANCE * PATH_TOLERANCE) {
            const bool isFree = MathCross(vector, m_direction) < 0;
            const bool turnsBack = MathDot(m_direction, m_isClockwise ? vector : -vector) < 0;
            if (!isFree && turnsBack) m_remaining = 0;
            if (isFree || turnsBack || next->plane != m_plane) {
                TakeOver(*next);
                return true;
            }
        }
        if (MathCross(vector, m_barrier.line.Vector()) != 0 || m_barrier.line.from == m_barrier.line.to)
            TakeOver(*next);
        m_barrier = *next;
        MoveAlongBarrier();
    }
    return FailAtLimit(MAX_PASSES);
}

void CPathWalker::MoveAlongBarrier() {
    const Coord2f end = m_isClockwise ? m_barrier.line.to : m_barrier.line.from;
    const float length = MathLength(end - m_position);
    if (length <= m_remaining) {
        m_position = end;
        m_remaining -= length;
    } else {
        m_position += (end - m_position) * (m_remaining / length);
        m_remaining = 0;
    }
}

void CPathWalker::TakeOver(const Barrier& barrier) {
    m_plane = barrier.plane;
    m_trapezoid = barrier.trapezoid;
    WritePoint();
}

std::optional<CPathWalker::Barrier> CPathWalker::FindNextBarrier() const {
    Barrier at = m_barrier;
    at.edge = GetEdgeAfterBarrier();
    for (uint32_t count = 0; count < MAX_EXAMINATIONS; ++count)
        if (PathEdgeIsSide(at.edge) ? ExamineSide(at) : ExamineEdge(at)) return at;
    return {};
}

EPathEdge CPathWalker::GetEdgeAfterBarrier() const {
    const EPathEdge next = PathEdgeTurn(m_barrier.edge, m_isClockwise ? 1 : EDGES - 1);
    if (PathEdgeIsSide(next)) return next;
    const PathTrapezoid& trapezoid = GetTrapezoid(m_barrier.trapezoid);
    const bool isTip = trapezoid.GetNeighbours(next)[0] == PATH_NONE && trapezoid.GetSpan(next).Width() == 0;
    return isTip ? PathEdgeOpposite(m_barrier.edge) : next;
}

bool CPathWalker::ExamineEdge(Barrier& at) const {
    // Where two pieces meet, the position belongs to the one ahead.
    const PathEdgePieces all = PathGetEdgePieces(*m_path.data, GetTrapezoid(at.trapezoid), at.edge);
    const bool isRightward = m_isClockwise == (at.edge == EDGE_TOP);
    const auto isPassed = [&](const PathSpan& span) {
        return isRightward ? span.xRight <= m_position.x : span.xRight < m_position.x;
    };
    size_t index = 0;
    while (index + 1 < all.count && isPassed(all.pieces[index].span)) ++index;

    const auto& [span, neighbour] = all.pieces[index];
    if (neighbour == PATH_NONE) {
        at.line = PathGetWallLine(span, at.edge);
        return true;
    }
    at.trapezoid = neighbour;
    at.edge = PathEdgeTurn(at.edge, m_isClockwise ? EDGES - 1 : 1);
    return false;
}

bool CPathWalker::ExamineSide(Barrier& at) const {
    const PathTrapezoid& trapezoid = GetTrapezoid(at.trapezoid);
    at.line = trapezoid.GetEdge(at.edge);
    if (!PathIsNear(m_position, at.line.from) && !PathIsNear(m_position, at.line.to)) {
        at.edge = PathEdgeTurn(at.edge, m_isClockwise ? EDGES - 1 : 1);
        return false;
    }
    const PathPortal* pair = PathGetOpenPair(m_path, trapezoid, at.edge);
    const uint32_t beyond = pair ? FindTrapezoidBeyond(*pair, at.edge) : PATH_NONE;
    if (beyond == PATH_NONE) return true;
    at.trapezoid = beyond;
    at.plane = pair->map;
    return false;
}

// Finds, among the trapezoids that touch the position from the other side, the one at the portal's end.
uint32_t CPathWalker::FindTrapezoidBeyond(const PathPortal& pair, EPathEdge side) const {
    const bool isUpperEnd = m_isClockwise == (side == EDGE_RIGHT);
    uint32_t found = PATH_NONE;
    for (const uint32_t beyond : m_path.data->GetTrapezoids(pair)) {
        const float bottom = GetTrapezoid(beyond).bottom.y;
        if (bottom > m_position.y || !IsAlong(beyond, PathEdgeOpposite(side))) continue;
        found = beyond;
        if (isUpperEnd || bottom < m_position.y) break;
    }
    return found;
}
