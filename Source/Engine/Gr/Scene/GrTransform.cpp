#include "Engine/Gr/Scene/GrTransform.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/IGrTransform.h"

namespace {

constexpr uint32_t PUSH_COUNT = 128;  // more are pushes that nobody pops
constexpr float WIDE_ASPECT = 16.0f / 9;

struct Level {
    GrMatrix matrix = GR_MATRIX_IDENTITY;
    GrMatrix inverse = GR_MATRIX_IDENTITY;  // kept for the projection only
};

// A push copies the level, so what an outer one holds never changes.
struct Stack {
    std::array<Level, PUSH_COUNT> levels;
    uint32_t pushIndex = 0;

    Level& Top() { return levels[pushIndex]; }
};
std::array<Stack, GR_TRANSFORMS> s_stacks;

// The stack whose matrix is about to change.
Stack& Change(EGrTransform transform) {
    ASSERT(transform < GR_TRANSFORMS);
    if (transform <= GR_TRANSFORM_VIEW) IGrCameraDrop();
    return s_stacks[transform];
}

void Apply(EGrTransform transform, const GrMatrix& operation, const GrMatrix& inverse) {
    Level& top = Change(transform).Top();
    top.matrix = top.matrix * operation;
    if (transform == GR_TRANSFORM_PROJECTION) top.inverse = inverse * top.inverse;
}

GrMatrix Rows(const Coord4f& row0, const Coord4f& row1, const Coord4f& row2, uint32_t flags) {
    return {{{row0.x, row0.y, row0.z, row0.w},
             {row1.x, row1.y, row1.z, row1.w},
             {row2.x, row2.y, row2.z, row2.w}},
            flags};
}

GrMatrix TransposedRotation(const GrMatrix& m) {
    return Rows({m.m[0][0], m.m[1][0], m.m[2][0], 0}, {m.m[0][1], m.m[1][1], m.m[2][1], 0},
                {m.m[0][2], m.m[1][2], m.m[2][2], 0}, m.flags);
}

bool IsPositive(const Coord3f& scale) { return scale.x > 0 && scale.y > 0 && scale.z > 0; }

GrMatrix Inverse(const GrMatrix& m) {
    return m.flags & (GR_MATRIX_NON_UNIFORM_SCALE | GR_MATRIX_SHEAR) ? GrMatrixInvert(m)
                                                                     : GrMatrixInvertOrthogonal(m);
}

// 1 × 1 before there is a mode.
Coord2f GetScreenDims() {
    const auto width = static_cast<float>(GrDeviceGetMetric(GR_METRIC_WIDTH));
    const auto height = static_cast<float>(GrDeviceGetMetric(GR_METRIC_HEIGHT));
    return width > 0 && height > 0 ? Coord2f{width, height} : Coord2f{1, 1};
}

void ApplyScale(EGrTransform transform, const Coord3f& scale, const Coord3f& offset) {
    ASSERT(transform != GR_TRANSFORM_VIEW);
    const auto [x, y, z] = scale;
    const bool isUniform = (x - y) * (x - y) + (y - z) * (y - z) < 0.0001f;
    const uint32_t flags = isUniform ? GR_MATRIX_SCALE : GR_MATRIX_SCALE | GR_MATRIX_NON_UNIFORM_SCALE;
    Apply(transform, Rows({x, 0, 0, offset.x}, {0, y, 0, offset.y}, {0, 0, z, offset.z}, flags),
          Rows({1 / x, 0, 0, -offset.x / x}, {0, 1 / y, 0, -offset.y / y}, {0, 0, 1 / z, -offset.z / z},
               flags));
}

}  // namespace

void GrTransformPush(EGrTransform transform) { GrTransformPopKeep(transform, 0); }

void GrTransformPop(EGrTransform transform, uint32_t popCount) {
    Stack& stack = Change(transform);
    ASSERT(popCount);
    ASSERT(stack.pushIndex >= popCount);
    stack.pushIndex -= popCount;
}

