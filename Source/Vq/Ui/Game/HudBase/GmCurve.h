// A value that follows keys over time.
//
//     constexpr GmCurveKey POP[] = {{0, 0.25f}, {0.2f, 4, GM_EASE_OUT}, {0.5f, 1, GM_EASE_IN}};
//     const float scale = GmCurveEvaluate(POP, m_seconds);
#pragma once

#include <cstdint>
#include <span>

enum EGmEase : uint8_t {
    GM_EASE_LINEAR,
    GM_EASE_IN,      // the cube of the time
    GM_EASE_OUT,     // the cube root of the time
    GM_EASE_SMOOTH,  // a Catmull–Rom spline through the neighbouring keys
};
struct GmCurveKey {
    float seconds, value;
    EGmEase ease = GM_EASE_LINEAR;  // on the way from the key before
};
// At least one key, in the order of time.
using GmCurve = std::span<const GmCurveKey>;

// The value stands still before the first key and after the last.
float GmCurveEvaluate(GmCurve curve, float seconds);
