// Rotations as models store them: quaternions x, y, z, w. The operations stand in a fixed order, so that
// poses are the same on every machine.
#pragma once

#include <cmath>

#include "Base/Rtl/Float4.h"
#include "Engine/Gr/Geom/GrMatrix.h"

constexpr Coord4f QUAT_IDENTITY = {0, 0, 0, 1};

// Along the shorter arc.
inline Coord4f QuatNlerp(const Coord4f& from, const Coord4f& to, float fraction) {
    const auto sum = [](Float4 v) { return v[0] + v[1] + v[2] + v[3]; };
    const Float4 a = Load4(&from.x), b = Load4(&to.x);
    const Float4 r = a * (1 - fraction) + b * (sum(a * b) < 0 ? -fraction : fraction);
    const float w = sum(r * r);
    // Near 1, a single Newton step from (3 − w) / 2 is as good as the root.
    const float scale =
        w >= 0.9f && w <= 1.1f ? (3 - w) * (12 - w * ((3 - w) * (3 - w))) * 0.0625f : 1 / std::sqrt(w);
    Coord4f result;
    Store4(&result.x, r * scale);
    return result;
}

inline GrMatrix QuatToMatrix(const Coord4f& q, const Coord3f& translation) {
    const auto [x, y, z, w] = q;
    return {{{1 - 2 * (y * y + z * z), 2 * (x * y + z * w), 2 * (x * z - y * w), translation.x},
             {2 * (x * y - z * w), 1 - 2 * (x * x + z * z), 2 * (y * z + x * w), translation.y},
             {2 * (x * z + y * w), 2 * (y * z - x * w), 1 - 2 * (x * x + y * y), translation.z}},
            GR_MATRIX_ROTATION};
}

inline GrMatrix QuatNlerpMatrix(const Coord4f& from, const Coord4f& to, float fraction) {
    return QuatToMatrix(QuatNlerp(from, to, fraction), {0, 0, 0});
}
