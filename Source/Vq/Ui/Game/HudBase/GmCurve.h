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
    GM_EASE_OUT,     // its cube root
    GM_EASE_SMOOTH,  // a Catmull–Rom spline through the neighbouring keys
};
struct GmCurveKey {
    float seconds, value;
    EGmEase ease = GM_EASE_LINEAR;  // of the way to this key
};
// At least one key, by rising time.
using GmCurve = std::span<const GmCurveKey>;

// Before the first key and after the last it stands still.
float GmCurveEvaluate(GmCurve curve, float seconds);
