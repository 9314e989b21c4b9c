// The segments of one plane as a binary space partition, which finds where a new one meets those before it.
#pragma once

#include "Engine/Map/PathBuild/PathOutlines.h"

class CPathBsp {
public:
    // Appends the segment's pieces, from its upper end down: it is cut wherever it meets an earlier one, and
    // left out where earlier ones lie on it. Fails when there are millions of crossings.
    Result<void> Insert(const PathSegment& segment, TArray<PathSegment>& pieces);

private:
    struct Node {
        PathSegment segment;
        std::array<uint32_t, 2> children;  // by side; the root is nobody's child, so 0 is none
    };
    struct Stop {
        double along;  // from 0 at the segment's start to 1 at its end
        Coord2d point;
    };
    struct Range {
        double from, to;
    };
    struct Link {
        uint32_t node;
        bool side;
    };
    struct Task {
        uint32_t node;
        bool isAttached;  // where the tree ends below the node; else the segment only looks there
    };

    void FindStops(const PathSegment& segment);
    Result<void> Attach(const PathSegment& segment);
    void Visit(const Task& task, bool side);
    void AddCrossing(const PathSegment& segment, const PathSegment& earlier, double along);
    void AddOverlap(const PathSegment& segment, const PathSegment& earlier);

    TArray<Node> m_nodes;
    // Of the segment that is being inserted.
    TArray<Stop> m_stops;
    TArray<Range> m_covered;
    TArray<Link> m_links;  // where it will be attached
    TArray<Task> m_tasks;
};
