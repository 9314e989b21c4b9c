#include "Engine/Map/PathBuild/PathDecomposition.h"

namespace {

constexpr size_t MAX_QUERY_NODES = 4'000'000;
constexpr CPathDecomposition::Neighbours NEITHER = {PATH_NONE, PATH_NONE};
constexpr double INFINITE = std::numeric_limits<double>::infinity();

Failure FailCrowded(Coord2d point) {
    return Fail("Pathing segments come too close to each other at (%g, %g)", point.x, point.y);
}

}  // namespace

uint32_t CPathVertices::Enter(Coord2d point) {
    constexpr double STEP = 0.01;
    const auto column = int32_t(point.x / STEP), row = int32_t(point.y / STEP);
    const auto [entry, isNew] =
        m_indices.emplace(uint64_t(uint32_t(column)) << 32 | uint32_t(row), uint32_t(m_positions.Count()));
    if (isNew) m_positions.Add({float(column * STEP), float(row * STEP)});
    return entry->second;
}

CPathDecomposition::CPathDecomposition() {
    Add({{INFINITE, INFINITE},
         {-INFINITE, -INFINITE},
         NEITHER,
         NEITHER,
         NEITHER,
         {PATH_NO_PORTAL, PATH_NO_PORTAL},
         PATH_NONE,
         true});
}

uint32_t CPathDecomposition::Add(Trapezoid trapezoid) {
    trapezoid.sink = uint32_t(m_nodes.Add({SINK_NODE, Count(), {}, NEITHER}));
    return uint32_t(m_trapezoids.Add(trapezoid));
}

Result<void> CPathDecomposition::Insert(std::span<const PathSegment> segments) {
    CPathBsp bsp;
    for (const PathSegment& segment : segments) {
        const auto first = uint32_t(m_segments.Count());
        TRY(bsp.Insert(segment, m_segments));
        for (const PathSegment& piece : std::span(m_segments).subspan(first)) {
            m_vertices.Enter(piece.start);
            m_vertices.Enter(piece.end);
        }
        for (uint32_t piece = first; piece < m_segments.Count(); ++piece) TRY(Thread(piece));
        if (m_nodes.Count() > MAX_QUERY_NODES)
            return Fail("Too many pathing segments: the limit was reached at (%g, %g)", segment.start.x,
                        segment.start.y);
    }
    return {};
}

// None for what has been removed.
uint32_t CPathDecomposition::Locate(Coord2d point) const {
    for (uint32_t index = 0; index != PATH_NONE;) {
        const Node& node = m_nodes[index];
        if (node.type == SINK_NODE) return node.item;
        index = node.children[node.type == Y_NODE ? PathIsAbove(node.point, point)
                                                  : m_segments[node.item].GetSide(point) > 0];
    }
    return PATH_NONE;
}

uint32_t CPathDecomposition::Split(uint32_t trapezoid, Coord2d point) {
    m_vertices.Enter(point);
    const uint32_t lowerIndex = Add(m_trapezoids[trapezoid]);
    Trapezoid &upper = m_trapezoids[trapezoid], &lower = m_trapezoids[lowerIndex];
    for (const uint32_t below : lower.below)
        if (below != PATH_NONE) std::ranges::replace(m_trapezoids[below].above, trapezoid, lowerIndex);
    upper.bottom = lower.top = point;
    upper.below = {lowerIndex, PATH_NONE};
    lower.above = {trapezoid, PATH_NONE};
    const uint32_t node =
        std::exchange(upper.sink, uint32_t(m_nodes.Add({SINK_NODE, trapezoid, {}, NEITHER})));
    m_nodes[node] = {Y_NODE, PATH_NONE, point, {upper.sink, lower.sink}};
    return lowerIndex;
}

// The point may lie on a wall, and then no way leads between the two.
Result<uint32_t> CPathDecomposition::SplitBetweenWalls(uint32_t trapezoid, Coord2d point) {
    constexpr double ROUNDING = 1e-9;
    const uint32_t lower = Split(trapezoid, point);
    for (const EPathSide side : {SIDE_LEFT, SIDE_RIGHT}) {
        bool isOpen = true;
        if (const uint32_t wall = m_trapezoids[lower].segments[side]; wall != PATH_NONE) {
            const Coord2d vector = m_segments[wall].Vector();
            const double distance =
                m_segments[wall].GetSide(point) / std::sqrt(vector.x * vector.x + vector.y * vector.y);
            const double room = side == SIDE_LEFT ? distance : -distance;
            if (room < -PATH_TOLERANCE) return FailCrowded(point);
            isOpen = room > ROUNDING;
        }
        m_trapezoids[trapezoid].below[side] = isOpen ? lower : PATH_NONE;
        m_trapezoids[lower].above[side] = isOpen ? trapezoid : PATH_NONE;
    }
    return lower;
}

