#include "Vq/Ui/Game/HudBase/GmCurve.h"

#include <algorithm>
#include <cmath>

float GmCurveEvaluate(GmCurve curve, float seconds) {
    const auto to = std::ranges::upper_bound(curve, seconds, {}, &GmCurveKey::seconds);
    if (to == curve.end()) return curve.back().value;
    if (to == curve.begin()) return to->value;
    const auto from = to - 1;
    const float u = (seconds - from->seconds) / (to->seconds - from->seconds);
    const float b = from->value, c = to->value;
    switch (to->ease) {
        case GM_EASE_LINEAR: return std::lerp(b, c, u);
        case GM_EASE_IN: return std::lerp(b, c, u * u * u);
        case GM_EASE_OUT: return std::lerp(b, c, std::cbrt(u));
        case GM_EASE_SMOOTH: break;
    }
    const float a = from == curve.begin() ? b : from[-1].value, d = to + 1 == curve.end() ? c : to[1].value;
    return b +
           u * (u * (u * 0.5f * (d + 3 * b - a - 3 * c) + a + 2 * c - 0.5f * (d + 5 * b)) + 0.5f * (c - a));
}
