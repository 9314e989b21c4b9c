// Bounding volumes: a sphere and an axis-aligned box (AABB) about the same centre. Both hold all of it, and
// every test uses whichever is cheaper or tighter.
#pragma once

#include <cstddef>
#include <optional>
#include <span>

#include "Engine/Gr/Geom/GrFrustum.h"

struct GrSphere {
    Coord3f center;
    float radius;
};

struct GrBound {
    Coord3f center;
    float radius;
    Coord3f extent;  // half the box's sides

    bool operator==(const GrBound&) const = default;
};

GrBound GrBoundFromBox(const Coord3f& low, const Coord3f& high);
// The bound of the points that start `stride` bytes apart. No points give the empty bound, which is all zero.
GrBound GrBoundCompute(const void* firstPoint, size_t count, size_t stride);
// At least one sphere. Empty when a number in them is none.
GrBound GrBoundFromSpheres(std::span<const GrSphere> spheres);

// Distance from the plane to the centre.
float GrBoundPlaneDistance(const GrBound& bound, const Plane& plane);
// Boxes that only touch don't intersect.
bool GrBoundIntersectsBox(const GrBound& bound, const Coord3f& low, const Coord3f& high);
// `axis` is a unit vector, `slope` the radius that the cone gains for each unit along it.
bool GrBoundIntersectsCone(const GrBound& bound, const Coord3f& apex, const Coord3f& axis, float slope);
// Along a unit vector to the sphere: 0 from inside, +infinity when it misses.
float GrBoundRayDistance(const GrBound& bound, const Coord3f& origin, const Coord3f& direction);

// Nothing when the camera can't see the bound, because it lies outside or wholly behind an occluder. Else the
// relative depth of its nearest point: 1/1024 on the near plane, 1 on the far one, and less than either when
// the bound reaches through the near plane.
std::optional<float> GrBoundTestFrustum(const GrBound& bound, const GrFrustum& frustum);
// Tests many bounds at once, with +infinity for those that the frustum can't see.
void GrBoundTestFrustum(std::span<const GrBound> bounds, const GrFrustum& frustum, std::span<float> depths);
