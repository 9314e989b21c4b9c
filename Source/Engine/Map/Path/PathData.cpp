#include "Engine/Map/Path/PathData.h"

#include <limits>

namespace {

Coord2f Project(Coord2f point, const PathLine& line) {
    const Coord2f vector = line.Vector();
    const float lengthSq = MathLengthSq(vector);
    if (lengthSq == 0) return line.from;
    const float fraction = MathDot(point - line.from, vector) * MathReciprocal(lengthSq);
    return line.from + vector * std::clamp(fraction, 0.0f, 1.0f);
}

PathSpan Shorten(const PathSpan& span) {
    if (span.Width() < 2 * PATH_TOLERANCE) return span;
    return {span.xLeft + PATH_TOLERANCE, span.xRight - PATH_TOLERANCE, span.y};
}

}  // namespace

PathEdgePieces PathGetEdgePieces(const PathStaticData& data, const PathTrapezoid& trapezoid, EPathEdge edge) {
    const PathSpan& whole = trapezoid.GetSpan(edge);
    PathEdgePieces result;
    float x = whole.xLeft;
    for (const uint32_t neighbour : trapezoid.GetNeighbours(edge)) {
        if (neighbour == PATH_NONE) break;
        const PathSpan shared = whole.SharedWith(data.trapezoids[neighbour].GetSpan(PathEdgeOpposite(edge)));
        if (shared.xLeft > x) result.pieces[result.count++] = {{x, shared.xLeft, whole.y}, PATH_NONE};
        result.pieces[result.count++] = {shared, neighbour};
        x = shared.xRight;
    }
    if (x < whole.xRight || !result.count)
        result.pieces[result.count++] = {{x, whole.xRight, whole.y}, PATH_NONE};
    return result;
}

bool TrapezoidContains(Coord2f point, const PathTrapezoid& trapezoid) {
    const PathSpan &top = trapezoid.top, &bottom = trapezoid.bottom;
    return point.y > bottom.y && point.y < top.y &&
           MathCross(bottom.Left() - top.Left(), point - top.Left()) >= 0 &&
           MathCross(bottom.Right() - top.Right(), point - top.Right()) <= 0;
}

float TrapezoidDistanceSq(Coord2f point, const PathTrapezoid& trapezoid) {
    if (TrapezoidContains(point, trapezoid)) return 0;
    float nearest = std::numeric_limits<float>::infinity();
    for (const EPathEdge edge : {EDGE_TOP, EDGE_RIGHT, EDGE_BOTTOM, EDGE_LEFT})
        nearest = std::min(nearest, MathLengthSq(Project(point, trapezoid.GetEdge(edge)) - point));
    return nearest;
}

Coord2f TrapezoidGetNearestEdgePoint(Coord2f point, const PathTrapezoid& trapezoid) {
    const PathSpan top = Shorten(trapezoid.top), bottom = Shorten(trapezoid.bottom);
    const auto onSide = [&](const PathLine& side) {
        const Coord2f foot = Project(point, side);
        return Coord2f{foot.x, std::clamp(foot.y, bottom.y, top.y)};
    };
    return std::ranges::min(
        {Coord2f{trapezoid.top.Clamp(point.x), top.y}, Coord2f{trapezoid.bottom.Clamp(point.x), bottom.y},
         onSide({top.Right(), bottom.Right()}), onSide({bottom.Left(), top.Left()})},
        {}, [&](Coord2f candidate) { return MathLengthSq(candidate - point); });
}
