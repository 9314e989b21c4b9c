// Numbers what a decomposition has kept, as the chunk holds it.

#include "Engine/Map/PathBuild/PathDecomposition.h"

class CPathDecomposition::CRecordWriter {
public:
    explicit CRecordWriter(const CPathDecomposition& map) : m_map(map) {}

    PathMapRecords Write(std::span<const uint32_t> portalTrapezoids) {
        WriteTrapezoids();
        for (const uint32_t trapezoid : portalTrapezoids)
            m_records.portalTrapezoids.Add(m_trapezoidNumbers[trapezoid]);
        FindUsefulNodes();
        for (const uint32_t node : NumberNodes()) WriteNode(m_map.m_nodes[node]);
        m_records.rootType = m_map.m_nodes[0].type;
        return std::move(m_records);
    }

private:
    static std::array<uint32_t, 2> Translate(std::array<uint32_t, 2> pair, const TArray<uint32_t>& table) {
        for (uint32_t& index : pair)
            if (index != PATH_NONE) index = table[index];
        return pair;
    }

    void WriteTrapezoids() {
        uint32_t count = 0;
        for (const Trapezoid& trapezoid : m_map.m_trapezoids)
            m_trapezoidNumbers.Add(trapezoid.isKept ? count++ : PATH_NONE);
        for (uint32_t index = 0; index < m_map.Count(); ++index) {
            const Trapezoid& trapezoid = m_map.m_trapezoids[index];
            if (!trapezoid.isKept) continue;
            const PathSpan top = m_map.GetTop(index), bottom = m_map.GetBottom(index);
            m_records.trapezoids.Add({Translate(trapezoid.above, m_trapezoidNumbers),
                                      Translate(trapezoid.below, m_trapezoidNumbers),
                                      trapezoid.portals[SIDE_LEFT], trapezoid.portals[SIDE_RIGHT], top.y,
                                      bottom.y, top.xLeft, top.xRight, bottom.xLeft, bottom.xRight});
        }
    }

    // From the last, since children come after their parents.
    void FindUsefulNodes() {
        m_standIns.SetCount(m_map.m_nodes.Count());
        for (auto index = uint32_t(m_map.m_nodes.Count()); index--;) {
            const Node& node = m_map.m_nodes[index];
            if (node.type != SINK_NODE) {
                m_standIns[index] = std::ranges::count(Translate(node.children, m_standIns), PATH_NONE) == 2
                                        ? PATH_NONE
                                        : index;
                continue;
            }
            uint32_t trapezoid = node.item;
            while (trapezoid != PATH_NONE && !m_map.m_trapezoids[trapezoid].isKept)
                trapezoid = m_map.m_trapezoids[trapezoid].heir;
            m_standIns[index] = trapezoid == PATH_NONE ? PATH_NONE : m_map.m_trapezoids[trapezoid].sink;
        }
    }

    // Depth first, the second child before the first. Returns the nodes in that order.
    TArray<uint32_t> NumberNodes() {
        m_nodeNumbers.SetCountRaw(m_map.m_nodes.Count());
        std::ranges::fill(m_nodeNumbers, PATH_NONE);
        uint32_t next[] = {FIRST_X_NODE_INDEX, FIRST_Y_NODE_INDEX, FIRST_SINK_NODE_INDEX};
        TArray<uint32_t> order;
        for (TArray<uint32_t> stack = {0}; !stack.IsEmpty();) {
            const uint32_t index = stack.Pop();
            if (index == PATH_NONE || m_nodeNumbers[index] != PATH_NONE) continue;
            m_nodeNumbers[index] = next[m_map.m_nodes[index].type]++;
            order.Add(index);
            stack.Append(Translate(m_map.m_nodes[index].children, m_standIns));
        }
        return order;
    }

    void WriteNode(const Node& node) {
        const std::array<uint32_t, 2> children =
            Translate(Translate(node.children, m_standIns), m_nodeNumbers);
        if (node.type == X_NODE) {
            const PathSegment& segment = m_map.m_segments[node.item];
            m_records.xNodes.Add({NumberPoint(segment.start), NumberPoint(segment.end), children});
        } else if (node.type == Y_NODE) {
            m_records.yNodes.Add({NumberPoint(node.point), children});
        } else {
            m_records.sinkNodes.Add(m_trapezoidNumbers[node.item]);
        }
    }

    // In the order of their first use.
    uint32_t NumberPoint(PathFixed point) {
        const auto [entry, isNew] =
            m_pointNumbers.emplace(std::bit_cast<uint64_t>(point), m_records.points.Count());
        if (isNew) m_records.points.Add(PathToFloat(point));
        return entry->second;
    }

    const CPathDecomposition& m_map;
    PathMapRecords m_records;
    TArray<uint32_t> m_trapezoidNumbers, m_nodeNumbers;
    TArray<uint32_t>
        m_standIns;  // for each node: itself, its heir's sink, or none if it leads to nothing kept
    std::unordered_map<uint64_t, uint32_t> m_pointNumbers;
};

PathMapRecords CPathDecomposition::GetRecords(std::span<const uint32_t> portalTrapezoids) const {
    return CRecordWriter(*this).Write(portalTrapezoids);
}
