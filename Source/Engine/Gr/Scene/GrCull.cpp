#include "Engine/Gr/Scene/GrCull.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "Engine/Gr/Scene/GrTransform.h"

namespace {

constexpr float TOLERANCE = 0.1f;  // units of the world

// The frustum's edges. Where a plane stands upright, an edge of it is part of the outline only if it is
// longer than the ways from its ends to the plane's other points.
struct Edge {
    EGrFrustumPlane planes[2];
    uint8_t points[2];
    uint8_t others[2][2];  // for each plane
};
constexpr Edge EDGES[] = {
    {{GR_FRUSTUM_LEFT, GR_FRUSTUM_BOTTOM}, {0, 1}, {{4, 4}, {2, 2}}},
    {{GR_FRUSTUM_BOTTOM, GR_FRUSTUM_RIGHT}, {0, 2}, {{1, 1}, {3, 3}}},
    {{GR_FRUSTUM_RIGHT, GR_FRUSTUM_TOP}, {0, 3}, {{2, 2}, {4, 4}}},
    {{GR_FRUSTUM_TOP, GR_FRUSTUM_LEFT}, {0, 4}, {{3, 3}, {1, 1}}},
    {{GR_FRUSTUM_LEFT, GR_FRUSTUM_FAR}, {1, 4}, {{0, 0}, {3, 2}}},
    {{GR_FRUSTUM_BOTTOM, GR_FRUSTUM_FAR}, {2, 1}, {{0, 0}, {4, 4}}},
    {{GR_FRUSTUM_RIGHT, GR_FRUSTUM_FAR}, {3, 2}, {{0, 0}, {1, 4}}},
    {{GR_FRUSTUM_TOP, GR_FRUSTUM_FAR}, {4, 3}, {{0, 0}, {2, 1}}},
};

// a · x + b · y + c = 0 on the ground; inside it is not above 0.
struct Line {
    float a, b, c;
};

float Cross(Coord2f a, Coord2f b) { return a.x * b.y - a.y * b.x; }
float GetDistance(const Coord3f& a, const Coord3f& b) { return MathDot(a - b, a - b); }

bool IsLongest(const GrFrustum& frustum, const Edge& edge, int plane) {
    const auto& points = frustum.points;
    const Coord3f &a = points[edge.points[0]], &b = points[edge.points[1]];
    const float length = GetDistance(a, b);
    return std::ranges::all_of(edge.others[plane], [&](uint8_t other) {
        return GetDistance(a, points[other]) <= length && GetDistance(b, points[other]) <= length;
    });
}

// Nothing for an edge that is no part of the outline.
std::optional<Line> GetLine(const GrFrustum& frustum, const Edge& edge) {
    const Coord3f &a = frustum.points[edge.points[0]], &b = frustum.points[edge.points[1]];
    const Coord3f &p = frustum.planes[edge.planes[0]].normal, &q = frustum.planes[edge.planes[1]].normal;
    if ((a.x == b.x && a.y == b.y) || p.z * q.z > 0) return {};
    if (p.z == 0 && !IsLongest(frustum, edge, 0)) return {};
    if (q.z == 0 && !IsLongest(frustum, edge, 1)) return {};

    const float scale = 1 / std::hypot(a.y - b.y, b.x - a.x);
    Line line{(a.y - b.y) * scale, (b.x - a.x) * scale, 0};
    if (line.a == 0) return {};
    line.c = -(line.a * a.x + line.b * a.y);
    // Outwards, as the planes look.
    const Coord2f along = {b.x - a.x, b.y - a.y};
    if ((Cross({p.x + q.x, p.y + q.y}, along) > 0) != (Cross({line.a, line.b}, along) > 0))
        line = {-line.a, -line.b, -line.c};
    return line;
}

struct Shadow {
    float x0, x1, y0, y1;
};
Shadow GetShadow(const GrFrustum& frustum) {
    const auto [x0, x1] = std::ranges::minmax(frustum.points, {}, &Coord3f::x);
    const auto [y0, y1] = std::ranges::minmax(frustum.points, {}, &Coord3f::y);
    return {x0.x, x1.x, y0.y, y1.y};
}

int32_t Floor(float value) { return static_cast<int32_t>(std::floor(value)); }
int32_t Ceil(float value) { return static_cast<int32_t>(std::ceil(value)); }

RectI GetBounds(const Shadow& shadow, Coord2f step) {
    return {Floor(shadow.x0 / step.x), Floor(shadow.y0 / step.y), Ceil(shadow.x1 / step.x),
            Ceil(shadow.y1 / step.y)};
}

}  // namespace

void GrCullGrid(Coord2f step, int32_t firstRow, std::span<GrCullSpan> rows) {
    ASSERT(step.x > 0 && step.y > 0);
    const HGrCamera camera = GrCameraGet();
    const GrFrustum& frustum = GrCameraGetFrustum(camera);
    const Shadow shadow = GetShadow(frustum);
    const RectI bounds = GetBounds(shadow, step);
    std::array<Line, std::size(EDGES)> lines;
    size_t lineCount = 0;
    for (const Edge& edge : EDGES)
        if (const std::optional<Line> line = GetLine(frustum, edge)) lines[lineCount++] = *line;

    for (size_t i = 0; i < rows.size(); ++i) {
        const int32_t row = firstRow + static_cast<int32_t>(i);
        rows[i] = {0, 0};
        if (row < bounds.y0 || row >= bounds.y1) continue;
        const float low = static_cast<float>(row) * step.y, high = low + step.y;
        float x0 = shadow.x0, x1 = shadow.x1;
        for (const Line& line : std::span(lines).first(lineCount)) {
            // Where the line leaves most of the row.
            const float x = (-(line.b > 0 ? low : high) * line.b - line.c) / line.a;
            if (line.a < 0)
                x0 = std::max(x0, x);
            else
                x1 = std::min(x1, x);
        }
        if (x0 <= x1 + TOLERANCE) rows[i] = {Floor(x0 / step.x), Ceil(x1 / step.x)};
    }
}
