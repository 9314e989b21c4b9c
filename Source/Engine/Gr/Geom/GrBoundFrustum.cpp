// Which bounds a camera sees: one by one, and many at once with the same results.

#include <algorithm>
#include <cmath>
#include <limits>

#include "Base/Rtl/Float4.h"
#include "Base/Rtl/Simd.h"
#include "Engine/Gr/Geom/GrBound.h"

namespace {

constexpr float UNBOUNDED = std::numeric_limits<float>::infinity();

// How far the box reaches from its centre to either side of a plane.
float GetReach(const GrBound& bound, const Plane& plane) {
    const Coord3f &n = plane.normal, &e = bound.extent;
    return std::fabs(n.x) * e.x + std::fabs(n.y) * e.y + std::fabs(n.z) * e.z;
}

// Whether the box lies wholly outside one side. That can only be when its centre does.
bool IsBoxOutside(const GrBound& bound, const GrFrustum& frustum) {
    return std::ranges::any_of(frustum.planes, [&](const Plane& plane) {
        return plane.Distance(bound.center) > GetReach(bound, plane);
    });
}

// From the distance of the nearest point to the far plane. T is float or SimdFloats.
template <class T>
SIMD_INLINE T GetDepth(const T& far, const GrFrustum& frustum) {
    const T depth = (far + frustum.fadeRange) * ((1 - GR_NEAR_DEPTH) / frustum.fadeRange) + GR_NEAR_DEPTH;
    return depth == depth ? depth : T{} + GR_NEAR_DEPTH;
}

bool IsOccluded(const GrBound& bound, const GrFrustum& frustum) {
    const auto isBehind = [&](const Plane& plane) {
        const float distance = plane.Distance(bound.center);
        // Most end at the first of these.
        return distance <= 0 && (distance <= -bound.radius || distance <= -GetReach(bound, plane));
    };
    const TArray<Plane>& planes = frustum.occluderPlanes;
    for (size_t i = 0; i + GR_PLANES_PER_OCCLUDER <= planes.Count(); i += GR_PLANES_PER_OCCLUDER)
        if (std::all_of(&planes[i], &planes[i] + GR_PLANES_PER_OCCLUDER, isBehind)) return true;
    return false;
}

// Four neighbouring floats of each of eight bounds, sorted by float.
SIMD_INLINE void Load(const float* first, SimdFloats (&columns)[4]) {
    constexpr size_t stride = sizeof(GrBound) / sizeof(float);
    SimdFloats rows[4];
    for (size_t i = 0; i < 4; ++i)
        rows[i] = __builtin_shufflevector(Load4(first + i * stride), Load4(first + (i + 4) * stride), 0, 1, 2,
                                          3, 4, 5, 6, 7);
    const SimdFloats low01 = __builtin_shufflevector(rows[0], rows[1], 0, 8, 1, 9, 4, 12, 5, 13),
                     high01 = __builtin_shufflevector(rows[0], rows[1], 2, 10, 3, 11, 6, 14, 7, 15),
                     low23 = __builtin_shufflevector(rows[2], rows[3], 0, 8, 1, 9, 4, 12, 5, 13),
                     high23 = __builtin_shufflevector(rows[2], rows[3], 2, 10, 3, 11, 6, 14, 7, 15);
    columns[0] = __builtin_shufflevector(low01, low23, 0, 1, 8, 9, 4, 5, 12, 13);
    columns[1] = __builtin_shufflevector(low01, low23, 2, 3, 10, 11, 6, 7, 14, 15);
    columns[2] = __builtin_shufflevector(high01, high23, 0, 1, 8, 9, 4, 5, 12, 13);
    columns[3] = __builtin_shufflevector(high01, high23, 2, 3, 10, 11, 6, 7, 14, 15);
}

// The test of a single bound in the lanes of registers, eight at a time and without occluders. Reads four
// bytes beyond the last bound.
SIMD_KERNEL void TestGroups(const GrBound* bounds, size_t groupCount, const GrFrustum& frustum,
                            float* depths) {
    const std::array planes = frustum.planes;
    const float fadeRange = frustum.fadeRange;
    for (; groupCount; --groupCount, bounds += SIMD_LANES, depths += SIMD_LANES) {
        SimdFloats sphere[4];
        Load(&bounds->center.x, sphere);
        const auto& [x, y, z, radius] = sphere;
        SimdFloats distances[GR_FRUSTUM_PLANES];
        for (size_t i = 0; i < GR_FRUSTUM_PLANES; ++i)
            distances[i] =
                planes[i].normal.x * x + planes[i].normal.y * y + planes[i].normal.z * z + planes[i].d;
        const SimdFloats far = distances[GR_FRUSTUM_FAR];
        const SimdFloats outermost =
            SimdMax(SimdMax(SimdMax(distances[0], distances[1]), SimdMax(distances[2], distances[3])), far);
        SimdInts isSeen = (outermost <= radius) & (far >= -fadeRange - radius);
        if (SimdAny(isSeen & (outermost > 0))) {
            SimdFloats extent[4];
            Load(&bounds->extent.x, extent);
            for (size_t i = 0; i < GR_FRUSTUM_PLANES; ++i) {
                const Coord3f& n = planes[i].normal;
                isSeen &= distances[i] <= std::fabs(n.x) * extent[0] + std::fabs(n.y) * extent[1] +
                                              std::fabs(n.z) * extent[2];
            }
        }
        const SimdFloats result =
            isSeen ? GetDepth<SimdFloats>(far - radius, frustum) : SimdFloats{} + UNBOUNDED;
        std::memcpy(depths, &result, sizeof(result));
    }
}

}  // namespace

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
    const size_t groupCount = bounds.empty() ? 0 : (bounds.size() - 1) / SIMD_LANES;
    if (groupCount) TestGroups(bounds.data(), groupCount, frustum, depths.data());
    for (size_t i = groupCount * SIMD_LANES; i < bounds.size(); ++i)
        depths[i] = GrBoundTestFrustum(bounds[i], frustum).value_or(UNBOUNDED);
    if (frustum.occluderPlanes.IsEmpty()) return;
    for (size_t i = 0; i < bounds.size(); ++i)
        if (depths[i] != UNBOUNDED && IsOccluded(bounds[i], frustum)) depths[i] = UNBOUNDED;
}
