// The trapezoidal decomposition of one plane while it is built: segments are threaded one by one through the
// trapezoids, and a graph of query nodes records each cut.
//
//     CPathDecomposition map;
//     TRY(map.Insert(segments));
//     TRY(map.Clean(seedPoints));
//     const PathMapRecords records = map.GetRecords({});
#pragma once

#include "Engine/Map/PathBuild/PathBsp.h"

enum EPathSide { SIDE_LEFT, SIDE_RIGHT };
constexpr EPathSide PathOtherSide(EPathSide side) { return side == SIDE_LEFT ? SIDE_RIGHT : SIDE_LEFT; }

// The corners of a path map, which are written in the order in which they were entered.
class CPathVertices {
public:
    // Coordinates are cut to hundredths. Points that are then equal are one vertex.
    uint32_t Enter(Coord2d point);
    const TArray<Coord2f>& GetPositions() const { return m_positions; }

private:
    TArray<Coord2f> m_positions;
    std::unordered_map<uint64_t, uint32_t> m_indices;
};

class CPathDecomposition {
public:
    using Neighbours = std::array<uint32_t, 2>;

    // Arrays of two go by side. While segments are inserted, `above[side]` is the neighbour on that side of
    // the top point; none where that point is a corner. Later, they are the neighbours from left to right.
    struct Trapezoid {
        Coord2d top, bottom;  // the points through which its edges run
        std::array<uint32_t, 2> segments;
        Neighbours above, below;
        std::array<uint16_t, 2> portals;
        uint32_t sink;
        bool isInUse;
    };

    CPathDecomposition();

    // Once. Fails where segments come too close to each other without meeting.
    Result<void> Insert(std::span<const PathSegment> segments);
    // Keeps what the seed points reach, and fails when that is nothing.
    Result<void> Clean(std::span<const Coord2f> seedPoints);
    // Cuts horizontally through a point between its top and bottom. It stays the upper part; returns the
    // lower.
    uint32_t Split(uint32_t trapezoid, Coord2d point);

    uint32_t Count() const { return uint32_t(m_trapezoids.Count()); }
    Trapezoid& operator[](uint32_t trapezoid) { return m_trapezoids[trapezoid]; }
    // Where a side lies at the height of the trapezoid's top or bottom point.
    double GetX(uint32_t trapezoid, EPathSide side, Coord2d through) const;
    PathSpan GetTop(uint32_t trapezoid) const;
    PathSpan GetBottom(uint32_t trapezoid) const;

    // `portalTrapezoids` are renumbered like the trapezoids. Fails when a kept one has no end.
    Result<PathMapRecords> GetRecords(std::span<const uint32_t> portalTrapezoids);

private:
    struct Node {
        EPathNodeType type;
        uint32_t item;  // an X node's segment, a sink's trapezoid
        Coord2d point;
        std::array<uint32_t, 2> children;
    };
    // A trapezoid that a segment runs through, and on which side of the segment its bottom point lies.
    struct Link {
        uint32_t trapezoid;
        EPathSide cornerSide;
    };

    uint32_t Add(Trapezoid trapezoid);
    uint32_t Locate(Coord2d point) const;
    Result<void> Thread(uint32_t segment);
    Result<void> FindChain(const PathSegment& segment);
    Link Pass(const PathSegment& segment, Coord2d corner, const Neighbours& beyond) const;
    Result<uint32_t> SplitBetweenWalls(uint32_t trapezoid, Coord2d point);
    uint32_t StartPiece(uint32_t whole, EPathSide side, uint32_t segment, uint32_t pieceBelow);
    void EndPiece(uint32_t piece, uint32_t whole, EPathSide side);

    PathSpan GetSpan(uint32_t trapezoid, Coord2d through) const;
    void CloseNarrowGaps();
    void RemoveFlatTrapezoids();
    bool CanRemove(uint32_t flat) const;
    void Remove(uint32_t flat);
    void RedirectNodes();
    Result<void> KeepReached(std::span<const Coord2f> seedPoints);
    void RemoveNodes();
    TArray<uint32_t> NumberNodes(TArray<uint32_t>& numbers) const;

    CPathVertices m_vertices;
    TArray<PathSegment> m_segments;  // each cut where it meets earlier ones
    TArray<Trapezoid> m_trapezoids;
    TArray<Node> m_nodes;  // the first is the root
    TArray<Link> m_chain;
};
