// Rays, cones and cylinders against a geoset's triangles. Everything happens in the query's own frame, where
// it runs along the z axis from 0.

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>

#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Gr/Scene/IGrGeoset.h"

namespace {

constexpr float INFINITE = std::numeric_limits<float>::infinity();

// How wide the query is at a depth: radius + slope · z. A thin ray has neither.
struct Query {
    float radius = 0;
    float slope = 0;

    bool IsThin() const { return radius == 0 && slope == 0; }
    float RadiusAt(float z) const { return radius + slope * std::max(z, 0.0f); }
};

enum EOutcode : uint8_t {
    OUT_LEFT = 1,
    OUT_RIGHT = 2,
    OUT_BELOW = 4,
    OUT_ABOVE = 8,
    OUT_BEHIND = 16,
    OUT_FAR = 32
};

uint8_t GetOutcode(const Coord3f& p, const Query& query, float far) {
    const float reach = query.RadiusAt(p.z);
    uint8_t code = 0;
    if (p.x < -reach) code |= OUT_LEFT;
    if (p.x > reach) code |= OUT_RIGHT;
    if (p.y < -reach) code |= OUT_BELOW;
    if (p.y > reach) code |= OUT_ABOVE;
    if (p.z < 0) code |= OUT_BEHIND;
    if (p.z > far) code |= OUT_FAR;
    return code;
}

float CrossXy(const Coord3f& a, const Coord3f& b, const Coord3f& c) {
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

// Clockwise triangles face the query.
bool IsInside(std::span<const Coord3f> corners, const Coord3f& point) {
    for (size_t i = 0; i < corners.size(); ++i)
        if (CrossXy(corners[i], corners[(i + 1) % corners.size()], point) > 0) return false;
    return true;
}

// Where the line from a to b comes into the query. Neither lies behind its start.
void HitEdge(const Coord3f& a, const Coord3f& b, const Query& query, float& distance) {
    const Coord3f e = b - a;
    const float r = query.radius, k = query.slope;
    // |xy|² = (r + k·z)² along the line
    const float at = r + k * a.z;
    const float qa = e.x * e.x + e.y * e.y - k * k * e.z * e.z;
    const float qb = 2 * (a.x * e.x + a.y * e.y - k * at * e.z);
    const float qc = a.x * a.x + a.y * a.y - at * at;
    float t0 = 0, t1 = 1;  // the part of the line that lies inside
    const float discriminant = qb * qb - 4 * qa * qc;
    if (std::fabs(qa) < 1e-12f) {
        // The line goes along the query or along a cone's side.
        if (qb == 0 && qc > 0) return;
        if (qb < 0) t0 = -qc / qb;
        if (qb > 0) t1 = -qc / qb;
    } else if (qa > 0) {
        if (discriminant < 0) return;
        t0 = (-qb - std::sqrt(discriminant)) / (2 * qa);
        t1 = (-qb + std::sqrt(discriminant)) / (2 * qa);
    } else if (discriminant >= 0) {
        // A line steeper than a cone's side leaves it only towards the apex, behind which it meets the cone's
        // mirror image.
        if (e.z > 0)
            t0 = (-qb - std::sqrt(discriminant)) / (2 * qa);
        else
            t1 = (-qb + std::sqrt(discriminant)) / (2 * qa);
    }
    t0 = std::max(t0, 0.0f), t1 = std::min(t1, 1.0f);
    if (t0 > t1) return;
    distance = std::min(distance, a.z + (e.z > 0 ? t0 : t1) * e.z);
}

void HitThin(const Coord3f (&q)[3], float& distance) {
    if (!IsInside(q, {0, 0, 0})) return;
    const float low = std::min({q[0].z, q[1].z, q[2].z}), high = std::max({q[0].z, q[1].z, q[2].z});
    const Coord3f normal = MathCross(q[2] - q[1], q[0] - q[1]);
    const float depth = normal.z != 0 ? std::clamp(MathDot(normal, q[0]) / normal.z, low, high) : low;
    if (depth >= 0) distance = std::min(distance, depth);
}

// What of the triangle doesn't lie behind the start: up to four corners.
std::span<const Coord3f> CutBehind(const Coord3f (&q)[3], Coord3f (&cut)[4]) {
    size_t count = 0;
    for (size_t i = 0; i < 3; ++i) {
        const Coord3f &a = q[i], &b = q[(i + 1) % 3];
        if (a.z >= 0) cut[count++] = a;
        if ((a.z < 0) == (b.z < 0)) continue;
        const Coord3f crossing = a + (b - a) * (a.z / (a.z - b.z));
        cut[count++] = {crossing.x, crossing.y, 0};
    }
    return {cut, count};
}

void HitWide(const Coord3f (&q)[3], const Query& query, float& distance) {
    Coord3f cut[4];
    const std::span<const Coord3f> corners = CutBehind(q, cut);
    float nearest = distance;
    bool isWithin = true;
    for (const Coord3f& p : corners) {
        const float reach = query.RadiusAt(p.z);
        nearest = std::min(nearest, p.z);
        isWithin = isWithin && p.x * p.x + p.y * p.y <= reach * reach;
    }
    if (nearest >= distance) return;
    if (isWithin) {
        distance = nearest;
        return;
    }
    const Plane plane = MathPlaneFromPoints(q[0], q[1], q[2]);
    const Coord3f& n = plane.normal;
    if (n.z != 0) {
        // The rim of the query's front touches the plane first on the side towards which the plane falls; but
        // a cone meets one that crosses the axis behind the start with its other side, if at all.
        const float across = std::sqrt(n.x * n.x + n.y * n.y);
        const float middle = -plane.d / n.z;
        const float fall = std::fabs(across / n.z) *
                           (middle >= 0 || query.slope == 0 ? -1.0f : 1.0f);  // of depth, towards that side
        const float depth = (middle + query.radius * fall) / (1 - query.slope * fall);
        if (depth >= distance) return;
        const float reach = query.RadiusAt(depth) * ((fall > 0) == (n.z > 0) ? -1.0f : 1.0f);
        const Coord3f touch =
            across > 0 ? Coord3f{reach * n.x / across, reach * n.y / across, depth} : Coord3f{0, 0, depth};
        if (depth >= 0 && IsInside(corners, touch)) {
            distance = depth;
            return;
        }
    }
    for (size_t i = 0; i < corners.size(); ++i)
        HitEdge(corners[i], corners[(i + 1) % corners.size()], query, distance);
}

// Calls the function with the three indices of each triangle that is hit, and the depth. What comes back is
// how far the others are of interest.
template <class Function>
void ForEachHit(const CGrGeoset& geoset, std::span<const GrMatrix> groupMatrices, const Coord3f& origin,
                const Coord3f& direction, const Query& query, float far, Function&& onHit) {
    static TArray<Coord3f> s_points;
    static TArray<uint8_t> s_outcodes;
    const DdiGeoset& data = geoset.GetData();
    s_points.SetCountRaw(data.usedVertexCount);
    s_outcodes.SetCountRaw(data.usedVertexCount);
    Coord3f* points = s_points.data();
    uint8_t* outcodes = s_outcodes.data();

    const bool isAlongY = std::fabs(direction.y) > std::fabs(direction.x);
    const GrMatrix frame =
        GrMatrixLookAlong(origin, direction, isAlongY ? Coord3f{1, 0, 0} : Coord3f{0, 1, 0});
    const uint32_t size = GrVertexSize(data.fvf);
    uint32_t vertex = 0;
    uint8_t all = 0xFF;
    for (size_t group = 0; group < geoset.GetUsedGroupCount(); ++group) {
        const GrMatrix place = frame * groupMatrices[std::min(group, groupMatrices.size() - 1)];
        const uint32_t end = std::min(vertex + geoset.GetGroupVertexCounts()[group], data.usedVertexCount);
        for (; vertex < end; ++vertex) {
            Coord3f p;
            std::memcpy(&p, data.vertices.data() + size_t(vertex) * size, sizeof(p));
            points[vertex] = place.Point(p);
            outcodes[vertex] = GetOutcode(points[vertex], query, far);
            all &= outcodes[vertex];
        }
    }
    if (all) return;

    for (size_t i = 0; i + 3 <= data.indices.size(); i += 3) {
        const uint16_t* index = data.indices.data() + i;
        if (outcodes[index[0]] & outcodes[index[1]] & outcodes[index[2]]) continue;
        const Coord3f q[3] = {points[index[0]], points[index[1]], points[index[2]]};
        if (CrossXy(q[0], q[1], q[2]) > 0) continue;  // faces away
        float distance = far;
        if (query.IsThin())
            HitThin(q, distance);
        else
            HitWide(q, query, distance);
        if (distance < far) far = onHit(index, distance);
    }
}

bool Intersect(const CGrGeoset& geoset, std::span<const GrMatrix> matrices, const Coord3f& origin,
               const Coord3f& direction, const Query& query, float& distance) {
    const float before = distance;
    ForEachHit(geoset, matrices, origin, direction, query, distance,
               [&](const uint16_t*, float hit) { return distance = hit; });
    return distance < before;
}

std::span<const GrMatrix> World() { return {&GrTransformGet(GR_TRANSFORM_WORLD), 1}; }

const CGrGeoset& GetGeoset(const HGrGeoset& geoset) {
    ASSERT(geoset);
    return *HandleGetObject(geoset);
}

}  // namespace

bool GrGeosetIntersectRay(const HGrGeoset& geoset, const Coord3f& origin, const Coord3f& direction,
                          float slope, float& distance) {
    return Intersect(GetGeoset(geoset), World(), origin, direction, {.slope = slope}, distance);
}

bool GrGeosetIntersectRayEx(const HGrGeoset& geoset, const Coord3f& origin, const Coord3f& direction,
                            float radius, float& distance) {
    return Intersect(GetGeoset(geoset), World(), origin, direction, {.radius = radius}, distance);
}

bool IGrGeosetIntersectRay(const CGrGeoset& geoset, std::span<const GrMatrix> groupMatrices,
                           const Coord3f& origin, const Coord3f& direction, float slope, float& distance) {
    return Intersect(geoset, groupMatrices, origin, direction, {.slope = slope}, distance);
}

void GrGeosetSweep(const HGrGeoset& geoset, const Coord3f& origin, const Coord3f& direction, float radius,
                   TArray<Coord3f>& contacts) {
    const DdiGeoset& data = GetGeoset(geoset).GetData();
    const uint32_t size = GrVertexSize(data.fvf);
    ForEachHit(GetGeoset(geoset), World(), origin, direction, {.radius = radius}, INFINITE,
               [&](const uint16_t* index, float) {
                   for (int corner = 0; corner < 3; ++corner)
                       std::memcpy(&contacts.Emplace(), data.vertices.data() + size_t(index[corner]) * size,
                                   sizeof(Coord3f));
                   return INFINITE;
               });
}
