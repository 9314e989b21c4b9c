#include "Base/Rtl/Math.h"

#include <array>
#include <limits>

#include "Base/Rtl/MathFloat4.h"

namespace {

template <class Int>
Int ToInteger(float whole) {
    // The float above the largest value is the first that doesn't fit.
    constexpr float limit = static_cast<float>(std::numeric_limits<Int>::max());
    if (whole >= limit) return std::numeric_limits<Int>::max();
    if (whole <= static_cast<float>(std::numeric_limits<Int>::min())) return std::numeric_limits<Int>::min();
    return whole == whole ? static_cast<Int>(whole) : Int(0);
}

constexpr uint32_t MANTISSA_BITS = 23;
constexpr uint32_t ONE_BITS = 0x3F800000;
constexpr int BIAS = 127;

// Indexed by the top eight mantissa bits; the value at the middle of each step.
constexpr auto s_reciprocal = [] {
    std::array<float, 256> table{};
    for (int i = 0; i < 256; ++i) table[size_t(i)] = static_cast<float>(1.0 / (1.0 + (i + 0.5) / 256));
    return table;
}();
constexpr double SquareRoot(double value) {
    double root = value;
    for (int step = 0; step < 8; ++step) root = (root + value / root) / 2;
    return root;
}
// Indexed by the exponent's lowest bit and the top seven mantissa bits, for values from 1 to below 4.
constexpr auto s_rsqrt = [] {
    std::array<float, 256> table{};
    for (int i = 0; i < 256; ++i) {
        const double value = (1.0 + (i % 128 + 0.5) / 128) * (i < 128 ? 1 : 2);
        table[size_t(i)] = static_cast<float>(1.0 / SquareRoot(value));
    }
    return table;
}();

float PowerOfTwo(int exponent) {
    return std::bit_cast<float>(static_cast<uint32_t>(exponent + BIAS) << MANTISSA_BITS);
}

}  // namespace

int32_t MathFloorToInt(float value) { return ToInteger<int32_t>(std::floor(value)); }
int32_t MathCeilToInt(float value) { return ToInteger<int32_t>(std::ceil(value)); }
int32_t MathRoundToInt(float value) { return ToInteger<int32_t>(std::round(value)); }

uint32_t MathFloorToUnsigned(float val) {
    ASSERT(val >= 0);
    return ToInteger<uint32_t>(std::floor(val));
}

uint32_t MathCeilToUnsigned(float val) {
    ASSERT(val > -1);
    return ToInteger<uint32_t>(std::ceil(val));
}

uint32_t MathRoundToUnsigned(float val) {
    ASSERT(val >= -0.5f);
    return val < 0 ? 0 : ToInteger<uint32_t>(std::round(val));
}

float MathReciprocal(float value) {
    const uint32_t bits = std::bit_cast<uint32_t>(value);
    const int exponent = static_cast<int>((bits >> MANTISSA_BITS) & 0xFF) - BIAS;
    const float sign = bits >> 31 ? -1.0f : 1.0f;
    if (exponent >= BIAS - 1) return 0.0f * sign;
    if (exponent == -BIAS) return std::numeric_limits<float>::max() * sign;
    const float mantissa = std::bit_cast<float>((bits & 0x7FFFFF) | ONE_BITS);
    float r = s_reciprocal[(bits >> 15) & 0xFF];
    r = r * (2.0f - mantissa * r);
    return r * PowerOfTwo(-exponent) * sign;
}

float MathRSqrt(float value) {
    // Smaller ones, such as a tiny vector's squared length, are coded in another way.
    constexpr float smallest = std::numeric_limits<float>::min();
    const uint32_t bits = std::bit_cast<uint32_t>(value >= smallest ? value : smallest);
    const int exponent = static_cast<int>((bits >> MANTISSA_BITS) & 0xFF) - BIAS;
    const int odd = exponent & 1;
    const float mantissa =
        std::bit_cast<float>((bits & 0x7FFFFF) | (ONE_BITS + (uint32_t(odd) << MANTISSA_BITS)));
    float r = s_rsqrt[uint32_t(odd) << 7 | ((bits >> 16) & 0x7F)];
    r = r * (1.5f - 0.5f * mantissa * r * r);
    return r * PowerOfTwo(-((exponent - odd) / 2));
}

