// Leaves of a decomposition what can be reached, without the flat trapezoids that separate nothing.

#include "Engine/Map/PathBuild/PathDecomposition.h"

namespace {

// Leaves each neighbour once, and fills the first place first.
void Tidy(CPathDecomposition::Neighbours& links) {
    if (links[0] == PATH_NONE || links[0] == links[1]) links = {links[1], PATH_NONE};
}

bool Covers(const PathSpan& a, const PathSpan& b) { return a.xLeft <= b.xLeft && a.xRight >= b.xRight; }

}  // namespace

Result<void> CPathDecomposition::Clean(std::span<const Coord2f> seedPoints) {
    CloseNarrowGaps();
    RemoveFlatTrapezoids();
    RedirectNodes();
    TRY(KeepReached(seedPoints));
    RemoveNodes();
    return {};
}

double CPathDecomposition::GetX(uint32_t trapezoid, EPathSide side, Coord2d through) const {
    const uint32_t index = m_trapezoids[trapezoid].segments[side];
    if (index == PATH_NONE) return std::numeric_limits<double>::infinity() * (side == SIDE_LEFT ? -1 : 1);
    const PathSegment& segment = m_segments[index];
    const Coord2d vector = segment.Vector();
    // A horizontal side reaches from the top point to the bottom point.
    if (!vector.y) return through.x;
    if (through.y == segment.end.y) return segment.end.x;
    return segment.start.x + (through.y - segment.start.y) / vector.y * vector.x;
}

PathSpan CPathDecomposition::GetSpan(uint32_t trapezoid, Coord2d through) const {
    const auto left = float(GetX(trapezoid, SIDE_LEFT, through));
    return {left, std::max(left, float(GetX(trapezoid, SIDE_RIGHT, through))), float(through.y)};
}

PathSpan CPathDecomposition::GetTop(uint32_t trapezoid) const {
    return GetSpan(trapezoid, m_trapezoids[trapezoid].top);
}

PathSpan CPathDecomposition::GetBottom(uint32_t trapezoid) const {
    return GetSpan(trapezoid, m_trapezoids[trapezoid].bottom);
}

// Only now, as segments may still have run through them.
void CPathDecomposition::CloseNarrowGaps() {
    for (uint32_t index = 0; index < Count(); ++index)
        for (const EPathSide side : {SIDE_LEFT, SIDE_RIGHT}) {
            Trapezoid& trapezoid = m_trapezoids[index];
            const uint32_t below = trapezoid.below[side];
            if (!trapezoid.isInUse || below == PATH_NONE ||
                std::abs(trapezoid.bottom.x - GetX(index, side, trapezoid.bottom)) > PATH_TOLERANCE)
                continue;
            trapezoid.below[side] = m_trapezoids[below].above[side] = PATH_NONE;
        }
}

bool CPathDecomposition::CanRemove(uint32_t flat) const {
    const Trapezoid& trapezoid = m_trapezoids[flat];
    if (!trapezoid.isInUse || trapezoid.top.y != trapezoid.bottom.y || trapezoid.above[1] != PATH_NONE ||
        trapezoid.below[1] != PATH_NONE || std::ranges::count(trapezoid.portals, PATH_NO_PORTAL) != 2)
        return false;
    const uint32_t above = trapezoid.above[0], below = trapezoid.below[0];
    if (above == PATH_NONE || below == PATH_NONE) return true;
    // The flat trapezoid may be all that stands for a horizontal wall between those two.
    const PathSpan opening = GetBottom(above).SharedWith(GetTop(below));
    return Covers(GetTop(flat), opening) && Covers(GetBottom(flat), opening);
}

void CPathDecomposition::Remove(uint32_t flat) {
    const uint32_t above = m_trapezoids[flat].above[0], below = m_trapezoids[flat].below[0];
    const auto relink = [&](Neighbours& links, uint32_t beyond) {
        std::ranges::replace(links, flat, beyond);
        Tidy(links);
    };
    if (above != PATH_NONE) relink(m_trapezoids[above].below, below);
    if (below != PATH_NONE) relink(m_trapezoids[below].above, above);
    m_trapezoids[flat].isInUse = false;
}

void CPathDecomposition::RemoveFlatTrapezoids() {
    TArray<uint32_t> candidates;
    for (uint32_t index = Count(); index--;) {
        Tidy(m_trapezoids[index].above);
        Tidy(m_trapezoids[index].below);
        candidates.Add(index);
    }
    while (!candidates.IsEmpty()) {
        const uint32_t index = candidates.Pop();
        if (index == PATH_NONE || !CanRemove(index)) continue;
        Remove(index);
        candidates.Append(m_trapezoids[index].above);
        candidates.Append(m_trapezoids[index].below);
    }
}

// What lies at the height of a removed trapezoid is found beyond it.
void CPathDecomposition::RedirectNodes() {
    for (Node& node : m_nodes)
        for (const bool isSecond : {false, true}) {
            uint32_t& child = node.children[isSecond];
            if (child == PATH_NONE || m_nodes[child].type != SINK_NODE) continue;
            uint32_t trapezoid = m_nodes[child].item;
            while (trapezoid != PATH_NONE && !m_trapezoids[trapezoid].isInUse)
                trapezoid = node.type == X_NODE ? PATH_NONE
                            : isSecond          ? m_trapezoids[trapezoid].above[0]
                                                : m_trapezoids[trapezoid].below[0];
            child = trapezoid == PATH_NONE ? PATH_NONE : m_trapezoids[trapezoid].sink;
        }
}

Result<void> CPathDecomposition::KeepReached(std::span<const Coord2f> seedPoints) {
    TArray<uint32_t> front;
    for (const Coord2f seed : seedPoints) front.Add(Locate({seed.x, seed.y}));
    for (Trapezoid& trapezoid : m_trapezoids) trapezoid.isInUse = false;
    bool isEmpty = true;
    while (!front.IsEmpty()) {
        const uint32_t index = front.Pop();
        if (index == PATH_NONE || m_trapezoids[index].isInUse) continue;
        Trapezoid& trapezoid = m_trapezoids[index];
        trapezoid.isInUse = true;
        isEmpty = false;
        front.Append(trapezoid.above);
        front.Append(trapezoid.below);
    }
    if (!isEmpty) return {};
    const Coord2d place = m_segments[0].start;
    return Fail("Failure: No seed point for the outline at (%f, %f)", place.x, place.y);
}

// Those that lead to nothing that was kept.
void CPathDecomposition::RemoveNodes() {
    TArray<uint8_t> isKept;
    isKept.SetCount(m_nodes.Count());
    for (const Trapezoid& trapezoid : m_trapezoids)
        if (trapezoid.isInUse) isKept[trapezoid.sink] = true;
    // From the last, since all but sinks are made later than their parents.
    for (size_t index = m_nodes.Count(); index--;)
        for (uint32_t& child : m_nodes[index].children) {
            if (child != PATH_NONE && !isKept[child]) child = PATH_NONE;
            if (child != PATH_NONE) isKept[index] = true;
        }
}
