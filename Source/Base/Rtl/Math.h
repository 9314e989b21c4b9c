// Numbers and small geometry. Everything gives the same bits on every machine.
#pragma once

#include <bit>
#include <cmath>
#include <cstdint>

#include "Base/Rtl/Assert.h"
#include "Base/Rtl/Coord.h"

constexpr float MATH_PI = 3.14159265358979f;

// Rounding. Halves go away from zero; what an integer can't hold becomes its nearest value, and what is
// not a number becomes 0.
int32_t MathFloorToInt(float value);
int32_t MathCeilToInt(float value);
int32_t MathRoundToInt(float value);
uint32_t MathFloorToUnsigned(float value);  // asserts "val >= 0"
uint32_t MathCeilToUnsigned(float value);   // asserts "val > -1"
uint32_t MathRoundToUnsigned(float value);  // asserts "val >= -0.5f"
inline float MathRound(float value) { return std::round(value); }
inline float MathFloor(float value) { return std::floor(value); }
inline float MathCeil(float value) { return std::ceil(value); }

// Approximations from 256-entry mantissa tables, one refining step and exponent arithmetic: within 0.002 %.
// Stored results are derived from their exact bits, so the tables and the steps never change. 1/0 and 1/√0
// give a very large number, not infinity.
float MathSqrt(float value);
float MathRSqrt(float value);
float MathReciprocal(float value);

constexpr uint32_t MathHighBitPos(uint32_t value) {
    return value ? 31u - static_cast<uint32_t>(std::countl_zero(value)) : 0;
}
constexpr uint32_t MathLowBitPos(uint32_t value) {
    return value ? static_cast<uint32_t>(std::countr_zero(value)) : 31;
}
constexpr uint32_t MathBitCount(uint32_t value) { return static_cast<uint32_t>(std::popcount(value)); }
constexpr uint32_t MathBitMaskCreate(uint32_t bitCount) { return bitCount < 32 ? (1u << bitCount) - 1 : ~0u; }
constexpr bool MathIsPow2(uint64_t value) { return std::has_single_bit(value); }
template <class T>
constexpr T MathNextMultiplePow2(T value, T multiple) {
    ASSERT(MathIsPow2(multiple));
    return (value + multiple - 1) & ~(multiple - 1);
}

// Vectors
constexpr float MathDot(Coord2f a, Coord2f b) { return a.x * b.x + a.y * b.y; }
constexpr float MathDot(const Coord3f& a, const Coord3f& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr float MathCross(Coord2f a, Coord2f b) { return a.x * b.y - a.y * b.x; }
constexpr Coord3f MathCross(const Coord3f& a, const Coord3f& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
constexpr float MathLengthSq(Coord2f v) { return MathDot(v, v); }
constexpr float MathLengthSq(const Coord3f& v) { return MathDot(v, v); }
inline float MathLength(Coord2f v) { return std::sqrt(MathLengthSq(v)); }
inline float MathLength(const Coord3f& v) { return std::sqrt(MathLengthSq(v)); }
// A zero vector stays zero.
Coord2f MathNormalize(Coord2f v);
Coord3f MathNormalize(const Coord3f& v);
// By MathRSqrt, so the length is only nearly 1: for results that must repeat what was derived in this way.
inline Coord2f MathNormalizeRoughly(Coord2f v) { return v * MathRSqrt(MathLengthSq(v)); }
inline Coord3f MathNormalizeRoughly(const Coord3f& v) { return v * MathRSqrt(MathLengthSq(v)); }

// The value of a point p is n · p + d. The normal is that of (p2 − p1) × (p0 − p1).
struct Plane {
    Coord3f normal;
    float d;

    float Distance(const Coord3f& p) const { return MathDot(normal, p) + d; }
};
Plane MathPlaneFromPoints(const Coord3f& p0, const Coord3f& p1, const Coord3f& p2);

// Rectangles
template <class T>
constexpr bool MathRectIsValid(const TRect<T>& r) {
    return r.x0 <= r.x1 && r.y0 <= r.y1;
}
template <class T>
constexpr bool MathRectIsEmpty(const TRect<T>& r) {
    return r.x1 <= r.x0 || r.y1 <= r.y0;
}
template <class T>
constexpr TRect<T> MathRectIntersect(const TRect<T>& a, const TRect<T>& b) {
    return {a.x0 > b.x0 ? a.x0 : b.x0, a.y0 > b.y0 ? a.y0 : b.y0, a.x1 < b.x1 ? a.x1 : b.x1,
            a.y1 < b.y1 ? a.y1 : b.y1};
}
// The smallest that holds both. MATH_RECT_NONE, which holds nothing, is what to begin with.
constexpr RectF MATH_RECT_NONE = {INFINITY, INFINITY, -INFINITY, -INFINITY};
template <class T>
constexpr TRect<T> MathRectUnion(const TRect<T>& a, const TRect<T>& b) {
    return {b.x0 < a.x0 ? b.x0 : a.x0, b.y0 < a.y0 ? b.y0 : a.y0, b.x1 > a.x1 ? b.x1 : a.x1,
            b.y1 > a.y1 ? b.y1 : a.y1};
}
template <class T>
constexpr TRect<T> MathRectUnion(const TRect<T>& r, TCoord2<T> point) {
    return MathRectUnion(r, {point.x, point.y, point.x, point.y});
}
template <class T>
constexpr bool MathRectOverlap(const TRect<T>& a, const TRect<T>& b) {
    return !MathRectIsEmpty(MathRectIntersect(a, b));
}
// x1 and y1 are outside.
template <class T>
constexpr bool MathRectContains(const TRect<T>& r, TCoord2<T> point) {
    return point.x >= r.x0 && point.x < r.x1 && point.y >= r.y0 && point.y < r.y1;
}

// Lines P + s·U and Q + t·V: false when they are parallel.
bool MathLineIntersect2d(Coord2f p, Coord2f u, Coord2f q, Coord2f v, float& s, float& t);
// The line's two parameters on the circle; false when it misses.
bool MathLineCircleIntersect2d(Coord2f point, Coord2f direction, Coord2f centre, float radius, float& t0,
                               float& t1);
// Whether start + t·delta, t in 0 to 1, touches the disc; t0 and t1 are where it enters and leaves.
bool MathSegmentCircleIntersect2d(Coord2f centre, float radius, Coord2f start, Coord2f delta, float& t0,
                                  float& t1);
// Squared distance to the segment, and the nearest point's fraction along it.
float MathSegmentDistSq2d(Coord2f point, Coord2f start, Coord2f end, float* fraction = nullptr);

// The point between p1 and p2 at t on the smooth curve through all. T is float or a coord of floats.
template <class T>
T MathSpline3(float t, const T& p0, const T& p1, const T& p2) {
    const float t2 = t * t, t3 = t2 * t;
    return p0 * (0.75f * t2 - 0.25f * t3 - 0.5f * t) + p1 * (1 - 1.5f * t2 + 0.5f * t3) +
           p2 * (0.75f * t2 - 0.25f * t3 + 0.5f * t);
}

// A value that follows its target, critically damped. T is float or a coord of floats.
template <class T>
struct TSpringDamp {
    float smoothTime;
    T value, target, velocity;

    void Step(float dt) {
        const float omega = 2.0f / smoothTime;
        const float x = omega * dt;
        const float e = 1.0f / (1.0f + x + x * x / 2.0f + x * x * x / 6.0f);
        const T change = value - target;
        const T temp = (velocity + change * omega) * dt;
        velocity = (velocity - temp * omega) * e;
        value = target + (change + temp) * e;
    }
};
