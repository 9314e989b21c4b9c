// The form in which drivers and full-screen programs take matrices: 4 × 4 with rows multiplied from the left,
// so that (a * b) applies a first.
#pragma once

#include "Engine/Gr/Geom/GrMatrix.h"

struct alignas(16) GrMatrix4 {
    float m[4][4];

    bool operator==(const GrMatrix4&) const = default;
};

GrMatrix4 operator*(const GrMatrix4& a, const GrMatrix4& b);

constexpr float GR_NEAR_DEPTH = 1.0f / 1024;  // where the near plane lies, of the far distance

GrMatrix4 GrMatrix4FromAffine(const GrMatrix& m);
// Takes a projection from the transform stacks: a perspective one gives 0 at the near plane and 1 at the far
// distance, an orthographic one the part of the far distance, with w = 1.
GrMatrix4 GrMatrix4FromProjection(const GrMatrix& projection);

// Zero when the determinant is not above 1e-8.
GrMatrix4 GrMatrix4Invert(const GrMatrix4& m);