float MathSqrt(float value) {
    if (!(value >= std::numeric_limits<float>::min())) return 0;
    return value * MathRSqrt(value);
}

Float4 MathSqrt(Float4 values) {
    const Int4 bits = std::bit_cast<Int4>(values);
    const Int4 exponent = (bits >> MANTISSA_BITS & 0xFF) - BIAS, odd = exponent & 1;
    const Float4 mantissa =
        std::bit_cast<Float4>((bits & 0x7FFFFF) | (int32_t(ONE_BITS) + (odd << MANTISSA_BITS)));
    const Int4 index = odd << 7 | (bits >> 16 & 0x7F);
    Float4 r = {s_rsqrt[index[0]], s_rsqrt[index[1]], s_rsqrt[index[2]], s_rsqrt[index[3]]};
    r = r * (1.5f - 0.5f * mantissa * r * r);
    const Float4 roots = values * (r * std::bit_cast<Float4>((BIAS - (exponent >> 1)) << MANTISSA_BITS));
    return values >= std::numeric_limits<float>::min() ? roots : 0;
}

Coord2f MathNormalize(Coord2f v) {
    const float length = MathLength(v);
    return length > 0 ? v * (1.0f / length) : v;
}

Coord3f MathNormalize(const Coord3f& v) {
    const float length = MathLength(v);
    return length > 0 ? v * (1.0f / length) : v;
}

Plane MathPlaneFromPoints(const Coord3f& p0, const Coord3f& p1, const Coord3f& p2) {
    const Coord3f normal = MathNormalize(MathCross(p2 - p1, p0 - p1));
    return {normal, -MathDot(normal, p0)};
}

bool MathLineIntersect2d(Coord2f p, Coord2f u, Coord2f q, Coord2f v, float& s, float& t) {
    const float cross = MathCross(u, v);
    if (cross == 0) return false;
    const Coord2f between = q - p;
    s = MathCross(between, v) / cross;
    t = MathCross(between, u) / cross;
    return true;
}

bool MathLineCircleIntersect2d(Coord2f point, Coord2f direction, Coord2f centre, float radius, float& t0,
                               float& t1) {
    const Coord2f from = point - centre;
    const float a = MathDot(direction, direction);
    const float b = MathDot(from, direction);
    const float c = MathDot(from, from) - radius * radius;
    const float discriminant = b * b - a * c;
    if (a == 0 || discriminant < 0) return false;
    const float root = std::sqrt(discriminant);
    t0 = (-b - root) / a;
    t1 = (-b + root) / a;
    return true;
}

bool MathSegmentCircleIntersect2d(Coord2f centre, float radius, Coord2f start, Coord2f delta, float& t0,
                                  float& t1) {
    if (delta == Coord2f{0, 0}) {
        t0 = 0, t1 = 1;
        const Coord2f from = start - centre;
        return MathDot(from, from) <= radius * radius;
    }
    if (!MathLineCircleIntersect2d(start, delta, centre, radius, t0, t1)) return false;
    if (t0 > 1 || t1 < 0) return false;
    t0 = std::fmax(t0, 0.0f);
    t1 = std::fmin(t1, 1.0f);
    return true;
}

float MathSegmentDistSq2d(Coord2f point, Coord2f start, Coord2f end, float* fraction) {
    const Coord2f delta = end - start;
    const float lengthSq = MathDot(delta, delta);
    float t = lengthSq > 0 ? MathDot(point - start, delta) / lengthSq : 0;
    t = std::fmin(std::fmax(t, 0.0f), 1.0f);
    if (fraction) *fraction = t;
    const Coord2f off = start + delta * t - point;
    return MathDot(off, off);
}
