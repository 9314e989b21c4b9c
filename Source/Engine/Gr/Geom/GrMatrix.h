// The affine matrix of every transform: world, view, projection, texture and skinning. Its three rows of four
// hold the translation in the fourth column, and columns are multiplied from the right: (a * b) applies b
// first. The flags say what a matrix may hold, so that inverting and skinning can take cheap paths.
#pragma once

#include <cstdint>

#include "Base/Rtl/Coord.h"

enum EGrMatrixFlags : uint32_t {
    GR_MATRIX_ROTATION = 0x1,           // something off the diagonal
    GR_MATRIX_SCALE = 0x2,              // the square of a row's length is more than 0.01 away from 1
    GR_MATRIX_NON_UNIFORM_SCALE = 0x4,  // the rows' lengths differ; only together with GR_MATRIX_SCALE
    GR_MATRIX_SHEAR = 0x8,
    GR_MATRIX_ORTHOGRAPHIC = 0x10,  // an orthographic projection
};

// Plain data without a default value: an array of new ones is zero or anything, as the array says.
struct alignas(16) GrMatrix {
    float m[3][4];
    uint32_t flags;  // products take those of both factors and are not classified anew

    bool operator==(const GrMatrix&) const = default;

    Coord3f Point(const Coord3f& p) const {
        return {m[0][0] * p.x + m[0][1] * p.y + m[0][2] * p.z + m[0][3],
                m[1][0] * p.x + m[1][1] * p.y + m[1][2] * p.z + m[1][3],
                m[2][0] * p.x + m[2][1] * p.y + m[2][2] * p.z + m[2][3]};
    }
    // Without the translation.
    Coord3f Direction(const Coord3f& d) const {
        return {m[0][0] * d.x + m[0][1] * d.y + m[0][2] * d.z, m[1][0] * d.x + m[1][1] * d.y + m[1][2] * d.z,
                m[2][0] * d.x + m[2][1] * d.y + m[2][2] * d.z};
    }
    Coord3f GetTranslation() const { return {m[0][3], m[1][3], m[2][3]}; }
};

inline constexpr GrMatrix GR_MATRIX_IDENTITY = {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}}, 0};

GrMatrix operator*(const GrMatrix& a, const GrMatrix& b);

// A matrix from its rows, with the flags that fit the numbers.
GrMatrix GrMatrixFromRows(const Coord4f& row0, const Coord4f& row1, const Coord4f& row2);
// A texture matrix: u' = row · (u, v, 1), and v' likewise.
GrMatrix GrMatrixFromTexRows(const Coord3f& uRow, const Coord3f& vRow);

// Zero when the determinant is not above 1e-8, which is so for every mirror.
GrMatrix GrMatrixInvert(const GrMatrix& m);
// Only for a rotation with uniform scale; anything else is a caller's mistake.
GrMatrix GrMatrixInvertOrthogonal(const GrMatrix& m);
// Maps back what such a matrix mapped, without making the inverse.
Coord3f GrMatrixInversePoint(const GrMatrix& m, const Coord3f& point);
Coord3f GrMatrixInverseDirection(const GrMatrix& m, const Coord3f& direction);

// Moved by the vector along the matrix's own axes.
GrMatrix GrMatrixTranslateLocal(const GrMatrix& m, const Coord3f& v);
// At least the factor by which the matrix makes any vector longer.
float GrMatrixGetMaxScale(const GrMatrix& m);

enum EGrMatrixStrip : uint32_t {
    GR_MATRIX_STRIP_TRANSLATION = 0x1,
    GR_MATRIX_STRIP_ROTATION = 0x2,
    GR_MATRIX_STRIP_SCALE = 0x4,
};
GrMatrix GrMatrixStrip(const GrMatrix& m, uint32_t options);

// The frame of a ray: `origin` maps to 0, and a point's z is its distance along `direction`.
GrMatrix GrMatrixLookAlong(const Coord3f& origin, const Coord3f& direction, const Coord3f& up);