void GrTransformPopKeep(EGrTransform transform, uint32_t popCount) {
    Stack& stack = Change(transform);
    ASSERT(stack.pushIndex + 1 >= popCount);
    ASSERT(stack.pushIndex + 1 - popCount != PUSH_COUNT);
    stack.pushIndex += 1 - popCount;
    stack.Top() = stack.pushIndex ? stack.levels[stack.pushIndex - 1] : Level{};
}

void GrTransformPopInverse(EGrTransform transform) {
    Stack& stack = Change(transform);
    ASSERT(stack.pushIndex);
    const Level inner = stack.Top();
    --stack.pushIndex;
    Level& outer = stack.Top();
    const bool isProjection = transform == GR_TRANSFORM_PROJECTION;
    outer.matrix = (isProjection ? inner.inverse : Inverse(inner.matrix)) * outer.matrix;
    if (isProjection) outer.inverse = outer.inverse * inner.matrix;
}

void GrTransformIdentity(EGrTransform transform) { Change(transform).Top() = {}; }

void GrTransformSet(EGrTransform transform, const GrMatrix& matrix) {
    ASSERT(transform > GR_TRANSFORM_VIEW);
    Change(transform).Top().matrix = matrix;
}

const GrMatrix& GrTransformGet(EGrTransform transform) {
    ASSERT(transform < GR_TRANSFORMS);
    return s_stacks[transform].Top().matrix;
}

void GrTransformMultiply(EGrTransform transform, const Coord4f& row0, const Coord4f& row1,
                         const Coord4f& row2) {
    const GrMatrix operation = Rows(row0, row1, row2, GR_MATRIX_ROTATION);
    Apply(transform, operation, transform == GR_TRANSFORM_PROJECTION ? GrMatrixInvert(operation) : operation);
}

void GrTransformTranslate(EGrTransform transform, const Coord3f& v) {
    const auto moved = [](const Coord3f& t) {
        return Rows({1, 0, 0, t.x}, {0, 1, 0, t.y}, {0, 0, 1, t.z}, 0);
    };
    Apply(transform, moved(v), moved(-v));
}

void GrTransformRotate(EGrTransform transform, float radians, const Coord3f& axis) {
    ASSERT(std::fabs(MathLengthSq(axis) - 1.0f) < 0.02f);
    const auto [x, y, z] = axis;
    const float cs = std::cos(radians), sn = std::sin(radians), k = 1 - cs;
    const GrMatrix turn =
        Rows({cs + x * x * k, x * y * k + z * sn, x * z * k - y * sn, 0},
             {x * y * k - z * sn, cs + y * y * k, y * z * k + x * sn, 0},
             {x * z * k + y * sn, y * z * k - x * sn, cs + z * z * k, 0}, GR_MATRIX_ROTATION);
    Apply(transform, turn, TransposedRotation(turn));
}

void GrTransformScale(EGrTransform transform, const Coord3f& scale) {
    // A projected texture may be mirrored here alone.
    ASSERT(transform == GR_TRANSFORM_TEX_PROJECTION || transform == GR_TRANSFORM_TEXTURE ||
           IsPositive(scale));
    ApplyScale(transform, scale, {0, 0, 0});
}

void GrTransformScaleUniform(EGrTransform transform, float scale) {
    ASSERT(transform == GR_TRANSFORM_TEXTURE || scale < 10000.0f);
    GrTransformScaleAt(transform, {scale, scale, scale}, {0, 0, 0});
}

void GrTransformScaleAt(EGrTransform transform, const Coord3f& scale, const Coord3f& offset) {
    ASSERT(transform == GR_TRANSFORM_TEXTURE || IsPositive(scale));
    ApplyScale(transform, scale, offset);
}

