// Where one can walk on a map, as it was loaded. Nothing in it changes afterwards, so any number of threads
// may share it; what a query needs to write is in PathState (Path.h).
//
// Each plane (the ground, a bridge's deck) is a path map: its walkable area cut into trapezoids with
// horizontal top and bottom edges, and a graph of query nodes that finds a point's trapezoid. "Top" is the
// greater y. Portals lead from a trapezoid's side to another path map. All indices count through the whole of
// the data.
//
//     for (const PathTrapezoid& trapezoid : data.GetTrapezoids(AGENT_PLANE_GROUND))
//         PathForEachWall(data, trapezoid, [&](Coord2f from, Coord2f to) { DrawLine(from, to); });
#pragma once

#include <array>
#include <unordered_map>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Math.h"
#include "Engine/Map/Base/AgentPoint.h"
#include "Engine/Map/Base/MapParams.h"
#include "Engine/Map/Path/PathObstacle.h"

constexpr float PATH_TOLERANCE = 0.01f;  // coordinates closer than this count as equal

// Clockwise, each running so that the inside lies on its right.
enum EPathEdge : uint8_t { EDGE_TOP, EDGE_RIGHT, EDGE_BOTTOM, EDGE_LEFT, EDGES, EDGE_NONE = EDGES };

constexpr bool PathEdgeIsSide(EPathEdge edge) { return edge == EDGE_RIGHT || edge == EDGE_LEFT; }
constexpr EPathEdge PathEdgeTurn(EPathEdge edge, uint32_t quarters) {
    return EPathEdge((edge + quarters) % EDGES);
}
constexpr EPathEdge PathEdgeOpposite(EPathEdge edge) { return PathEdgeTurn(edge, 2); }

struct PathLine {
    Coord2f from, to;

    Coord2f Vector() const { return to - from; }
};

// A stretch of a horizontal line.
struct PathSpan {
    float xLeft, xRight, y;

    Coord2f Left() const { return {xLeft, y}; }
    Coord2f Right() const { return {xRight, y}; }
    float Width() const { return xRight - xLeft; }
    float Clamp(float x) const { return std::min(std::max(x, xLeft), xRight); }
    PathSpan SharedWith(const PathSpan& b) const {
        return {std::max(xLeft, b.xLeft), std::min(xRight, b.xRight), y};
    }
};

// A trapezoid is flat where several corners of the walls lie at one y. The side of a flat one may be
// horizontal: a wall or portal seen from above is a right side, and seen from below a left side.
struct PathTrapezoid {
    using Neighbours = std::array<uint32_t, 2>;  // from left to right; the second only with a first

    PathSpan top, bottom;
    Neighbours above, below;
    uint32_t portalLeft, portalRight;

    bool IsFlat() const { return top.y == bottom.y; }
    const PathSpan& GetSpan(EPathEdge edge) const { return edge == EDGE_TOP ? top : bottom; }
    const Neighbours& GetNeighbours(EPathEdge edge) const { return edge == EDGE_TOP ? above : below; }
    uint32_t GetPortal(EPathEdge side) const { return side == EDGE_LEFT ? portalLeft : portalRight; }
    PathLine GetEdge(EPathEdge edge) const {
        switch (edge) {
            case EDGE_TOP: return {top.Left(), top.Right()};
            case EDGE_RIGHT: return {top.Right(), bottom.Right()};
            case EDGE_BOTTOM: return {bottom.Right(), bottom.Left()};
            default: return {bottom.Left(), top.Left()};
        }
    }
};

// A reference to a query node says its kind: X nodes count from 0 and Y nodes from FIRST_Y_NODE_INDEX. A sink
// is FIRST_SINK_NODE_INDEX plus its trapezoid.
enum EPathNodeType : uint8_t { X_NODE, Y_NODE, SINK_NODE };
constexpr uint32_t FIRST_X_NODE_INDEX = 0;
constexpr uint32_t FIRST_Y_NODE_INDEX = 0x40000000;
constexpr uint32_t FIRST_SINK_NODE_INDEX = 0x80000000;

