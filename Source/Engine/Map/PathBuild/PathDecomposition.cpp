#include "Engine/Map/PathBuild/PathDecomposition.h"

#include "Base/Rtl/Random.h"

namespace {

constexpr std::array<uint32_t, 2> NEITHER = {PATH_NONE, PATH_NONE};
constexpr PathFixed HIGHEST = {0, INT32_MAX}, LOWEST = {0, INT32_MIN};

// Positive on the side of greater x, and under a horizontal segment.
int64_t GetOffset(const PathSegment& segment, PathFixed point) {
    return PathCross(segment.Vector(), point - segment.start);
}

void Replace(std::array<uint32_t, 2>& links, uint32_t from, uint32_t to) {
    std::ranges::replace(links, from, to);
}

// Leaves each neighbour once, and fills the first place first.
void Tidy(std::array<uint32_t, 2>& links) {
    if (links[0] == PATH_NONE || links[0] == links[1]) links = {links[1], PATH_NONE};
}

bool Covers(const PathSpan& a, const PathSpan& b) { return a.xLeft <= b.xLeft && a.xRight >= b.xRight; }

}  // namespace

CPathDecomposition::CPathDecomposition(TArray<PathSegment> segments) : m_segments(std::move(segments)) {
    // In a random order the graph stays shallow.
    CRandom random(0);
    for (size_t i = m_segments.Count(); i--;)
        std::swap(m_segments[i], m_segments[random.GetUnsigned() % m_segments.Count()]);
    Add({HIGHEST,
         LOWEST,
         NEITHER,
         NEITHER,
         NEITHER,
         {PATH_NO_PORTAL, PATH_NO_PORTAL},
         PATH_NONE,
         false,
         PATH_NONE});
    for (uint32_t segment = 0; segment < m_segments.Count(); ++segment) {
        InsertPoint(m_segments[segment].start);
        InsertPoint(m_segments[segment].end);
        Thread(segment);
    }
}

uint32_t CPathDecomposition::Add(Trapezoid trapezoid) {
    trapezoid.sink = uint32_t(m_nodes.Add({SINK_NODE, Count(), {}, NEITHER}));
    return uint32_t(m_trapezoids.Add(trapezoid));
}

uint32_t CPathDecomposition::Locate(PathFixed point, PathFixed toward) const {
    const Node* node = &m_nodes[0];
    while (node->type != SINK_NODE) {
        bool isSecond;
        if (node->type == Y_NODE) {
            isSecond = PathIsAbove(node->point, point == node->point ? toward : point);
        } else {
            const int64_t offset = GetOffset(m_segments[node->item], point);
            isSecond = (offset ? offset : GetOffset(m_segments[node->item], toward)) > 0;
        }
        node = &m_nodes[node->children[isSecond]];
    }
    return node->item;
}

void CPathDecomposition::InsertPoint(PathFixed point) {
    // A point that is there already counts as above itself, and so is the bottom of what is found.
    const uint32_t trapezoid = Locate(point, point);
    if (m_trapezoids[trapezoid].bottom != point) Split(trapezoid, point);
}

uint32_t CPathDecomposition::Split(uint32_t trapezoid, PathFixed point) {
    const uint32_t lowerIndex = Add(m_trapezoids[trapezoid]);
    Trapezoid &upper = m_trapezoids[trapezoid], &lower = m_trapezoids[lowerIndex];
    for (const uint32_t below : lower.below)
        if (below != PATH_NONE) Replace(m_trapezoids[below].above, trapezoid, lowerIndex);
    upper.bottom = lower.top = point;
    upper.below = {lowerIndex, lowerIndex};
    lower.above = {trapezoid, trapezoid};
    const uint32_t node =
        std::exchange(upper.sink, uint32_t(m_nodes.Add({SINK_NODE, trapezoid, {}, NEITHER})));
    m_nodes[node] = {Y_NODE, PATH_NONE, point, {upper.sink, lower.sink}};
    return lowerIndex;
}

// Down from the segment's start, each trapezoid is cut in two. Where it passes a corner, the piece on that
// corner's side ends, while the piece on the other side goes on through the next trapezoid.
void CPathDecomposition::Thread(uint32_t segmentIndex) {
    const PathSegment segment = m_segments[segmentIndex];
    uint32_t whole = Locate(segment.start, segment.end);
    std::array<uint32_t, 2> pieces;
    for (const EPathSide side : {SIDE_LEFT, SIDE_RIGHT})
        pieces[side] = StartPiece(whole, side, segmentIndex, PATH_NONE);
    for (;;) {
        m_nodes[m_trapezoids[whole].sink] = {
            X_NODE,
            segmentIndex,
            {},
            {m_trapezoids[pieces[SIDE_LEFT]].sink, m_trapezoids[pieces[SIDE_RIGHT]].sink}};
        const PathFixed corner = m_trapezoids[whole].bottom;
        if (corner == segment.end) break;
        const EPathSide side = GetOffset(segment, corner) > 0 ? SIDE_RIGHT : SIDE_LEFT;
        EndPiece(pieces[side], whole, side);
        whole = m_trapezoids[whole].below[PathOtherSide(side)];
        pieces[side] = StartPiece(whole, side, segmentIndex, pieces[side]);
    }
    for (const EPathSide side : {SIDE_LEFT, SIDE_RIGHT}) EndPiece(pieces[side], whole, side);
}

