#include "Engine/Map/Terrain/Ground/TrnShapes.h"

namespace {

bool Contains(const TrnTriangle& triangle, Coord2f point) {
    const auto isRightOf = [&](const Coord3f& from, const Coord3f& to) {
        return MathCross(TrnFlatten(to - from), point - TrnFlatten(from)) <= 0;
    };
    return isRightOf(triangle[0], triangle[1]) && isRightOf(triangle[1], triangle[2]) &&
           isRightOf(triangle[2], triangle[0]);
}

// Where the triangle's plane is highest on a circle around the origin.
Coord3f GetRimPoint(const TrnTriangle& triangle, float radius) {
    const Coord3f up = MathCross(triangle[2] - triangle[1], triangle[0] - triangle[1]);
    const float tilt = MathLength(TrnFlatten(up));
    const Coord2f rim = tilt > 0 ? TrnFlatten(up) * (-radius / tilt) : Coord2f{};
    return {rim.x, rim.y, triangle[0].z - MathDot(TrnFlatten(up), rim - TrnFlatten(triangle[0])) / up.z};
}

}  // namespace

RectI TrnGetCells(const TrnGround& ground, const RectF& rect, float cellSize) {
    if (!MathRectIsValid(rect)) return {};
    const RectF& map = ground.mapRect;
    const RectF part = MathRectIntersect(rect, map);
    if (MathRectIsEmpty(part)) return {};
    // Inside the map no distance is negative, so cutting off rounds down.
    const auto first = [&](float distance) { return static_cast<int32_t>(distance / cellSize); };
    const auto end = [&](float distance) { return static_cast<int32_t>(std::ceil(distance / cellSize)); };
    return {first(part.x0 - map.x0), first(map.y1 - part.y1), end(part.x1 - map.x0), end(map.y1 - part.y0)};
}

bool CTrnDiscProbe::IsInside(const Coord3f& point) const {
    return MathLengthSq(TrnFlatten(point)) < m_circle.radius * m_circle.radius;
}

bool CTrnDiscProbe::AddEdge(const Coord3f& from, const Coord3f& to) {
    if (IsInside(from) && IsInside(to)) {
        m_altitude = std::min({m_altitude, from.z, to.z});
        return true;
    }
    const Coord3f along = to - from;
    const float lengthSq = MathLengthSq(TrnFlatten(along)),
                aside = MathCross(TrnFlatten(from), TrnFlatten(along));
    const float halfChordSq = lengthSq * m_circle.radius * m_circle.radius - aside * aside;
    if (halfChordSq < 0) return false;
    const float middle = -MathDot(TrnFlatten(from), TrnFlatten(along)), halfChord = std::sqrt(halfChordSq);
    bool crosses = false;
    for (const float t : {(middle - halfChord) / lengthSq, (middle + halfChord) / lengthSq}) {
        if (!(t >= 0 && t <= 1)) continue;
        m_altitude = std::min(m_altitude, from.z + t * along.z);
        crosses = true;
    }
    return crosses;
}

bool CTrnDiscProbe::Add(const TrnTriangle& inWorld) {
    const Coord3f center = {m_circle.center.x, m_circle.center.y, 0};
    const TrnTriangle triangle = {inWorld[0] - center, inWorld[1] - center, inWorld[2] - center};
    bool meetsEdge = false;
    for (size_t i = 0; i < 3; ++i) meetsEdge |= AddEdge(triangle[i], triangle[(i + 1) % 3]);
    if (!meetsEdge && !Contains(triangle, {})) return false;

    const Coord3f rim = GetRimPoint(triangle, m_circle.radius);
    if (!meetsEdge || Contains(triangle, TrnFlatten(rim))) m_altitude = std::min(m_altitude, rim.z);
    return true;
}

TrnCircle TrnGetFootprint(const TrnCircle& circle) {
    ASSERT(circle.radius >= 0);
    return {circle.center, std::max(circle.radius, 1.0f)};
}

std::optional<float> TrnGetAltitude(const TrnGround& ground, const CTrnDiscProbe& probe) {
    if (ground.flags & MAP_FLAG_GROUND_FLOOR) return std::min(probe.GetAltitude(), 0.0f);
    if (std::isinf(probe.GetAltitude())) return {};
    return probe.GetAltitude();
}
