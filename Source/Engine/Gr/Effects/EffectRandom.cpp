#include "Engine/Gr/Effects/EffectRandom.h"

#include "Base/Rtl/Math.h"

float CEffectRandom::GetInRange(const GrRange& range) {
    return range.min == range.max ? range.min : range.min + GetFraction() * (range.max - range.min);
}

Coord3f CEffectRandom::GetVector(const GrRange& range) {
    if (range.min == 0 && range.max == 0) return {};
    // Points of a cube, until one lies in the ball.
    Coord3f v;
    float lengthSq;
    do {
        v.z = GetSigned(), v.y = GetSigned(), v.x = GetSigned();
        lengthSq = MathLengthSq(v);
    } while (lengthSq > 1 || lengthSq == 0);
    return range.min == 0 ? v * range.max : v * (GetInRange(range) / std::sqrt(lengthSq));
}

Coord3f CEffectRandom::GetVectorTowards(const GrRange& range, const Coord3f& direction) {
    const Coord3f v = GetVector(range);
    return MathDot(v, direction) < 0 ? -v : v;
}
