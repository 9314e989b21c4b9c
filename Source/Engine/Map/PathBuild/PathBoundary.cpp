// Follows the boundary of a flood from grid vertex to grid vertex, and straightens its stairs.

#include "Engine/Map/Base/CellWindow.h"
#include "Engine/Map/PathBuild/PathFlood.h"

namespace {

// The six edges that leave a vertex, clockwise, and the triangle on the right of each.
enum EDirection { EAST, SOUTH, SOUTH_WEST, WEST, NORTH, NORTH_EAST, DIRECTIONS };
constexpr struct {
    Coord2i step;
    FloodPlace right;
} DIRECTION_TABLE[DIRECTIONS] = {
    {{1, 0}, {{0, 0}, FLOOD_UPPER_LEFT}},   {{0, 1}, {{-1, 0}, FLOOD_LOWER_RIGHT}},
    {{-1, 1}, {{-1, 0}, FLOOD_UPPER_LEFT}}, {{-1, 0}, {{-1, -1}, FLOOD_LOWER_RIGHT}},
    {{0, -1}, {{0, -1}, FLOOD_UPPER_LEFT}}, {{1, -1}, {{0, -1}, FLOOD_LOWER_RIGHT}},
};

struct TraceEdge {
    Coord2i from;
    EDirection direction;

    TraceEdge Turned(int sixths) const {
        return {from, EDirection((direction + DIRECTIONS + sixths) % DIRECTIONS)};
    }
    FloodPlace Right() const {
        return {from + DIRECTION_TABLE[direction].right.cell, DIRECTION_TABLE[direction].right.half};
    }
    FloodPlace Left() const { return Turned(-1).Right(); }
    bool operator==(const TraceEdge&) const = default;
};

struct LoopVertex {
    Coord2f position;
    bool isNearLink;
};

class CTracer {
public:
    explicit CTracer(const CPathFlood& flood) : m_flood(flood) {
        m_traced.SetCount(size_t(flood.GetDims().x) * flood.GetDims().y * 2);
    }