struct PathXNode {
    Coord2f start, vector;             // of a wall, from its upper end
    std::array<uint32_t, 2> children;  // to its right as it runs, which is toward smaller x; to its left
};
struct PathYNode {
    Coord2f point;
    std::array<uint32_t, 2> children;  // above; below
};

// The first two are the builder's: the portal opens toward smaller x, or toward greater x.
constexpr uint8_t PATH_PORTAL_SIDE_LEFT = 0x1;
constexpr uint8_t PATH_PORTAL_SIDE_RIGHT = 0x2;
constexpr uint8_t PATH_PORTAL_NO_SEARCH = 0x4;  // walks cross it, searches don't

struct PathPortal {
    uint16_t map, pairMap, id;
    uint8_t sides;
    uint32_t pair;                            // without one the portal is a wall
    uint32_t firstTrapezoid, trapezoidCount;  // in `portalTrapezoids`, from the highest down
};

struct PathMap {
    uint32_t propIndex = PATH_NONE, propLayer = PATH_NONE;
    uint32_t firstTrapezoid = 0, trapezoidCount = 0;
    uint32_t root = PATH_NONE;
    TArray<Coord2f> seedPoints;  // from which its area was flooded
};

struct PathStaticData {
    MapParams params;
    TArray<PathMap> maps;  // by plane
    TArray<PathTrapezoid> trapezoids;
    TArray<PathXNode> xNodes;
    TArray<PathYNode> yNodes;
    TArray<PathPortal> portals;
    TArray<uint32_t> portalTrapezoids;
    std::unordered_map<uint64_t, uint32_t> propMaps;  // by PathGetPropKey
    PathObstacleGrid obstacles;
    TArray<Coord2f> startPoints;  // of a default path only
    bool isSynced = true;

    std::span<const PathTrapezoid> GetTrapezoids(uint32_t plane) const {
        return std::span(trapezoids).subspan(maps[plane].firstTrapezoid, maps[plane].trapezoidCount);
    }
    std::span<const uint32_t> GetTrapezoids(const PathPortal& portal) const {
        return std::span(portalTrapezoids).subspan(portal.firstTrapezoid, portal.trapezoidCount);
    }
};

constexpr uint64_t PathGetPropKey(uint32_t propIndex, uint32_t propLayer) {
    return uint64_t(propIndex) << 32 | propLayer;
}

// A top or bottom edge from left to right: the stretches that neighbours share, and the walls between them.
struct PathEdgePieces {
    struct Piece {
        PathSpan span;
        uint32_t neighbour;  // none: a wall
    };
    std::array<Piece, 5> pieces;
    size_t count = 0;  // at least 1

    std::span<const Piece> All() const { return {pieces.data(), count}; }
};
PathEdgePieces PathGetEdgePieces(const PathStaticData& data, const PathTrapezoid& trapezoid, EPathEdge edge);

// Calls visit(from, to) for each stretch of the outline that is neither a portal nor shared with a neighbour.
template <class Visitor>
void PathForEachWall(const PathStaticData& data, const PathTrapezoid& trapezoid, Visitor&& visit) {
    for (const EPathEdge side : {EDGE_LEFT, EDGE_RIGHT}) {
        const PathLine line = trapezoid.GetEdge(side);
        if (trapezoid.GetPortal(side) == PATH_NONE && line.from != line.to) visit(line.from, line.to);
    }
    for (const EPathEdge edge : {EDGE_TOP, EDGE_BOTTOM}) {
        const PathEdgePieces pieces = PathGetEdgePieces(data, trapezoid, edge);
        for (const auto& [span, neighbour] : pieces.All())
            if (neighbour == PATH_NONE && span.Width() > 0) visit(span.Left(), span.Right());
    }
}

// The top and bottom edges are outside, the sides inside.
bool TrapezoidContains(Coord2f point, const PathTrapezoid& trapezoid);
float TrapezoidDistanceSq(Coord2f point, const PathTrapezoid& trapezoid);
// The nearest point of the outline. On a side it keeps PATH_TOLERANCE from the corners.
Coord2f TrapezoidGetNearestEdgePoint(Coord2f point, const PathTrapezoid& trapezoid);
