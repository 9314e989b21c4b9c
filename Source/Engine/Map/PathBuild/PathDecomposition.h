// The trapezoidal decomposition of one plane, by randomised incremental construction: segments are threaded
// one by one through the trapezoids, and a graph of query nodes records each cut.
//
//     CPathDecomposition map(std::move(segments));
//     TRY(map.KeepReached(seedPoints));
//     map.RemoveFlatTrapezoids();
//     const PathMapRecords records = map.GetRecords({});
#pragma once

#include "Engine/Map/PathBuild/PathOutlines.h"

enum EPathSide { SIDE_LEFT, SIDE_RIGHT };
constexpr EPathSide PathOtherSide(EPathSide side) { return side == SIDE_LEFT ? SIDE_RIGHT : SIDE_LEFT; }

class CPathDecomposition {
public:
    // Arrays of two go by side. While segments are inserted, `above[side]` is the neighbour on that side of
    // the top point, which therefore has the same segment there; none where the point is that corner.
    struct Trapezoid {
        PathFixed top, bottom;  // the corners of walls through which its edges run
        std::array<uint32_t, 2> segments, above, below;
        std::array<uint16_t, 2> portals;
        uint32_t sink;
        bool isKept;
        uint32_t heir;  // of a flat one that was removed: the neighbour that holds its points, if one does
    };

    // The segments share nothing but their ends.
    explicit CPathDecomposition(TArray<PathSegment> segments);

    // Keeps what the seed points reach. Fails when that is nothing, or has no end.
    Result<void> KeepReached(std::span<const Coord2f> seedPoints);
    // Cuts horizontally through a point between its top and bottom. It stays the upper part; returns the
    // lower.
    uint32_t Split(uint32_t trapezoid, PathFixed point);
    void RemoveFlatTrapezoids();

    // Includes trapezoids that are no longer in use, which aren't kept.
    uint32_t Count() const { return uint32_t(m_trapezoids.Count()); }
    Trapezoid& operator[](uint32_t trapezoid) { return m_trapezoids[trapezoid]; }
    PathSpan GetTop(uint32_t trapezoid) const;
    PathSpan GetBottom(uint32_t trapezoid) const;

    // With the kept trapezoids, and the nodes that lead to them. `portalTrapezoids` are renumbered like
    // these.
    PathMapRecords GetRecords(std::span<const uint32_t> portalTrapezoids) const;

private:
    struct Node {
        EPathNodeType type;
        uint32_t item;  // an X node's segment, a sink's trapezoid
        PathFixed point;
        std::array<uint32_t, 2> children;  // always made later than their parent
    };
    class CRecordWriter;

    uint32_t Add(Trapezoid trapezoid);
    void InsertPoint(PathFixed point);
    void Thread(uint32_t segment);
    uint32_t StartPiece(uint32_t whole, EPathSide side, uint32_t segment, uint32_t pieceAbove);
    void EndPiece(uint32_t piece, uint32_t whole, EPathSide side);
    // Where the point lies on a segment or is a corner, it counts as moved a little toward `toward`.
    uint32_t Locate(PathFixed point, PathFixed toward) const;
    PathSpan GetSpan(const Trapezoid& trapezoid, PathFixed through) const;
    bool CanRemove(uint32_t flat) const;
    void Remove(uint32_t flat);

    TArray<PathSegment> m_segments;
    TArray<Trapezoid> m_trapezoids;
    TArray<Node> m_nodes;  // the first is the root
};
