#include "Engine/Gr/Geom/GrMatrix.h"

#include <algorithm>
#include <cmath>

#include "Base/Rtl/Math.h"

namespace {

constexpr float SCALE_TOLERANCE = 0.01f;  // of squared lengths
constexpr float DETERMINANT_MIN = 1e-8f;

Coord3f Row(const GrMatrix& m, int row) { return {m.m[row][0], m.m[row][1], m.m[row][2]}; }
Coord3f Column(const GrMatrix& m, int column) { return {m.m[0][column], m.m[1][column], m.m[2][column]}; }

void SetRow(GrMatrix& m, int row, const Coord3f& v) {
    m.m[row][0] = v.x, m.m[row][1] = v.y, m.m[row][2] = v.z;
}

uint32_t Classify(bool hasRotation, float length0, float length1, float length2) {
    const auto differ = [](float a, float b) { return std::fabs(a - b) > SCALE_TOLERANCE; };
    uint32_t flags = hasRotation * GR_MATRIX_ROTATION;
    if (differ(length0, 1) || differ(length1, 1) || differ(length2, 1)) {
        flags |= GR_MATRIX_SCALE;
        if (differ(length0, length1) || differ(length0, length2)) flags |= GR_MATRIX_NON_UNIFORM_SCALE;
    }
    return flags;
}

// At least the largest eigenvalue of the matrix of all products of three vectors; exact when they are at
// right angles.
float EigenvalueBound(const Coord3f& a, const Coord3f& b, const Coord3f& c) {
    const float ab = std::fabs(MathDot(a, b)), ac = std::fabs(MathDot(a, c)), bc = std::fabs(MathDot(b, c));
    return std::max({MathLengthSq(a) + ab + ac, MathLengthSq(b) + ab + bc, MathLengthSq(c) + ac + bc});
}

}  // namespace

GrMatrix operator*(const GrMatrix& a, const GrMatrix& b) {
    GrMatrix product;
    for (int row = 0; row < 3; ++row) {
        const float* r = a.m[row];
        for (int column = 0; column < 4; ++column)
            product.m[row][column] = r[0] * b.m[0][column] + r[1] * b.m[1][column] + r[2] * b.m[2][column];
        product.m[row][3] += r[3];
    }
    product.flags = a.flags | b.flags;
    return product;
}

GrMatrix GrMatrixFromRows(const Coord4f& row0, const Coord4f& row1, const Coord4f& row2) {
    GrMatrix m = {{{row0.x, row0.y, row0.z, row0.w},
                   {row1.x, row1.y, row1.z, row1.w},
                   {row2.x, row2.y, row2.z, row2.w}},
                  0};
    const bool hasRotation =
        row0.y != 0 || row0.z != 0 || row1.x != 0 || row1.z != 0 || row2.x != 0 || row2.y != 0;
    const Coord3f r0 = Row(m, 0), r1 = Row(m, 1), r2 = Row(m, 2);
    m.flags = Classify(hasRotation, MathLengthSq(r0), MathLengthSq(r1), MathLengthSq(r2));
    return m;
}

GrMatrix GrMatrixFromTexRows(const Coord3f& u, const Coord3f& v) {
    GrMatrix m = {{{u.x, u.y, 0, u.z}, {v.x, v.y, 0, v.z}, {0, 0, 1, 0}}, 0};
    const float length0 = u.x * u.x + u.y * u.y, length1 = v.x * v.x + v.y * v.y;
    m.flags = Classify(u.y != 0 || v.x != 0, length0, length1, length0);
    return m;
}

GrMatrix GrMatrixInvert(const GrMatrix& m) {
    const Coord3f r0 = Row(m, 0), r1 = Row(m, 1), r2 = Row(m, 2);
    const Coord3f c0 = MathCross(r1, r2), c1 = MathCross(r2, r0), c2 = MathCross(r0, r1);
    const float determinant = MathDot(r0, c0);
    GrMatrix inverse = {{}, m.flags};
    if (!(determinant > DETERMINANT_MIN)) return inverse;
    const float scale = 1 / determinant;
    const Coord3f columns[3] = {c0 * scale, c1 * scale, c2 * scale};
    for (int column = 0; column < 3; ++column) {
        inverse.m[0][column] = columns[column].x;
        inverse.m[1][column] = columns[column].y;
        inverse.m[2][column] = columns[column].z;
    }
    const Coord3f moved = inverse.Direction(m.GetTranslation());
    inverse.m[0][3] = -moved.x, inverse.m[1][3] = -moved.y, inverse.m[2][3] = -moved.z;
    return inverse;
}