void GrTransformLookAt(EGrTransform transform, const Coord3f& eye, const Coord3f& target, const Coord3f& up) {
    ASSERT(std::fabs(MathLength(up) - 1.0f) < 0.01f);
    const Coord3f f = MathNormalize(target - eye), s = MathNormalize(MathCross(up, f)),
                  u = MathNormalize(MathCross(f, s));
    Apply(transform,
          Rows({s.x, s.y, s.z, -MathDot(s, eye)}, {u.x, u.y, u.z, -MathDot(u, eye)},
               {f.x, f.y, f.z, -MathDot(f, eye)}, GR_MATRIX_ROTATION),
          Rows({s.x, u.x, f.x, eye.x}, {s.y, u.y, f.y, eye.y}, {s.z, u.z, f.z, eye.z}, GR_MATRIX_ROTATION));
}

void GrTransformApplyInverseView(EGrTransform transform) {
    const GrMatrix view = GrTransformGet(GR_TRANSFORM_VIEW);
    Apply(transform, GrMatrixInvertOrthogonal(view), view);
}

void GrTransformStrip(EGrTransform transform, uint32_t options) {
    Level& top = Change(transform).Top();
    top.matrix = GrMatrixStrip(top.matrix, options);
    if (transform == GR_TRANSFORM_PROJECTION) top.inverse = GrMatrixInvert(top.matrix);
}

void GrTransformMapRect(EGrTransform transform, const RectF& from, const RectF& to, Coord2f offset,
                        Coord2f scale, bool inDepth) {
    ASSERT(transform != GR_TRANSFORM_VIEW);
    const float x = scale.x * to.Width() / from.Width(), y = scale.y * to.Height() / from.Height();
    const float tx = offset.x + ((to.x0 + to.x1) - (from.x0 + from.x1)) * 0.5f;
    const float ty = offset.y + ((to.y0 + to.y1) - (from.y0 + from.y1)) * 0.5f;
    uint32_t flags = x == 1 && y == 1 ? 0
                     : x == y         ? GR_MATRIX_SCALE
                                      : GR_MATRIX_SCALE | GR_MATRIX_NON_UNIFORM_SCALE;
    if (inDepth && (tx != 0 || ty != 0)) flags |= GR_MATRIX_SHEAR;
    const auto rows = [&](float sx, float sy, float mx, float my) {
        return inDepth ? Rows({sx, 0, mx, 0}, {0, sy, my, 0}, {0, 0, 1, 0}, flags)
                       : Rows({sx, 0, 0, mx}, {0, sy, 0, my}, {0, 0, 1, 0}, flags);
    };
    Apply(transform, rows(x, y, tx, ty), rows(1 / x, 1 / y, -tx / x, -ty / y));
}

void GrTransformFrustum(EGrTransform transform, const RectF& rect, float depth) {
    ASSERT(transform != GR_TRANSFORM_VIEW);
    const auto [l, b, r, t] = rect;
    uint32_t flags = GR_MATRIX_SCALE | GR_MATRIX_NON_UNIFORM_SCALE;
    if (l + r != 0 || b + t != 0) flags |= GR_MATRIX_SHEAR;
    Apply(transform,
          Rows({2 / (r - l), 0, -(l + r) / (depth * (r - l)), 0},
               {0, 2 / (t - b), -(b + t) / (depth * (t - b)), 0}, {0, 0, 1 / depth, 0}, flags),
          Rows({(r - l) / 2, 0, (l + r) / 2, 0}, {0, (t - b) / 2, (b + t) / 2, 0}, {0, 0, depth, 0}, flags));
}

void GrTransformOrthoRect(EGrTransform transform, const RectF& rect, float depth) {
    const auto [l, b, r, t] = rect;
    constexpr uint32_t flags = GR_MATRIX_ORTHOGRAPHIC | GR_MATRIX_SCALE | GR_MATRIX_NON_UNIFORM_SCALE;
    Apply(transform,
          Rows({2 / (r - l), 0, 0, -(l + r) / (r - l)}, {0, 2 / (t - b), 0, -(t + b) / (t - b)},
               {0, 0, 1 / depth, 0}, flags),
          Rows({(r - l) / 2, 0, 0, (l + r) / 2}, {0, (t - b) / 2, 0, (t + b) / 2}, {0, 0, depth, 0}, flags));
}

