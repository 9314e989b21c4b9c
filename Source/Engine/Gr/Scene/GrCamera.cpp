#include "Engine/Gr/Device/IGrDevice.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Gr/Scene/IGrTransform.h"

namespace {

struct MemoryFree {
    void operator()(void* memory) const { ::operator delete(memory); }
};

// Cameras come and go with every frame, so their memory is kept.
TArray<std::unique_ptr<void, MemoryFree>> s_spareMemory;
TArray<TArray<Plane>> s_spareOccluders;

Plane Negated(const Plane& plane) { return {-plane.normal, -plane.d}; }

}  // namespace

class CGrCamera final : public CGrIdObject {
public:
    CGrCamera() : CGrIdObject(DDI_ID_CAMERA) {
        if (!s_spareOccluders.IsEmpty()) frustum.occluderPlanes = s_spareOccluders.Pop();
    }
    ~CGrCamera() override {
        frustum.occluderPlanes.Clear();
        s_spareOccluders.Add(std::move(frustum.occluderPlanes));
    }

    static void* operator new(size_t size) {
        return s_spareMemory.IsEmpty() ? ::operator new(size) : s_spareMemory.Pop().release();
    }
    static void operator delete(void* memory) { s_spareMemory.Emplace(memory); }

    bool IsOrthographic() const { return frustum.projection.flags & GR_MATRIX_ORTHOGRAPHIC; }
    // From a point as the projection gives it, x and y times the depth, back into the world.
    Coord3f Unproject(const Coord3f& projected) const {
        return GrMatrixInversePoint(frustum.view, projectionInverse.Point(projected));
    }

    GrFrustum frustum;
    GrMatrix projectionInverse;
};

namespace {

HGrCamera s_current;

void FreeAll(uint32_t) {
    s_current = nullptr;
    s_spareMemory.Free();
    s_spareOccluders.Free();
}

void Fill(CGrCamera& camera) {
    camera.projectionInverse = IGrTransformGetProjectionInverse();
    GrFrustum& frustum = camera.frustum;
    frustum.view = GrTransformGet(GR_TRANSFORM_VIEW);
    frustum.projection = GrTransformGet(GR_TRANSFORM_PROJECTION);
    const Coord3f corners[4] = {{-1, -1, 1}, {1, -1, 1}, {1, 1, 1}, {-1, 1, 1}};
    auto& points = frustum.points;
    points[0] = camera.Unproject({0, 0, 0});
    for (size_t i = 0; i < 4; ++i) points[i + 1] = camera.Unproject(corners[i]);

    auto& planes = frustum.planes;
    if (camera.IsOrthographic()) {
        Coord3f near[4];
        for (size_t i = 0; i < 4; ++i) near[i] = camera.Unproject({corners[i].x, corners[i].y, 0});
        planes = {MathPlaneFromPoints(points[1], points[4], near[3]),
                  MathPlaneFromPoints(points[2], points[1], near[0]),
                  MathPlaneFromPoints(points[3], points[2], near[1]),
                  MathPlaneFromPoints(points[4], points[3], near[2]),
                  MathPlaneFromPoints(points[3], points[4], points[1])};
    } else {
        planes = {MathPlaneFromPoints(points[1], points[4], points[0]),
                  MathPlaneFromPoints(points[2], points[1], points[0]),
                  MathPlaneFromPoints(points[3], points[2], points[0]),
                  MathPlaneFromPoints(points[4], points[3], points[0]),
                  MathPlaneFromPoints(points[1], points[2], points[3])};
    }
    const Coord3f farCenter = (points[1] + points[2] + points[3] + points[4]) * 0.25f;
    frustum.fadeRange = MathLength(farCenter - camera.Unproject({0, 0, GR_NEAR_DEPTH}));

    frustum.viewMatrix = GrMatrix4FromAffine(frustum.view);
    frustum.projectionMatrix = GrMatrix4FromProjection(frustum.projection);
    frustum.eye = GrMatrixInversePoint(frustum.view, {0, 0, 0});
    const GrMatrix both = frustum.projection * frustum.view;
    frustum.depthRow = {both.m[2][0], both.m[2][1], both.m[2][2], both.m[2][3]};
}

}  // namespace

void IGrCameraDrop() { s_current = nullptr; }
uint32_t IGrCameraGetId(const HGrCamera& camera) { return HandleGetObject(camera)->GetId(); }

HGrCamera GrCameraGet() {
    if (!s_current) {
        IGrDeviceRegisterStep(GR_STEP_LAST_DEVICE_CAMERAS, FreeAll);
        s_current = HandleCreate<CGrCamera>();
        Fill(*HandleGetObject(s_current));
    }
    return s_current;
}

const GrFrustum& GrCameraGetFrustum(const HGrCamera& camera) {
    ASSERT(camera && "GrModelSetCamera comes before drawing");
    return HandleGetObject(camera)->frustum;
}

void GrCameraSetOccluders(std::span<const Coord3f> points) {
    ASSERT(points.size() % 4 == 0);
    GrFrustum& frustum = HandleGetObject(GrCameraGet())->frustum;
    frustum.occluderPlanes.Clear();
    frustum.occluderPlanes.Reserve(points.size() / 4 * GR_PLANES_PER_OCCLUDER);
    for (; !points.empty(); points = points.subspan(4)) {
        // What is hidden lies behind the quadrilateral, and between the planes from the eye through its
        // edges.
        const Plane quad = MathPlaneFromPoints(points[0], points[1], points[2]);
        const bool isFlipped = MathDot(quad.normal, frustum.eye - points[0]) < 0;
        frustum.occluderPlanes.Add(isFlipped ? Negated(quad) : quad);
        for (size_t k = 0; k < 4; ++k) {
            const Plane edge = MathPlaneFromPoints(frustum.eye, points[k], points[(k + 1) % 4]);
            frustum.occluderPlanes.Add(isFlipped ? Negated(edge) : edge);
        }
    }
}

Coord2f GrTransformPointToScreen(const HGrCamera& camera, const Coord3f& point) {
    const CGrCamera& object = *HandleGetObject(camera);
    const Coord3f projected = object.frustum.projection.Point(object.frustum.view.Point(point));
    const float w = object.IsOrthographic() ? 1 : projected.z;
    return {projected.x / w, projected.y / w};
}

Coord3f GrTransformUnproject(const HGrCamera& camera, float x, float y, bool onFarPlane) {
    const CGrCamera& object = *HandleGetObject(camera);
    const float depth = onFarPlane ? 1 : GR_NEAR_DEPTH;
    const float spread = object.IsOrthographic() ? 1 : depth;
    return object.Unproject({x * spread, y * spread, depth});
}

Coord3f GrTransformGetPickRay(const HGrCamera& camera, float x, float y) {
    const CGrCamera& object = *HandleGetObject(camera);
    const Coord3f inView =
        object.IsOrthographic() ? Coord3f{0, 0, 1} : object.projectionInverse.Direction({x, y, 1});
    return MathNormalize(GrMatrixInverseDirection(object.frustum.view, inView));
}
