#include "Engine/Gr/Geom/GrBound.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>

#include "Base/Rtl/Float4.h"

namespace {

constexpr float INFINITE = std::numeric_limits<float>::infinity();
constexpr size_t PLANES_PER_OCCLUDER = 5;
constexpr float NEAR_DEPTH = 1.0f / 1024;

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

// Whether the box lies wholly outside one side. That can only be when its centre does.
bool IsBoxOutside(const GrBound& bound, const GrFrustum& frustum) {
    return std::ranges::any_of(frustum.planes, [&](const Plane& plane) {
        const Coord3f &n = plane.normal, &e = bound.extent;
        return plane.Distance(bound.center) >
               std::fabs(n.x) * e.x + std::fabs(n.y) * e.y + std::fabs(n.z) * e.z;
    });
}

// From the distance of the nearest point to the far plane. T is float or Float4.
template <class T>
T GetDepth(T far, const GrFrustum& frustum) {
    const T depth = (far + frustum.fadeRange) * ((1 - NEAR_DEPTH) / frustum.fadeRange) + NEAR_DEPTH;
    return depth == depth ? depth : T{} + NEAR_DEPTH;
}

bool IsOccluded(const GrBound& bound, const GrFrustum& frustum) {
    const auto isBehind = [&](const Plane& plane) { return plane.Distance(bound.center) <= -bound.radius; };
    const TArray<Plane>& planes = frustum.occluderPlanes;
    for (size_t i = 0; i + PLANES_PER_OCCLUDER <= planes.Count(); i += PLANES_PER_OCCLUDER)
        if (std::all_of(&planes[i], &planes[i] + PLANES_PER_OCCLUDER, isBehind)) return true;
    return false;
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
    const float far = frustum.planes[GR_FRUSTUM_FAR].Distance(bound.center);
    float outermost = far;
    for (size_t i = 0; i < GR_FRUSTUM_FAR; ++i)
        outermost = std::max(outermost, frustum.planes[i].Distance(bound.center));
    if (outermost > bound.radius || far < -frustum.fadeRange - bound.radius) return {};
    if ((outermost > 0 && IsBoxOutside(bound, frustum)) || IsOccluded(bound, frustum)) return {};
    return GetDepth(far - bound.radius, frustum);
}

void GrBoundTestFrustum(std::span<const GrBound> bounds, const GrFrustum& frustum, std::span<float> depths) {
    ASSERT(bounds.size() == depths.size());
    struct {
        Float4 x, y, z, d;
    } planes[GR_FRUSTUM_PLANES];
    for (size_t i = 0; i < GR_FRUSTUM_PLANES; ++i) {
        const auto& [normal, d] = frustum.planes[i];
        planes[i] = {Float4{} + normal.x, Float4{} + normal.y, Float4{} + normal.z, Float4{} + d};
    }
    size_t i = 0;
    for (; i + 4 <= bounds.size(); i += 4) {
        const GrBound* four = &bounds[i];
        Float4 x = Load4(&four[0].center.x), y = Load4(&four[1].center.x), z = Load4(&four[2].center.x),
               radius = Load4(&four[3].center.x);
        Transpose4(x, y, z, radius);
        Float4 outermost, far;
        for (size_t k = GR_FRUSTUM_PLANES; k-- > 0;) {
            const Float4 distance = x * planes[k].x + y * planes[k].y + z * planes[k].z + planes[k].d;
            if (k == GR_FRUSTUM_FAR) outermost = far = distance;
            outermost = distance > outermost ? distance : outermost;
        }
        const Int4 isSeen = (outermost <= radius) & (far >= -frustum.fadeRange - radius);
        Store4(&depths[i], isSeen ? GetDepth(far - radius, frustum) : Float4{} + INFINITE);
        if (!Any4(isSeen & (outermost > 0))) continue;
        for (size_t k = i; k < i + 4; ++k)
            if (IsBoxOutside(bounds[k], frustum)) depths[k] = INFINITE;
    }
    for (; i < bounds.size(); ++i) depths[i] = GrBoundTestFrustum(bounds[i], frustum).value_or(INFINITE);
    if (frustum.occluderPlanes.IsEmpty()) return;
    for (i = 0; i < bounds.size(); ++i)
        if (depths[i] != INFINITE && IsOccluded(bounds[i], frustum)) depths[i] = INFINITE;
}