// Past the corner between two trapezoids. `beyond` are the neighbours there.
CPathDecomposition::Link CPathDecomposition::Pass(const PathSegment& segment, Coord2d corner,
                                                  const Neighbours& beyond) const {
    const EPathSide side = segment.GetSide(corner) > 0 ? SIDE_RIGHT : SIDE_LEFT, other = PathOtherSide(side);
    // Where the corner touches the segment, rounding may have put it on the wrong side.
    return beyond[other] != PATH_NONE ? Link{beyond[other], side} : Link{beyond[side], other};
}

// From the trapezoid below the segment's start to the one above its end. Both are split there if need be.
Result<void> CPathDecomposition::FindChain(const PathSegment& segment) {
    // The ends may lie on other segments. Where no way leads on, the corner there is the end, but for
    // rounding.
    uint32_t trapezoid = Locate(segment.start + segment.Vector() * 0.1);
    while (PathIsAbove(segment.start, m_trapezoids[trapezoid].top)) {
        const Link next = Pass(segment, m_trapezoids[trapezoid].top, m_trapezoids[trapezoid].above);
        if (next.trapezoid == PATH_NONE) break;
        trapezoid = next.trapezoid;
    }
    if (m_trapezoids[trapezoid].top != segment.start)
        trapezoid = TRY(SplitBetweenWalls(trapezoid, segment.start));

    m_chain.Clear();
    while (PathIsAbove(m_trapezoids[trapezoid].bottom, segment.end)) {
        const Link next = Pass(segment, m_trapezoids[trapezoid].bottom, m_trapezoids[trapezoid].below);
        if (next.trapezoid == PATH_NONE) break;
        m_chain.Add({trapezoid, next.cornerSide});
        trapezoid = next.trapezoid;
    }
    if (m_trapezoids[trapezoid].bottom != segment.end) TRY(SplitBetweenWalls(trapezoid, segment.end));
    m_chain.Add({trapezoid, SIDE_LEFT});
    return {};
}

// Up from the segment's end, each trapezoid is cut in two. Where the segment passes a corner, the piece on
// that side ends if it got another wall there, while the piece on the other side always goes on.
Result<void> CPathDecomposition::Thread(uint32_t segment) {
    TRY(FindChain(m_segments[segment]));
    uint32_t whole = m_chain.Top().trapezoid;
    std::array<uint32_t, 2> pieces;
    for (const EPathSide side : {SIDE_LEFT, SIDE_RIGHT})
        pieces[side] = StartPiece(whole, side, segment, PATH_NONE);
    for (size_t i = m_chain.Count();;) {
        m_trapezoids[whole].isInUse = false;
        m_nodes[m_trapezoids[whole].sink] = {
            X_NODE,
            segment,
            {},
            {m_trapezoids[pieces[SIDE_LEFT]].sink, m_trapezoids[pieces[SIDE_RIGHT]].sink}};
        if (--i == 0) break;
        const auto [above, side] = m_chain[i - 1];
        if (m_trapezoids[above].segments[side] != m_trapezoids[whole].segments[side]) {
            EndPiece(pieces[side], whole, side);
            pieces[side] = StartPiece(above, side, segment, pieces[side]);
        }
        whole = above;
    }
    for (const EPathSide side : {SIDE_LEFT, SIDE_RIGHT}) EndPiece(pieces[side], whole, side);
    return {};
}

uint32_t CPathDecomposition::StartPiece(uint32_t whole, EPathSide side, uint32_t segment,
                                        uint32_t pieceBelow) {
    const EPathSide inner = PathOtherSide(side);
    const uint32_t index = Add(m_trapezoids[whole]);
    Trapezoid& piece = m_trapezoids[index];
    piece.segments[inner] = segment;
    piece.portals[inner] = m_segments[segment].portal;
    piece.below[inner] = pieceBelow;
    piece.above = NEITHER;
    if (piece.below[side] != PATH_NONE) m_trapezoids[piece.below[side]].above[side] = index;
    if (pieceBelow != PATH_NONE) m_trapezoids[pieceBelow].above[inner] = index;
    return index;
}

void CPathDecomposition::EndPiece(uint32_t piece, uint32_t whole, EPathSide side) {
    const uint32_t above = m_trapezoids[whole].above[side];
    m_trapezoids[piece].top = m_trapezoids[whole].top;
    m_trapezoids[piece].above[side] = above;
    if (above != PATH_NONE) m_trapezoids[above].below[side] = piece;
}
