// The few matrices that placing and posing are made of.
#pragma once

#include <cmath>

#include "Engine/Gr/Geom/GrMatrix.h"

inline GrMatrix ModelMatrixAt(const Coord3f& p) {
    return {{{1, 0, 0, p.x}, {0, 1, 0, p.y}, {0, 0, 1, p.z}}, 0};
}

// Along the matrix's own axes. A factor may be 0, which is how files hide a part.
inline GrMatrix ModelMatrixScale(GrMatrix m, const Coord3f& scale) {
    for (auto& row : m.m) row[0] *= scale.x, row[1] *= scale.y, row[2] *= scale.z;
    const bool isUniform = std::abs(scale.x - scale.y) + std::abs(scale.y - scale.z) < 0.01f;
    m.flags |= isUniform ? GR_MATRIX_SCALE : GR_MATRIX_SCALE | GR_MATRIX_NON_UNIFORM_SCALE;
    return m;
}
inline GrMatrix ModelMatrixScale(const GrMatrix& m, float scale) {
    return scale == 1 ? m : ModelMatrixScale(m, {scale, scale, scale});
}

// Turns the square from −1 to 1, with y up, into texture coordinates.
inline constexpr GrMatrix MODEL_TEX_PROJECTION = {{{0.5f, 0, 0, 0.5f}, {0, -0.5f, 0, 0.5f}, {0, 0, 1, 0}},
                                                  GR_MATRIX_SCALE | GR_MATRIX_NON_UNIFORM_SCALE};
