#include "Engine/Gr/Geom/GrBound.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>

namespace {

constexpr float INFINITE = std::numeric_limits<float>::infinity();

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
        radiusSq = std::max(radiusSq, MathLengthSq(way));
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
    const float spare = bound.radius * bound.radius - MathLengthSq(off);
    return spare < 0 ? INFINITE : std::max(along - std::sqrt(spare), 0.0f);
}
