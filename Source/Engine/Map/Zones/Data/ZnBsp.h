// A zone's polygon as a BSP tree of its edges. A plain value; any thread.
//
//     const CZnBsp meadow(corners);     // clockwise, with x to the right and y up
//     if (meadow.ContainsCircle(at, radius)) ...
//
// Where ground cover stands follows from these answers, and the paths of stored maps from that. So the order
// of the edges and the rounding of each step are fixed.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

class CZnBsp {
public:
    // Three corners or more.
    explicit CZnBsp(std::span<const Coord2f> corners);

    bool ContainsPoint(Coord2f point) const { return ContainsCircle(point, 0); }
    // May refuse a circle that is near the line of an edge, but not near the edge.
    bool ContainsCircle(Coord2f center, float radius) const;

    struct Segment {
        Coord2f start, way;
    };
    struct Sides {
        bool inside = false, outside = false;
    };
    // Where parts of the segment lie.
    Sides ClipSegment(const Segment& segment) const;

private:
    static constexpr int32_t LEAF = -1;  // inside in front of an edge, and outside behind it
    struct Node : Segment {
        int32_t front = LEAF, back = LEAF;

        float GetSide(Coord2f point) const;  // above 0 in front
        bool IsNear(Coord2f point, float radius) const;
    };

    int32_t Insert(int32_t index, const Segment& edge);
    bool Contains(int32_t index, Coord2f center, float radius) const;
    void Clip(const Node& node, const Segment& segment, Sides& sides) const;

    TArray<Node> m_nodes;  // the root first
};
