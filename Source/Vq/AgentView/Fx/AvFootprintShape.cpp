#include "Vq/AgentView/Fx/AvFootprintShape.h"

#include "Base/Rtl/Math.h"
#include "Engine/Map/Base/MapParams.h"

namespace {

// A quad cut by a triangle has at most seven corners; rounding may add some duplicates.
struct Polygon {
    std::array<AvDecalCorner, 12> corners;
    size_t count = 0;

    void Add(const AvDecalCorner& corner) {
        if (count < corners.size()) corners[count++] = corner;
    }
};

// Keeps the part on the normal's side of the line through the point.
Polygon Clip(const Polygon& polygon, Coord2f point, Coord2f normal) {
    Polygon kept;
    for (size_t i = 0; i < polygon.count; ++i) {
        const AvDecalCorner &from = polygon.corners[i], &to = polygon.corners[(i + 1) % polygon.count];
        const float a = MathDot(from.position - point, normal), b = MathDot(to.position - point, normal);
        if (a >= 0) kept.Add(from);
        if (a * b >= 0) continue;
        const float t = a / (a - b);
        kept.Add({from.position + (to.position - from.position) * t, from.uv + (to.uv - from.uv) * t});
    }
    return kept;
}

}  // namespace

void AvDecalCut(const std::array<AvDecalCorner, 4>& quad, TArray<AvDecalCorner>& corners,
                TArray<uint16_t>& indices) {
    Polygon whole;
    Coord2f low = quad[0].position, high = low;
    for (const AvDecalCorner& corner : quad) {
        whole.Add(corner);
        low = {std::min(low.x, corner.position.x), std::min(low.y, corner.position.y)};
        high = {std::max(high.x, corner.position.x), std::max(high.y, corner.position.y)};
    }

    const size_t first = corners.Count();
    const auto addFan = [&](const Polygon& piece) {
        if (piece.count < 3) return;
        const size_t hub = corners.Count() - first;
        corners.Append(std::span(piece.corners).first(piece.count));
        for (size_t i = 1; i + 1 < piece.count; ++i)
            for (const size_t index : {hub, hub + i, hub + i + 1}) indices.Add(uint16_t(index));
    };
    for (int32_t row = MathFloorToInt(low.y / XY_DIST); row < MathCeilToInt(high.y / XY_DIST); ++row)
        for (int32_t column = MathFloorToInt(low.x / XY_DIST); column < MathCeilToInt(high.x / XY_DIST);
             ++column) {
            const Coord2f least = {float(column) * XY_DIST, float(row) * XY_DIST};
            const Coord2f most = least + Coord2f{XY_DIST, XY_DIST};
            addFan(Clip(Clip(Clip(whole, least, {1, 0}), most, {0, -1}), least, {-1, 1}));
            addFan(Clip(Clip(Clip(whole, least, {0, 1}), most, {-1, 0}), least, {1, -1}));
        }
}