void GrTransformPerspective(EGrTransform transform, float fovRadians, float depth, float aspect,
                            EGrPerspectiveType type) {
    const float reach = depth * std::tan(fovRadians * 0.5f);
    float x = 0, y = 0;
    switch (type) {
        case GR_PERSPECTIVE_DIAGONAL: {
            const float a = std::min(aspect, WIDE_ASPECT);
            y = reach / std::sqrt(a * a + 1);
            x = y * aspect;
            break;
        }
        case GR_PERSPECTIVE_HORIZONTAL: x = reach, y = x / aspect; break;
        case GR_PERSPECTIVE_VERTICAL: y = reach, x = y * aspect; break;
        default: ASSERT_NO_CASE(type);
    }
    GrTransformFrustum(transform, {-x, -y, x, y}, depth);
}

void GrTransformPerspectiveScreen(EGrTransform transform, float fovRadians, float depth,
                                  EGrPerspectiveType type) {
    const auto [width, height] = GetScreenDims();
    GrTransformPerspective(transform, fovRadians, depth, width / height, type);
}

void GrTransformPixels() {
    const auto [width, height] = GetScreenDims();
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {0, 0, width, height}, 1);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
}

float GrTransformConvertFov(float fovRadians, float aspect, EGrPerspectiveType from, EGrPerspectiveType to) {
    if (from == to) return fovRadians;
    // Half the window's extent in the direction that each type measures.
    const float extents[] = {std::sqrt(aspect * aspect + 1), aspect, 1};
    return 2 * std::atan2(extents[to], extents[from] / std::tan(fovRadians * 0.5f));
}

Coord2f GrTransformGetFovTangents() {
    const GrMatrix& p = GrTransformGet(GR_TRANSFORM_PROJECTION);
    return {p.m[2][2] / p.m[0][0], p.m[2][2] / p.m[1][1]};
}

void GrTransformPositions(EGrTransform transform, bool inverse, std::span<Coord3f> points) {
    const GrMatrix& m = GrTransformGet(transform);
    const GrMatrix& projectionInverse = s_stacks[GR_TRANSFORM_PROJECTION].Top().inverse;
    for (Coord3f& p : points)
        p = !inverse                               ? m.Point(p)
            : transform == GR_TRANSFORM_PROJECTION ? projectionInverse.Point(p)
                                                   : GrMatrixInversePoint(m, p);
}

void GrTransformDirections(EGrTransform transform, bool inverse, std::span<Coord3f> vectors) {
    const GrMatrix& m = GrTransformGet(transform);
    const GrMatrix& projectionInverse = s_stacks[GR_TRANSFORM_PROJECTION].Top().inverse;
    for (Coord3f& v : vectors)
        v = !inverse                               ? m.Direction(v)
            : transform == GR_TRANSFORM_PROJECTION ? projectionInverse.Direction(v)
                                                   : GrMatrixInverseDirection(m, v);
}

void GrTransformProjectPoints(std::span<Coord4f> points) {
    const GrMatrix4 matrix = GrMatrix4FromProjection(GrTransformGet(GR_TRANSFORM_PROJECTION));
    const auto& m = matrix.m;
    for (Coord4f& p : points) {
        const auto column = [&](int c) {
            return p.x * m[0][c] + p.y * m[1][c] + p.z * m[2][c] + p.w * m[3][c];
        };
        p = {column(0), column(1), column(2), column(3)};
    }
}

const GrMatrix& IGrTransformGetProjectionInverse() { return s_stacks[GR_TRANSFORM_PROJECTION].Top().inverse; }
