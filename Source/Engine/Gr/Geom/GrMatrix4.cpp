#include "Engine/Gr/Geom/GrMatrix4.h"

#include "Base/Rtl/Assert.h"

constexpr float DETERMINANT4_MIN = 1e-8f;

GrMatrix4 operator*(const GrMatrix4& a, const GrMatrix4& b) {
    GrMatrix4 product;
    for (int row = 0; row < 4; ++row) {
        const float* r = a.m[row];
        for (int column = 0; column < 4; ++column)
            product.m[row][column] =
                r[0] * b.m[0][column] + r[1] * b.m[1][column] + r[2] * b.m[2][column] + r[3] * b.m[3][column];
    }
    return product;
}

GrMatrix4 GrMatrix4FromAffine(const GrMatrix& m) {
    GrMatrix4 result{};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4; ++column) result.m[column][row] = m.m[row][column];
    result.m[3][3] = 1;
    return result;
}

GrMatrix4 GrMatrix4FromProjection(const GrMatrix& projection) {
    if (projection.flags & GR_MATRIX_ORTHOGRAPHIC) return GrMatrix4FromAffine(projection);
    // The third row gives the depth over the far distance. Drivers want the depth itself as w.
    ASSERT(projection.m[2][2] != 0);
    const float scale = 1 / projection.m[2][2];
    GrMatrix4 result;
    for (int column = 0; column < 4; ++column) {
        const float depth = projection.m[2][column] * scale;
        result.m[column][0] = projection.m[0][column] * scale;
        result.m[column][1] = projection.m[1][column] * scale;
        result.m[column][2] = depth / (1 - GR_NEAR_DEPTH);
        result.m[column][3] = depth;
    }
    result.m[3][2] -= scale * GR_NEAR_DEPTH / (1 - GR_NEAR_DEPTH);
    return result;
}

GrMatrix4 GrMatrix4Invert(const GrMatrix4& matrix) {
    const auto& m = matrix.m;
    // The determinants of all pairs of columns in the upper and the lower two rows.
    constexpr int pairs[6][2] = {{0, 1}, {0, 2}, {0, 3}, {1, 2}, {1, 3}, {2, 3}};
    float upper[6], lower[6];
    for (int i = 0; i < 6; ++i) {
        const auto [a, b] = pairs[i];
        upper[i] = m[0][a] * m[1][b] - m[0][b] * m[1][a];
        lower[i] = m[2][a] * m[3][b] - m[2][b] * m[3][a];
    }
    const float determinant = upper[0] * lower[5] - upper[1] * lower[4] + upper[2] * lower[3] +
                              upper[3] * lower[2] - upper[4] * lower[1] + upper[5] * lower[0];
    GrMatrix4 inverse{};
    if (!(determinant > DETERMINANT4_MIN)) return inverse;
    const float s = 1 / determinant;
    const auto cofactors = [&](int row, const float* d, float sign) {
        return Coord4f{sign * (m[row][1] * d[5] - m[row][2] * d[4] + m[row][3] * d[3]) * s,
                       -sign * (m[row][0] * d[5] - m[row][2] * d[2] + m[row][3] * d[1]) * s,
                       sign * (m[row][0] * d[4] - m[row][1] * d[2] + m[row][3] * d[0]) * s,
                       -sign * (m[row][0] * d[3] - m[row][1] * d[1] + m[row][2] * d[0]) * s};
    };
    const Coord4f columns[4] = {cofactors(1, lower, 1), cofactors(0, lower, -1), cofactors(3, upper, 1),
                                cofactors(2, upper, -1)};
    for (int column = 0; column < 4; ++column) {
        inverse.m[0][column] = columns[column].x;
        inverse.m[1][column] = columns[column].y;
        inverse.m[2][column] = columns[column].z;
        inverse.m[3][column] = columns[column].w;
    }
    return inverse;
}
