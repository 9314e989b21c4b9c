#include "Tests/Engine/Map/PathFixture/PathCheck.h"

namespace {

PathSpan GetSpanAt(const PathTrapezoid& trapezoid, float y) {
    const float up = (y - trapezoid.bottom.y) / (trapezoid.top.y - trapezoid.bottom.y);
    return {std::lerp(trapezoid.bottom.xLeft, trapezoid.top.xLeft, up),
            std::lerp(trapezoid.bottom.xRight, trapezoid.top.xRight, up), y};
}

// Whether its middle lies there by more than what rounding to floats and hundredths can move an edge.
bool IsInside(const PathSpan& span, const PathTrapezoid& trapezoid) {
    constexpr float ROUNDING = 2 * PATH_TOLERANCE;
    const Coord2f middle = {(span.xLeft + span.xRight) / 2, span.y};
    return span.Width() > 0 &&
           std::ranges::none_of(
               std::array{EDGE_TOP, EDGE_RIGHT, EDGE_BOTTOM, EDGE_LEFT}, [&](EPathEdge edge) {
                   const PathLine line = trapezoid.GetEdge(edge);
                   return MathSegmentDistSq2d(middle, line.from, line.to) < ROUNDING * ROUNDING;
               });
}

Failure FailAt(const char* fault, const PathTrapezoid& trapezoid) {
    return Fail("%s at (%f, %f)", fault, trapezoid.top.xLeft, trapezoid.top.y);
}

Result<void> CheckNeighbours(const PathStaticData& data, uint32_t index, EPathEdge edge) {
    const PathTrapezoid& trapezoid = data.trapezoids[index];
    float x = trapezoid.GetSpan(edge).xLeft;
    for (const uint32_t neighbour : trapezoid.GetNeighbours(edge)) {
        if (neighbour == PATH_NONE) continue;
        const PathTrapezoid& other = data.trapezoids[neighbour];
        if (std::ranges::count(other.GetNeighbours(PathEdgeOpposite(edge)), index) != 1)
            return FailAt("neighbours aren't mutual", trapezoid);
        const PathSpan shared = other.GetSpan(PathEdgeOpposite(edge)).SharedWith(trapezoid.GetSpan(edge));
        if (std::abs(shared.y - trapezoid.GetSpan(edge).y) > PATH_TOLERANCE || shared.Width() < 0)
            return FailAt("neighbours don't touch", trapezoid);
        if (shared.xLeft < x) return FailAt("neighbours are out of order", trapezoid);
        x = shared.xRight;
    }
    return {};
}

Result<void> CheckOverlaps(std::span<const PathTrapezoid> plane) {
    TArray<PathTrapezoid> sorted(plane);
    std::ranges::sort(sorted, std::greater(), [](const PathTrapezoid& trapezoid) { return trapezoid.top.y; });
    for (auto upper = sorted.begin(); upper != sorted.end(); ++upper)
        for (auto lower = upper + 1; lower != sorted.end() && lower->top.y > upper->bottom.y; ++lower) {
            const float y = (lower->top.y + std::max(upper->bottom.y, lower->bottom.y)) / 2;
            if (lower->IsFlat()) continue;
            const PathSpan shared = GetSpanAt(*upper, y).SharedWith(GetSpanAt(*lower, y));
            if (IsInside(shared, *upper) && IsInside(shared, *lower))
                return FailAt("trapezoids overlap", *lower);
        }
    return {};
}

Result<void> CheckLocation(PathState& path, uint32_t plane, uint32_t index) {
    const PathTrapezoid& trapezoid = path.data->trapezoids[index];
    if (trapezoid.IsFlat()) return {};
    const PathSpan middle = GetSpanAt(trapezoid, (trapezoid.top.y + trapezoid.bottom.y) / 2);
    if (IsInside(middle, trapezoid) &&
        FindTrapezoid(path, {(middle.xLeft + middle.xRight) / 2, middle.y, plane}) != index)
        return FailAt("a trapezoid isn't found", trapezoid);
    return {};
}

Result<void> CheckPortals(const PathStaticData& data) {
    for (uint32_t portal = 0; portal < data.portals.Count(); ++portal)
        for (const uint32_t index : data.GetTrapezoids(data.portals[portal])) {
            const PathTrapezoid& trapezoid = data.trapezoids[index];
            if (trapezoid.portalLeft != portal && trapezoid.portalRight != portal)
                return FailAt("a portal lists a trapezoid beside another", trapezoid);
        }
    return {};
}

}  // namespace

Result<void> PathCheck(PathState& path) {
    const PathStaticData& data = *path.data;
    for (uint32_t plane = 0; plane < data.maps.Count(); ++plane) {
        TRY(CheckOverlaps(data.GetTrapezoids(plane)));
        for (uint32_t i = 0; i < data.maps[plane].trapezoidCount; ++i) {
            const uint32_t index = data.maps[plane].firstTrapezoid + i;
            TRY(CheckNeighbours(data, index, EDGE_TOP));
            TRY(CheckNeighbours(data, index, EDGE_BOTTOM));
            TRY(CheckLocation(path, plane, index));
        }
    }
    return CheckPortals(data);
}

double PathGetArea(const PathStaticData& data, uint32_t plane) {
    double area = 0;
    for (const PathTrapezoid& trapezoid : data.GetTrapezoids(plane))
        area += (double(trapezoid.top.Width()) + trapezoid.bottom.Width()) / 2 *
                (trapezoid.top.y - trapezoid.bottom.y);
    return area;
}

TArray<uint32_t> PathFindRegions(const PathStaticData& data) {
    TArray<uint32_t> regions;
    regions.SetCount(data.trapezoids.Count());
    for (uint32_t first = 0; first < regions.Count(); ++first)
        for (TArray<uint32_t> front = {first}; !front.IsEmpty();) {
            const uint32_t index = front.Pop();
            if (index == PATH_NONE || regions[index]) continue;
            regions[index] = first + 1;
            const PathTrapezoid& trapezoid = data.trapezoids[index];
            front.Append(trapezoid.above);
            front.Append(trapezoid.below);
            for (const uint32_t portal : {trapezoid.portalLeft, trapezoid.portalRight})
                if (portal != PATH_NONE && data.portals[portal].pair != PATH_NONE)
                    front.Append(data.GetTrapezoids(data.portals[data.portals[portal].pair]));
        }
    return regions;
}
