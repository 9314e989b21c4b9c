#include "Engine/Gr/Geom/GrBound.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>

namespace {

constexpr float INFINITE = std::numeric_limits<float>::infinity();
constexpr size_t PLANES_PER_OCCLUDER = 5;

struct Box {
    Coord3f low = {INFINITE, INFINITE, INFINITE};
    Coord3f high = {-INFINITE, -INFINITE, -INFINITE};

    void Add(const Coord3f& l, const Coord3f& h) {
        low = {std::min(low.x, l.x), std::min(low.y, l.y), std::min(low.z, l.z)};
        high = {std::max(high.x, h.x), std::max(high.y, h.y), std::max(high.z, h.z)};
    }
};

// A number that is none would spread into every test, so such a bound is empty.
GrBound Checked(const GrBound& bound) {
    const float sum = bound.center.x + bound.center.y + bound.center.z + bound.radius;
    return std::isfinite(sum) ? bound : GrBound{};
}

// Whether the box lies wholly on the plane's positive side.
bool IsBoxOutside(const GrBound& bound, const Plane& plane) {
    const Coord3f &n = plane.normal, &e = bound.extent;
    return plane.Distance(bound.center) -
               (std::fabs(n.x) * e.x + std::fabs(n.y) * e.y + std::fabs(n.z) * e.z) >
           0;
}

}  // namespace

GrBound GrBoundFromBox(const Coord3f& low, const Coord3f& high) {
    const Coord3f extent = (high - low) * 0.5f;
    return Checked({(low + high) * 0.5f, MathLength(extent), extent});
}

GrBound GrBoundCompute(const void* firstPoint, size_t count, size_t stride) {
    if (!count) return {};
    const auto point = [&](size_t i) {
        Coord3f p;
        std::memcpy(&p, static_cast<const std::byte*>(firstPoint) + i * stride, sizeof(p));
        return p;
    };
    Box box;
    for (size_t i = 0; i < count; ++i) box.Add(point(i), point(i));
    const Coord3f center = (box.low + box.high) * 0.5f;
    float radiusSq = 0;
    for (size_t i = 0; i < count; ++i) {
        const Coord3f way = point(i) - center;
        radiusSq = std::max(radiusSq, MathDot(way, way));
    }
    return Checked({center, std::sqrt(radiusSq), box.high - center});
}

GrBound GrBoundFromSpheres(std::span<const GrSphere> spheres) {
    ASSERT(!spheres.empty());
    Box box;
    for (const GrSphere& sphere : spheres) {
        const Coord3f reach = {sphere.radius, sphere.radius, sphere.radius};
        box.Add(sphere.center - reach, sphere.center + reach);
    }
    return GrBoundFromBox(box.low, box.high);
}

float GrBoundPlaneDistance(const GrBound& bound, const Plane& plane) { return plane.Distance(bound.center); }

bool GrBoundIntersectsBox(const GrBound& bound, const Coord3f& low, const Coord3f& high) {
    const Coord3f a = bound.center - bound.extent, b = bound.center + bound.extent;
    return low.x < b.x && a.x < high.x && low.y < b.y && a.y < high.y && low.z < b.z && a.z < high.z;
}

bool GrBoundIntersectsCone(const GrBound& bound, const Coord3f& apex, const Coord3f& axis, float slope) {
    const Coord3f way = bound.center - apex;
    const float along = std::max(MathDot(way, axis), 0.0f);
    return along * slope + bound.radius >= MathLength(way - axis * along);
}

float GrBoundRayDistance(const GrBound& bound, const Coord3f& origin, const Coord3f& direction) {
    const Coord3f way = bound.center - origin;
    const float along = std::max(MathDot(way, direction), 0.0f);
    const Coord3f off = way - direction * along;
    const float spare = bound.radius * bound.radius - MathDot(off, off);
    return spare < 0 ? INFINITE : std::max(along - std::sqrt(spare), 0.0f);
}

std::optional<float> GrBoundTestFrustum(const GrBound& bound, const GrFrustum& frustum) {
    const auto& planes = frustum.planes;
    const float radius = bound.radius;
    const float smallest = std::min({bound.extent.x, bound.extent.y, bound.extent.z});

    // The box is only worth a look where the sphere leaves it open.
    uint32_t boxPlanes = 0;
    const float far = planes[GR_FRUSTUM_FAR].Distance(bound.center);
    if (far > radius || far < -frustum.fadeRange - radius) return {};
    if (far > smallest) boxPlanes |= 1 << GR_FRUSTUM_FAR;
    // Opposite sides: when the sphere is well inside one, the other decides.
    for (const int side : {GR_FRUSTUM_LEFT, GR_FRUSTUM_BOTTOM}) {
        int plane = side;
        float distance = planes[static_cast<size_t>(plane)].Distance(bound.center);
        if (distance < -radius) {
            plane += 2;
            distance = planes[static_cast<size_t>(plane)].Distance(bound.center);
        }
        if (distance > radius) return {};
        if (distance > smallest) boxPlanes |= 1u << plane;
    }
    for (size_t i = 0; i < planes.size(); ++i)
        if (boxPlanes & 1u << i && IsBoxOutside(bound, planes[i])) return {};

    const auto& occluders = frustum.occluderPlanes;
    for (size_t i = 0; i + PLANES_PER_OCCLUDER <= occluders.Count(); i += PLANES_PER_OCCLUDER) {
        const auto isBehind = [&](const Plane& plane) { return plane.Distance(bound.center) <= -radius; };
        const Plane* first = occluders.data() + i;
        if (std::all_of(first, first + PLANES_PER_OCCLUDER, isBehind)) return {};
    }

    constexpr float nearDepth = 1.0f / 1024;
    const float depth = (1 - nearDepth) * (frustum.fadeRange + far - radius) / frustum.fadeRange + nearDepth;
    return std::isnan(depth) ? nearDepth : depth;
}
