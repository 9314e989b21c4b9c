// The five current transforms, each a stack. Code that draws sets them up, and models, lights and geosets
// take copies of what is current when they are told to. Operations multiply from the right, so the last one
// acts first. Begin with GrTransformIdentity, and balance what you push:
//
//     GrTransformIdentity(GR_TRANSFORM_PROJECTION);
//     GrTransformPerspectiveScreen(GR_TRANSFORM_PROJECTION, fovRadians, 1000, GR_PERSPECTIVE_VERTICAL);
//     GrTransformIdentity(GR_TRANSFORM_VIEW);
//     GrTransformLookAt(GR_TRANSFORM_VIEW, eye, target, {0, 0, -1});
//     GrModelSetCamera(model);
//
//     const CGrTransformScope scope(GR_TRANSFORM_WORLD);
//     GrTransformTranslate(GR_TRANSFORM_WORLD, position);
//     GrModelSetTransform(model, 0);
//
// The world's z axis points down, and its axes are left-handed. On the interactive thread.
#pragma once

#include <span>

#include "Base/Rtl/Handle.h"
#include "Engine/Gr/Geom/GrFrustum.h"

enum EGrTransform : uint8_t {
    GR_TRANSFORM_PROJECTION,
    GR_TRANSFORM_VIEW,  // world to view
    GR_TRANSFORM_WORLD,
    GR_TRANSFORM_TEXTURE,
    GR_TRANSFORM_TEX_PROJECTION,
    GR_TRANSFORMS,
};

// Stacks

void GrTransformPush(EGrTransform transform);
void GrTransformPop(EGrTransform transform, uint32_t count = 1);
// Returns to the matrix of the count-th push from the top and keeps that level pushed; 0 is a plain push. A
// walk over a skeleton calls it for each bone with the bone's step in depth. The base level counts as a push
// of the identity.
void GrTransformPopKeep(EGrTransform transform, uint32_t count);
// Pops, and makes the inverse of what was current, times what is restored, the current matrix.
void GrTransformPopInverse(EGrTransform transform);
class CGrTransformScope {
public:
    explicit CGrTransformScope(EGrTransform transform) : m_transform(transform) {
        GrTransformPush(transform);
    }
    ~CGrTransformScope() { GrTransformPop(m_transform); }
    CGrTransformScope(const CGrTransformScope&) = delete;
    CGrTransformScope& operator=(const CGrTransformScope&) = delete;

private:
    EGrTransform m_transform;
};

// Replaces what was done since the last push. GrTransformSet is not for projection and view.
void GrTransformIdentity(EGrTransform transform);
void GrTransformSet(EGrTransform transform, const GrMatrix& matrix);
// Valid until the level is popped or its matrix changes.
const GrMatrix& GrTransformGet(EGrTransform transform);

// Composition

void GrTransformMultiply(EGrTransform transform, const Coord4f& row0, const Coord4f& row1,
                         const Coord4f& row2);
void GrTransformTranslate(EGrTransform transform, const Coord3f& v);
// About a unit axis, and opposite to the usual matrix for axis and angle.
void GrTransformRotate(EGrTransform transform, float radians, const Coord3f& axis);
void GrTransformScale(EGrTransform transform, const Coord3f& scale);
void GrTransformScaleUniform(EGrTransform transform, float scale);
// p becomes scale · p + offset.
void GrTransformScaleAt(EGrTransform transform, const Coord3f& scale, const Coord3f& offset);
void GrTransformLookAt(EGrTransform transform, const Coord3f& eye, const Coord3f& target,
                       const Coord3f& unitUp);
// Turns geometry towards the viewer.
void GrTransformApplyInverseView(EGrTransform transform);
void GrTransformStrip(EGrTransform transform, uint32_t options);  // EGrMatrixStrip
// Maps one rectangle onto another. `inDepth` makes the shift grow with depth, which moves a projection on the
// screen. Rectangles are left, bottom, right, top.
void GrTransformMapRect(EGrTransform transform, const RectF& from, const RectF& to, Coord2f offset,
                        Coord2f scale, bool inDepth);

// Projections. `depth` is the far distance, and the near one is 1/1024 of it.

enum EGrPerspectiveType : uint8_t {
    GR_PERSPECTIVE_DIAGONAL,  // screens wider than 16:9 show more at the sides
    GR_PERSPECTIVE_HORIZONTAL,
    GR_PERSPECTIVE_VERTICAL,
};
// The window is `rect` at the far distance.
void GrTransformFrustum(EGrTransform transform, const RectF& rect, float depth);
void GrTransformOrthoRect(EGrTransform transform, const RectF& rect, float depth);
void GrTransformPerspective(EGrTransform transform, float fovRadians, float depth, float aspect,
                            EGrPerspectiveType type);
// With the aspect of the back buffer.
void GrTransformPerspectiveScreen(EGrTransform transform, float fovRadians, float depth,
                                  EGrPerspectiveType type);
float GrTransformConvertFov(float fovRadians, float aspect, EGrPerspectiveType from, EGrPerspectiveType to);
// Replaces projection and view by those for what lies flat on the screen: x and y are pixels of the back
// buffer from its lower left corner, and z goes from 0 to 1.
void GrTransformPixels();
// Tangents of half the horizontal and vertical field of view.
Coord2f GrTransformGetFovTangents();

// Points

void GrTransformPositions(EGrTransform transform, bool inverse, std::span<Coord3f> points);
void GrTransformDirections(EGrTransform transform, bool inverse, std::span<Coord3f> vectors);
// Through the projection alone, without the division by w.
void GrTransformProjectPoints(std::span<Coord4f> points);

// The camera that projection and view make now. It is a snapshot: changing them later makes another one.
// Models hold theirs (GrModelSetCamera).
class CGrCamera;
using HGrCamera = THandle<CGrCamera>;
HGrCamera GrCameraGet();
const GrFrustum& GrCameraGetFrustum(const HGrCamera& camera);
// Hides from the current camera what lies behind these quadrilaterals, four points each.
void GrCameraSetOccluders(std::span<const Coord3f> points);

// Between the world and a camera's picture, so that a click can be judged by the camera that drew the frame.
// On the screen x and y go from −1 to 1, with y up: 2 · x − 1 for the mouse's.
Coord2f GrTransformPointToScreen(const HGrCamera& camera, const Coord3f& point);
Coord3f GrTransformUnproject(const HGrCamera& camera, float x, float y, bool onFarPlane);
Coord3f GrTransformGetPickRay(const HGrCamera& camera, float x, float y);  // a unit vector
