// How far a prop has faded because it hides what the camera looks at. It holds still before each change, so
// that it doesn't flicker when the line of sight grazes it.
#pragma once

#include <algorithm>

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Effects/GrClothSight.h"

struct PrView {
    bool isFadeEnabled = true;
    Coord3f camera{};
    Coord3f target{};  // at which the camera looks

    // Whether what was drawn of the prop on that disc stands between the camera and its target.
    bool IsHiddenBy(Coord2f center, float radius, std::span<const HGrModel> drawn) const {
        const Coord3f way = target - camera;
        float entry, exit;
        if (!isFadeEnabled ||
            !MathSegmentCircleIntersect2d(center, radius, {camera.x, camera.y}, {way.x, way.y}, entry, exit))
            return false;
        const float distance = MathLength(way);
        return distance > 0 && std::ranges::any_of(drawn, [&](const HGrModel& model) {
                   return IsBetween(model, way * (1 / distance), distance);
               });
    }

private:
    // Leaves and cloth are seen from both sides, but a ray meets only faces that are turned to it.
    bool IsBetween(const HGrModel& model, const Coord3f& ahead, float distance) const {
        float there = distance, back = distance;
        return GrModelIntersectRay(model, camera, ahead, 0, there) ||
               GrModelIntersectRay(model, target, ahead * -1, 0, back) ||
               GrClothIsBetween(model, camera, target);
    }
};

struct PrFade {
    static constexpr float OPACITY_MIN = 0.2f;
    static constexpr float OUT_PER_SECOND = 2, IN_PER_SECOND = 4;
    static constexpr float HOLD_BEFORE_OUT = 1.5f, HOLD_BEFORE_IN = 0.5f;  // seconds

    float opacity = 1;
    float hold = HOLD_BEFORE_OUT;

    void Update(bool isInTheWay, float seconds) {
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
