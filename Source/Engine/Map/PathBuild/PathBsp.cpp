#include "Engine/Map/PathBuild/PathBsp.h"

namespace {

// The decomposition goes by the exact order of the points on a segment. So rounding may move none past an
// end, nor off a level line.
Coord2d GetCrossing(const PathSegment& segment, const PathSegment& earlier, double along) {
    Coord2d point = segment.start + segment.Vector() * along;
    for (const PathSegment* line : {&segment, &earlier})
        if (line->start.y == line->end.y) point.y = line->start.y;
    for (const PathSegment* line : {&segment, &earlier}) {
        if (PathIsAbove(point, line->start)) point = line->start;
        if (PathIsAbove(line->end, point)) point = line->end;
    }
    return point;
}

}  // namespace

Result<void> CPathBsp::Insert(const PathSegment& segment, TArray<PathSegment>& pieces) {
    m_stops = {{0, segment.start}, {1, segment.end}};
    m_covered.Clear();
    m_links.Clear();
    if (!m_nodes.IsEmpty()) FindStops(segment);
    std::ranges::sort(m_stops, {}, &Stop::along);
    std::ranges::sort(m_covered, {}, &Range::from);

    std::optional<PathSegment> added;
    auto range = m_covered.begin();
    double coveredTo = 0;
    for (size_t i = 0; i + 1 < m_stops.Count(); ++i) {
        const auto [along, point] = m_stops[i];
        const auto [nextAlong, nextPoint] = m_stops[i + 1];
        const double middle = (along + nextAlong) / 2;
        for (; range != m_covered.end() && range->from < middle; ++range)
            coveredTo = std::max(coveredTo, range->to);
        if (point == nextPoint || middle < coveredTo) continue;
        // A piece that rounding has turned over has changed its sides, and so can't be part of a portal.
        pieces.Add(PathIsAbove(point, nextPoint) ? PathSegment{point, nextPoint, segment.portal}
                                                 : PathSegment{nextPoint, point, PATH_NO_PORTAL});
        added = {added ? added->start : point, nextPoint, segment.portal};
    }
    return added ? Attach(*added) : Result<void>();
}

Result<void> CPathBsp::Attach(const PathSegment& segment) {
    constexpr size_t MAX_TREE_NODES = 4'000'000;
    if (m_nodes.Count() + m_links.Count() > MAX_TREE_NODES)
        return Fail("Too many pathing segments meet near (%g, %g)", segment.start.x, segment.start.y);
    if (m_nodes.IsEmpty()) m_nodes.Add({segment, {}});
    for (const auto [parent, side] : m_links)
        m_nodes[parent].children[side] = uint32_t(m_nodes.Add({segment, {}}));
    return {};
}

void CPathBsp::FindStops(const PathSegment& segment) {
    for (m_tasks = {{0, true}}; !m_tasks.IsEmpty();) {
        const Task task = m_tasks.Pop();
        const PathSegment& earlier = m_nodes[task.node].segment;
        const double start = earlier.GetSide(segment.start), end = earlier.GetSide(segment.end);
        if (start == 0 && end == 0) {
            AddOverlap(segment, earlier);
            // What ends on the segment may lie on either side. But what crosses it later looks on both, and
            // so finds it on one. On both, it would double the tree with each house of a row.
            Visit(task, false);
            Visit({task.node, false}, true);
        } else if (start <= 0 && end <= 0) {
            Visit(task, false);
        } else if (start >= 0 && end >= 0) {
            Visit(task, true);
        } else {
            AddCrossing(segment, earlier, start / PathCross(segment.Vector(), earlier.Vector()));
            Visit(task, false);
            Visit(task, true);
        }
    }
}

void CPathBsp::Visit(const Task& task, bool side) {
    if (const uint32_t child = m_nodes[task.node].children[side])
        m_tasks.Add({child, task.isAttached});
    else if (task.isAttached)
        m_links.Add({task.node, side});
}

// The segment crosses the earlier one's line.
void CPathBsp::AddCrossing(const PathSegment& segment, const PathSegment& earlier, double along) {
    const double start = segment.GetSide(earlier.start), end = segment.GetSide(earlier.end);
    if (start == 0 || end == 0) {
        m_stops.Add({along, start == 0 ? earlier.start : earlier.end});
    } else if ((start < 0) != (end < 0)) {
        m_stops.Add({along, GetCrossing(segment, earlier, along)});
    }
}

// Both lie on one line.
void CPathBsp::AddOverlap(const PathSegment& segment, const PathSegment& earlier) {
    const Coord2d vector = segment.Vector();
    const auto getAlong = [&](Coord2d point) {
        return std::abs(vector.x) > std::abs(vector.y) ? (point.x - segment.start.x) / vector.x
                                                       : (point.y - segment.start.y) / vector.y;
    };
    const double from = getAlong(earlier.start), to = getAlong(earlier.end);
    if (from > 0 && from < 1) m_stops.Add({from, earlier.start});
    if (to > 0 && to < 1) m_stops.Add({to, earlier.end});
    if (from < 1 && to > 0) m_covered.Add({from, to});
}
