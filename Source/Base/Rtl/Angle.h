// Angles in radians. A heading is an angle in the ground plane, from x towards y.
#pragma once

#include "Base/Rtl/Math.h"

constexpr float MathRadians(float degrees) { return degrees * (MATH_PI / 180); }
constexpr float MathDegrees(float radians) { return radians * (180 / MATH_PI); }

// The same angle, from −π to π.
inline float MathWrapAngle(float angle) { return std::remainder(angle, 2 * MATH_PI); }
// The short way round.
inline float MathLerpAngle(float from, float to, float fraction) {
    return MathWrapAngle(from + MathWrapAngle(to - from) * fraction);
}

inline float MathHeading(Coord2f direction) { return std::atan2(direction.y, direction.x); }
inline Coord2f MathFromHeading(float heading) { return {std::cos(heading), std::sin(heading)}; }
constexpr Coord2f MathXy(const Coord3f& v) { return {v.x, v.y}; }
// The unit vector that has this heading, and leaves the ground plane by this angle towards +z.
inline Coord3f MathFromAngles(float heading, float pitch) {
    const Coord2f flat = MathFromHeading(heading) * std::cos(pitch);
    return {flat.x, flat.y, std::sin(pitch)};
}
