// Rotations, as unit quaternions. (a * b) first rotates by b.
//
//     const Turn nod = TurnAbout(AXIS_X, 0.3f);
//     const Coord3f nose = neck + nod.Apply(AXIS_FORWARD * 4);
#pragma once

#include "Base/Rtl/Math.h"

// Models face +y, and up is −z.
constexpr Coord3f AXIS_X = {1, 0, 0}, AXIS_FORWARD = {0, 1, 0}, AXIS_UP = {0, 0, -1};
// A point with its height above the ground.
constexpr Coord3f At(float x, float y, float height) { return {x, y, -height}; }

constexpr float TURN_DEGREE = MATH_PI / 180;

struct Turn {
    Coord3f axis = {0, 0, 0};  // multiplied by the sine of half the angle
    float cosine = 1;          // of half the angle

    bool operator==(const Turn&) const = default;
    Turn operator*(const Turn& b) const {
        return {b.axis * cosine + axis * b.cosine + MathCross(axis, b.axis),
                cosine * b.cosine - MathDot(axis, b.axis)};
    }
    Turn Inverse() const { return {-axis, cosine}; }
    Coord3f Apply(const Coord3f& v) const { return v + MathCross(axis * 2, MathCross(axis, v) + v * cosine); }
};

// A positive angle about x rotates y towards z: a forward direction dips, and an upward one leans forward.
inline Turn TurnAbout(const Coord3f& axis, float radians) {
    return {MathNormalize(axis) * std::sin(radians / 2), std::cos(radians / 2)};
}

// A share of the rotation, in its shorter direction.
inline Turn TurnScaled(const Turn& turn, float share) {
    return TurnAbout(turn.axis,
                     share * std::remainder(2 * std::atan2(MathLength(turn.axis), turn.cosine), 2 * MATH_PI));
}

// The shortest rotation from one direction to the other.
inline Turn TurnBetween(const Coord3f& from, const Coord3f& to) {
    const Coord3f axis = MathCross(from, to);
    const float radians = std::atan2(MathLength(axis), MathDot(from, to));
    if (MathLengthSq(axis) > 1e-12f) return TurnAbout(axis, radians);
    return TurnAbout(MathCross(from, std::abs(from.x) > std::abs(from.y) ? AXIS_FORWARD : AXIS_X), radians);
}