    bool IsReached(const FloodPlace& place) const { return m_flood.GetFlags(place) & FLOOD_REACHED; }
    // Only for an edge with reached ground on its right.
    bool StartsNewLoop(const TraceEdge& edge) const {
        return !IsReached(edge.Left()) && !(m_traced[m_flood.GetIndex(edge.Right())] >> edge.direction & 1);
    }
    TArray<LoopVertex> Trace(const TraceEdge& first) {
        TArray<LoopVertex> loop;
        TraceEdge edge = first;
        do {
            m_traced[m_flood.GetIndex(edge.Right())] |= 1 << edge.direction;
            loop.Add(
                {m_flood.GetPosition(edge.from), (m_flood.GetFlags(edge.Right()) & FLOOD_NEAR_LINK) != 0});
            edge.from += DIRECTION_TABLE[edge.direction].step;
            edge = edge.Turned(2);  // the sharpest turn to the right
            while (IsReached(edge.Left())) edge = edge.Turned(-1);
        } while (edge != first);
        loop.Add(loop[0]);
        return loop;
    }

private:
    const CPathFlood& m_flood;
    TArray<uint8_t> m_traced;  // for each triangle, a bit for each direction
};

constexpr float CELL_DIAGONAL = 136;

// A shortcut may only cut into the reached ground, a little, and never through a link.
bool IsShortcut(const CPathFlood& flood, std::span<const LoopVertex> run) {
    constexpr float MAX_DISTANCE_SUM = 300;
    const Coord2f from = run.front().position, to = run.back().position;
    if (from == to) return false;
    float sum = 0;
    bool isNearLink = false;
    for (const LoopVertex& vertex : run.subspan(1, run.size() - 2)) {
        isNearLink |= vertex.isNearLink;
        if (MathCross(to - from, vertex.position - from) < 0) return false;
        const float distanceSq = MathSegmentDistSq2d(vertex.position, from, to);
        sum += std::sqrt(distanceSq);
        if (distanceSq > CELL_DIAGONAL * CELL_DIAGONAL || sum > MAX_DISTANCE_SUM) return false;
    }
    return !isNearLink || !flood.CrossesLink(from, to);
}

TArray<Coord2f> TakeShortcuts(const CPathFlood& flood, std::span<const LoopVertex> loop) {
    constexpr size_t MAX_MISSES = 7;
    TArray<Coord2f> corners = {loop[0].position};
    for (size_t anchor = 0; anchor + 1 < loop.size();) {
        size_t furthest = anchor + 1;
        for (size_t end = anchor + 2; end < loop.size() && end - furthest <= MAX_MISSES; ++end)
            if (IsShortcut(flood, loop.subspan(anchor, end - anchor + 1))) furthest = end;
        anchor = furthest;
        const Coord2f corner = loop[anchor].position;
        if (corners.Count() > 1 &&
            MathCross(corners.Top() - corners[corners.Count() - 2], corner - corners.Top()) == 0)
            corners.Pop();
        corners.Add(corner);
    }
    return corners;
}

// Agents would get caught in a sharp corner. It becomes a right angle, by moving along its longer edge.
void BluntCorners(TArray<Coord2f>& corners) {
    constexpr float SHARP = 0.75f, SHARP_WITH_SHORT_EDGE = 0.49999997f;  // squared cosines, of 30° and 45°
    for (size_t i = 1; i + 1 < corners.Count(); ++i) {
        const Coord2f back = corners[i - 1] - corners[i], ahead = corners[i + 1] - corners[i];
        const float dot = MathDot(back, ahead), backSq = MathLengthSq(back), aheadSq = MathLengthSq(ahead);
        const bool isShort = std::min(backSq, aheadSq) <= CELL_DIAGONAL * CELL_DIAGONAL;
        if (dot <= 0 || dot * dot / (backSq * aheadSq) <= (isShort ? SHARP_WITH_SHORT_EDGE : SHARP)) continue;
        const Coord2f moved =
            corners[i] + (backSq <= aheadSq ? ahead * (dot / aheadSq) : back * (dot / backSq));
        corners[i] = {MathRound(moved.x), MathRound(moved.y)};
    }
}

// Empty when no area is left.
TArray<Coord2f> Simplify(const CPathFlood& flood, std::span<const LoopVertex> loop) {
    constexpr size_t TRIANGLE = 4;  // points, as the first is repeated
    TArray<Coord2f> corners = TakeShortcuts(flood, loop);
    if (corners.Count() >= TRIANGLE) BluntCorners(corners);
    corners.SetCount(std::unique(corners.begin(), corners.end()) - corners.begin());
    if (corners.Count() < TRIANGLE) corners.Clear();
    return corners;
}

}  // namespace

TArray<TArray<Coord2f>> PathTraceBoundary(const CPathFlood& flood) {
    constexpr std::array<EDirection, 3> EDGES_OF_HALF[] = {{NORTH, SOUTH_WEST, EAST},
                                                           {NORTH_EAST, SOUTH, WEST}};
    CTracer tracer(flood);
    TArray<TArray<Coord2f>> loops;
    for (const EFloodHalf half : {FLOOD_UPPER_LEFT, FLOOD_LOWER_RIGHT})
        MapForEachCell({1, 1, flood.GetDims().x - 1, flood.GetDims().y - 1}, [&](Coord2i cell) {
            if (!tracer.IsReached({cell, half})) return;
            for (const EDirection direction : EDGES_OF_HALF[half]) {
                const TraceEdge edge = {cell - DIRECTION_TABLE[direction].right.cell, direction};
                if (!tracer.StartsNewLoop(edge)) continue;
                if (TArray<Coord2f> loop = Simplify(flood, tracer.Trace(edge)); !loop.IsEmpty())
                    loops.Add(std::move(loop));
            }
        });
    return loops;
}