uint32_t CPathDecomposition::StartPiece(uint32_t whole, EPathSide side, uint32_t segment,
                                        uint32_t pieceAbove) {
    const EPathSide inner = PathOtherSide(side);
    const uint32_t index = Add(m_trapezoids[whole]);
    Trapezoid& piece = m_trapezoids[index];
    piece.segments[inner] = segment;
    piece.portals[inner] = m_segments[segment].portal;
    piece.above[inner] = pieceAbove;
    piece.below = NEITHER;
    if (piece.above[side] != PATH_NONE) m_trapezoids[piece.above[side]].below[side] = index;
    if (pieceAbove != PATH_NONE) m_trapezoids[pieceAbove].below[inner] = index;
    return index;
}

void CPathDecomposition::EndPiece(uint32_t piece, uint32_t whole, EPathSide side) {
    const uint32_t below = m_trapezoids[whole].below[side];
    m_trapezoids[piece].bottom = m_trapezoids[whole].bottom;
    m_trapezoids[piece].below[side] = below;
    if (below != PATH_NONE) m_trapezoids[below].above[side] = piece;
}

Result<void> CPathDecomposition::KeepReached(std::span<const Coord2f> seedPoints) {
    if (seedPoints.empty()) {
        const Coord2f place = PathToFloat(m_segments[0].start);
        return Fail("Failure: No seed point for the outline at (%f, %f)", place.x, place.y);
    }
    for (const Coord2f seed : seedPoints)
        for (TArray<uint32_t> front = {Locate(PathToFixed(seed), PathToFixed(seed))}; !front.IsEmpty();) {
            const uint32_t index = front.Pop();
            if (index == PATH_NONE || m_trapezoids[index].isKept) continue;
            Trapezoid& trapezoid = m_trapezoids[index];
            if (std::ranges::count(trapezoid.segments, PATH_NONE))
                return Fail("Failure: Infinite trapezoid bounds around (%f, %f)", seed.x, seed.y);
            trapezoid.isKept = true;
            front.Append(trapezoid.above);
            front.Append(trapezoid.below);
        }
    return {};
}

PathSpan CPathDecomposition::GetSpan(const Trapezoid& trapezoid, PathFixed through) const {
    const auto getX = [&](EPathSide side) {
        const PathSegment& segment = m_segments[trapezoid.segments[side]];
        const PathFixed vector = segment.Vector();
        const double x = vector.y
                             ? segment.start.x + double(through.y - segment.start.y) * vector.x / vector.y
                             : through.x;
        return float(x / PATH_FIXED_SCALE);
    };
    const float left = getX(SIDE_LEFT);
    return {left, std::max(left, getX(SIDE_RIGHT)), PathToFloat(through).y};
}

PathSpan CPathDecomposition::GetTop(uint32_t trapezoid) const {
    return GetSpan(m_trapezoids[trapezoid], m_trapezoids[trapezoid].top);
}

PathSpan CPathDecomposition::GetBottom(uint32_t trapezoid) const {
    return GetSpan(m_trapezoids[trapezoid], m_trapezoids[trapezoid].bottom);
}

bool CPathDecomposition::CanRemove(uint32_t flat) const {
    const Trapezoid& trapezoid = m_trapezoids[flat];
    if (!trapezoid.isKept || trapezoid.top.y != trapezoid.bottom.y || trapezoid.above[1] != PATH_NONE ||
        trapezoid.below[1] != PATH_NONE || std::ranges::count(trapezoid.portals, PATH_NO_PORTAL) != 2)
        return false;
    const uint32_t above = trapezoid.above[0], below = trapezoid.below[0];
    if (above == PATH_NONE || below == PATH_NONE) return above != below;
    // The flat trapezoid may be all that stands for a horizontal wall between those two.
    const PathSpan opening = GetBottom(above).SharedWith(GetTop(below));
    return Covers(GetTop(flat), opening) && Covers(GetBottom(flat), opening) &&
           !std::ranges::count(m_trapezoids[above].below, below);
}

void CPathDecomposition::Remove(uint32_t flat) {
    Trapezoid& trapezoid = m_trapezoids[flat];
    const uint32_t above = trapezoid.above[0], below = trapezoid.below[0];
    const auto relink = [&](uint32_t neighbour, std::array<uint32_t, 2>& links, uint32_t beyond,
                            const PathSpan& edge) {
        Replace(links, flat, beyond);
        Tidy(links);
        if (Covers(edge, GetTop(flat)) && Covers(edge, GetBottom(flat))) trapezoid.heir = neighbour;
    };
    if (above != PATH_NONE) relink(above, m_trapezoids[above].below, below, GetBottom(above));
    if (below != PATH_NONE) relink(below, m_trapezoids[below].above, above, GetTop(below));
    trapezoid.isKept = false;
}

void CPathDecomposition::RemoveFlatTrapezoids() {
    for (Trapezoid& trapezoid : m_trapezoids) {
        Tidy(trapezoid.above);
        Tidy(trapezoid.below);
    }
    TArray<uint32_t> candidates;
    for (uint32_t index = Count(); index--;) candidates.Add(index);
    while (!candidates.IsEmpty()) {
        const uint32_t index = candidates.Pop();
        if (index == PATH_NONE || !CanRemove(index)) continue;
        Remove(index);
        candidates.Append(m_trapezoids[index].above);
        candidates.Append(m_trapezoids[index].below);
    }
}
