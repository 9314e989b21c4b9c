// The signs of a skill's costs and times, from −1 to 1.
#pragma once

#include "Sandbox/Content/Paint/Sdf.h"

inline Sdf SkillArtHourglass() {
    return SdfPolygon({{-0.7f, -0.9f}, {0.7f, -0.9f}, {0.12f, 0}, {0.7f, 0.9f}, {-0.7f, 0.9f}, {-0.12f, 0}});
}
inline Sdf SkillArtDrop() {
    return SdfCircle({0, 0.35f}, 0.6f) | SdfPolygon({{0, -1}, {0.52f, 0.05f}, {-0.52f, 0.05f}});
}
inline Sdf SkillArtBolt() {
    return SdfPolygon(
        {{0.35f, -1}, {-0.6f, 0.15f}, {-0.05f, 0.15f}, {-0.35f, 1}, {0.6f, -0.2f}, {0.08f, -0.2f}});
}
inline Sdf SkillArtCircling() {
    return (SdfRing({}, 0.68f, 0.17f) - SdfBox({0, -1, 1, -0.1f})) |
           SdfPolygon({{-0.1f, -1.05f}, {0.5f, -0.66f}, {-0.1f, -0.27f}});
}
