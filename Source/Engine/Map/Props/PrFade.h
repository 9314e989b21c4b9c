// How far a prop has faded because it hides what the camera looks at. It holds still before each change, so
// that it doesn't flicker when the line of sight grazes it.
#pragma once

#include <algorithm>

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Scene/GrModel.h"

// Whether the line from the camera to its target meets what was drawn of a prop that stands on the disc.
inline bool PrIsInTheWay(const Coord3f& camera, const Coord3f& target, Coord2f center, float radius,
                         std::span<const HGrModel> drawn) {
    const Coord3f way = target - camera;
    float entry, exit;
    if (!MathSegmentCircleIntersect2d(center, radius, {camera.x, camera.y}, {way.x, way.y}, entry, exit))
        return false;
    float distance = MathLength(way);
    return distance > 0 && std::ranges::any_of(drawn, [&](const HGrModel& model) {
               return GrModelIntersectRay(model, camera, MathNormalize(way), 0, distance);
           });
}

// Whether the camera stands in the middle of a prop, where the picture would show its inside.
inline bool PrIsAroundCamera(const Coord3f& camera, Coord2f center, float radius) {
    constexpr float MIDDLE = 70;
    return MathLength(Coord2f{camera.x, camera.y} - center) < std::min(radius, MIDDLE);
}

struct PrFade {
    static constexpr float OPACITY_MIN = 0.2f;
    static constexpr float OUT_PER_SECOND = 2, IN_PER_SECOND = 4;
    static constexpr float HOLD_BEFORE_OUT = 1.5f, HOLD_BEFORE_IN = 0.5f;  // seconds

    float opacity = 1;
    float hold = HOLD_BEFORE_OUT;

    // While the camera stands inside, without holding still.
    void StepAround(float seconds) {
        hold = 0;
        Step(true, seconds);
    }
    void Step(bool isInTheWay, float seconds) {
        if (isInTheWay && hold > 0) {
            hold = std::max(hold - seconds, 0.0f);
        } else if (isInTheWay) {
            opacity = std::max(opacity - OUT_PER_SECOND * seconds, OPACITY_MIN);
        } else if (hold < HOLD_BEFORE_IN) {
            hold = std::min(hold + seconds, HOLD_BEFORE_IN);
        } else {
            opacity += IN_PER_SECOND * seconds;
            if (opacity >= 1) *this = {};
        }
    }
};
