// Numbers what a decomposition has kept, as the chunk holds it.

#include "Engine/Map/PathBuild/PathDecomposition.h"

namespace {

using Pair = std::array<uint32_t, 2>;

Pair Translate(Pair pair, const TArray<uint32_t>& table) {
    for (uint32_t& index : pair)
        if (index != PATH_NONE) index = table[index];
    return pair;
}

}  // namespace

// Depth first, the second child before the first. Returns the nodes in that order.
TArray<uint32_t> CPathDecomposition::NumberNodes(TArray<uint32_t>& numbers) const {
    numbers.SetCountRaw(m_nodes.Count());
    std::ranges::fill(numbers, PATH_NONE);
    uint32_t next[] = {FIRST_X_NODE_INDEX, FIRST_Y_NODE_INDEX, FIRST_SINK_NODE_INDEX};
    TArray<uint32_t> order;
    for (TArray<uint32_t> stack = {0}; !stack.IsEmpty();) {
        const uint32_t index = stack.Pop();
        if (index == PATH_NONE || numbers[index] != PATH_NONE) continue;
        numbers[index] = next[m_nodes[index].type]++;
        order.Add(index);
        stack.Append(m_nodes[index].children);
    }
    return order;
}

Result<PathMapRecords> CPathDecomposition::GetRecords(std::span<const uint32_t> portalTrapezoids) {
    PathMapRecords records;
    TArray<uint32_t> trapezoidNumbers, nodeNumbers;
    uint32_t count = 0;
    for (const Trapezoid& trapezoid : m_trapezoids)
        trapezoidNumbers.Add(trapezoid.isInUse ? count++ : PATH_NONE);
    for (uint32_t index = 0; index < Count(); ++index) {
        const Trapezoid& trapezoid = m_trapezoids[index];
        if (!trapezoid.isInUse) continue;
        if (std::ranges::count(trapezoid.segments, PATH_NONE))
            return Fail("Failure: Infinite trapezoid bounds");
        PathSpan top = GetTop(index);
        const PathSpan bottom = GetBottom(index);
        top.y = std::max(top.y, bottom.y);  // rounding may have turned a flat one over
        records.trapezoids.Add({Translate(trapezoid.above, trapezoidNumbers),
                                Translate(trapezoid.below, trapezoidNumbers), trapezoid.portals[SIDE_LEFT],
                                trapezoid.portals[SIDE_RIGHT], top.y, bottom.y, top.xLeft, top.xRight,
                                bottom.xLeft, bottom.xRight});
    }
    for (const uint32_t trapezoid : portalTrapezoids)
        records.portalTrapezoids.Add(trapezoidNumbers[trapezoid]);

    records.rootType = m_nodes[0].type;
    for (const uint32_t index : NumberNodes(nodeNumbers)) {
        const Node& node = m_nodes[index];
        const Pair children = Translate(node.children, nodeNumbers);
        if (node.type == X_NODE) {
            const PathSegment& segment = m_segments[node.item];
            records.xNodes.Add({m_vertices.Enter(segment.start), m_vertices.Enter(segment.end), children});
        } else if (node.type == Y_NODE) {
            records.yNodes.Add({m_vertices.Enter(node.point), children});
        } else {
            records.sinkNodes.Add(trapezoidNumbers[node.item]);
        }
    }
    records.points = m_vertices.GetPositions();
    return records;
}