GrMatrix GrMatrixInvertOrthogonal(const GrMatrix& m) {
    ASSERT(!(m.flags & (GR_MATRIX_NON_UNIFORM_SCALE | GR_MATRIX_SHEAR)));
    const Coord3f r0 = Row(m, 0);
    const float scale = 1 / MathLengthSq(r0);
    GrMatrix inverse;
    inverse.flags = m.flags;
    for (int row = 0; row < 3; ++row) {
        const Coord3f column = Column(m, row) * scale;
        SetRow(inverse, row, column);
        inverse.m[row][3] = -MathDot(column, m.GetTranslation());
    }
    return inverse;
}

Coord3f GrMatrixInversePoint(const GrMatrix& m, const Coord3f& point) {
    return GrMatrixInverseDirection(m, point - m.GetTranslation());
}

Coord3f GrMatrixInverseDirection(const GrMatrix& m, const Coord3f& direction) {
    ASSERT(!(m.flags & (GR_MATRIX_NON_UNIFORM_SCALE | GR_MATRIX_SHEAR)));
    const Coord3f r0 = Row(m, 0);
    const float scale = 1 / MathLengthSq(r0);
    return Coord3f{MathDot(Column(m, 0), direction), MathDot(Column(m, 1), direction),
                   MathDot(Column(m, 2), direction)} *
           scale;
}

GrMatrix GrMatrixTranslateLocal(const GrMatrix& m, const Coord3f& v) {
    GrMatrix moved = m;
    const Coord3f translation = m.Point(v);
    moved.m[0][3] = translation.x, moved.m[1][3] = translation.y, moved.m[2][3] = translation.z;
    return moved;
}

float GrMatrixGetMaxScale(const GrMatrix& m) {
    if (!m.flags) return 1;
    // Rows stand at right angles when the scale was applied last, columns when it was first.
    return std::sqrt(std::min(EigenvalueBound(Row(m, 0), Row(m, 1), Row(m, 2)),
                              EigenvalueBound(Column(m, 0), Column(m, 1), Column(m, 2))));
}

GrMatrix GrMatrixStrip(const GrMatrix& matrix, uint32_t options) {
    GrMatrix m = matrix;
    const bool keepsScale = !(options & GR_MATRIX_STRIP_SCALE);
    for (int row = 0; row < 3; ++row) {
        const Coord3f r = Row(m, row);
        const float length = MathLength(r);
        if (options & GR_MATRIX_STRIP_ROTATION) {
            SetRow(m, row, {0, 0, 0});
            m.m[row][row] = keepsScale ? length : 1;
        } else if (!keepsScale && length > 0) {
            SetRow(m, row, r * (1 / length));
        }
        if (options & GR_MATRIX_STRIP_TRANSLATION) m.m[row][3] = 0;
    }
    if (options & GR_MATRIX_STRIP_ROTATION) m.flags &= ~GR_MATRIX_ROTATION;
    if (!keepsScale) m.flags &= ~(GR_MATRIX_SCALE | GR_MATRIX_NON_UNIFORM_SCALE);
    return m;
}

GrMatrix GrMatrixLookAlong(const Coord3f& origin, const Coord3f& direction, const Coord3f& up) {
    const Coord3f right = MathNormalize(MathCross(up, direction));
    const Coord3f above = MathNormalize(MathCross(direction, right));
    GrMatrix m;
    m.flags = GR_MATRIX_ROTATION;
    const Coord3f rows[3] = {right, above, direction};
    for (int row = 0; row < 3; ++row) {
        SetRow(m, row, rows[row]);
        m.m[row][3] = -MathDot(rows[row], origin);
    }
    return m;
}
