// A smooth curve through structs that contain only floats. The first float must increase from one struct to
// the next. It is a monotone cubic spline: it never overshoots, and values that are equal in two neighbours
// stay constant in between.
//
//     struct Girth { float height, radius; };
//     const float radius = CurveAt<Girth>({{0, 3}, {10, 5}, {14, 2}}, 12).radius;
#pragma once

#include <algorithm>
#include <array>
#include <bit>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

enum ECurveEnds { CURVE_STRAIGHT, CURVE_EASED };

// Outside the range, returns the first or the last key.
template <class T>
T CurveAt(std::span<const T> keys, float at, ECurveEnds ends = CURVE_STRAIGHT) {
    using Floats = std::array<float, sizeof(T) / sizeof(float)>;
    const auto key = [&](size_t i) { return std::bit_cast<Floats>(keys[i]); };
    if (at <= key(0)[0]) return keys[0];
    size_t next = 1;
    while (next < keys.size() && key(next)[0] < at) ++next;
    if (next == keys.size()) return keys.back();

    const Floats before = key(next - 1 - (next > 1)), from = key(next - 1), to = key(next),
                 after = key(next + (next + 1 < keys.size()));
    const float span = to[0] - from[0], t = (at - from[0]) / span;
    Floats result = {at};
    for (size_t i = 1; i < result.size(); ++i) {
        const float way = to[i] - from[i];
        const auto tangent = [&](const Floats& a, const Floats& b) {
            if (a[0] == b[0]) return ends == CURVE_EASED ? 0 : way;
            const float beside = (b[i] - a[i]) / (b[0] - a[0]) * span;
            return beside * way > 0 ? 2 * beside * way / (beside + way) : 0;
        };
        const float start = tangent(before, from), end = tangent(to, after);
        result[i] = from[i] + (start + (3 * way - 2 * start - end + (start + end - 2 * way) * t) * t) * t;
    }
    return std::bit_cast<T>(result);
}

template <class T>
T CurveAt(const TArray<T>& keys, float at, ECurveEnds ends = CURVE_STRAIGHT) {
    return CurveAt(std::span<const T>(keys), at, ends);
}

// The y of a curve for an x.
inline float CurveValue(const TArray<Coord2f>& keys, float x) { return CurveAt(keys, x).y; }
// Without allocation, since finishes call it for every texel.
inline float CurveValue(std::initializer_list<Coord2f> keys, float x) {
    return CurveAt(std::span(keys.begin(), keys.size()), x).y;
}
