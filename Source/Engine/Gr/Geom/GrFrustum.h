// The view frustum, a camera frozen in time: the projection and view of the transform stacks at one moment,
// with what culling, camera-facing geometry and drivers derive from them. Models keep the one that was
// current when they were set up, so it never changes while anything looks at it.
#pragma once

#include <array>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Math.h"
#include "Engine/Gr/Geom/GrMatrix4.h"

enum EGrFrustumPlane : uint8_t {
    GR_FRUSTUM_LEFT,
    GR_FRUSTUM_BOTTOM,
    GR_FRUSTUM_RIGHT,
    GR_FRUSTUM_TOP,
    GR_FRUSTUM_FAR,  // there is no near plane
    GR_FRUSTUM_PLANES,
};

constexpr size_t GR_PLANES_PER_OCCLUDER = 5;

struct GrFrustum {
    GrMatrix view;        // world to view
    GrMatrix projection;  // its third row gives the view depth over the far distance

    // In world space. What lies on a plane's positive side is outside.
    std::array<Plane, GR_FRUSTUM_PLANES> planes;
    // The eye, then the far corners left-bottom, right-bottom, right-top and left-top.
    std::array<Coord3f, 5> points;
    float fadeRange;               // from the centre of the near plane to that of the far one
    TArray<Plane> occluderPlanes;  // what an occluder hides lies on the negative side of all its planes

    // As drivers load them.
    GrMatrix4 viewMatrix;
    GrMatrix4 projectionMatrix;
    Coord3f eye;
    Coord4f depthRow;  // depthRow · (p, 1) is a world point's view depth over the far distance
};
