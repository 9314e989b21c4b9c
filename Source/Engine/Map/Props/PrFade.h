// How far a prop has faded because it hides what the player looks at. It holds still before each change, so
// that it doesn't flicker when the line of sight grazes it.
#pragma once

#include <algorithm>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Math.h"
#include "Engine/Gr/Effects/GrClothSight.h"

// The disc on which a prop stands.
struct PrDisc {
    Coord2f center;
    float radius;
    float top;  // z of what it carries
};

struct PrView {
    bool isFadeEnabled = true;
    Coord3f camera{};
    Coord3f target{};         // at which the camera looks
    TArray<Coord3f> figures;  // which mustn't be hidden either

    // The camera stands in the middle of the prop, where the picture would show its inside, or so near that
    // it would fill that.
    bool IsCloseTo(const PrDisc& disc) const {
        constexpr float MIDDLE = 60, NEAR = 40;
        return camera.z > disc.top - NEAR &&
               MathLength(Coord2f{camera.x, camera.y} - disc.center) < std::min(disc.radius, MIDDLE) + NEAR;
    }
    // What was drawn of the prop hangs right before the camera, as the leaves of a crown do that reaches
    // round it.
    bool IsVeiledBy(const PrDisc& disc, std::span<const HGrModel> drawn) const {
        constexpr float REACH = 90, SLOPE = 0.4f;
        const Coord3f way = target - camera;
        if (way == Coord3f{} || !IsOver(disc)) return false;
        return std::ranges::any_of(
            drawn, [&](const HGrModel& model) { return IsBetween(model, MathNormalize(way), REACH, SLOPE); });
    }
    // Whether what was drawn of the prop hides the target or a figure.
    bool IsHiddenBy(const PrDisc& disc, std::span<const HGrModel> drawn) const {
        const auto isHidden = [&](const Coord3f& point) { return IsHidden(point, disc, drawn); };
        return isHidden(target) || std::ranges::any_of(figures, isHidden);
    }

private:
    bool IsOver(const PrDisc& disc) const {
        return MathLength(Coord2f{camera.x, camera.y} - disc.center) < disc.radius;
    }
    // Whether the model is within that distance of the camera. Leaves are seen from both sides, but a ray
    // meets only faces that are turned to it.
    bool IsBetween(const HGrModel& model, const Coord3f& ahead, float distance, float slope) const {
        float there = distance, back = distance;
        return GrModelIntersectRay(model, camera, ahead, slope, there) ||
               GrModelIntersectRay(model, camera + ahead * distance, ahead * -1, slope, back);
    }
    bool IsHidden(const Coord3f& point, const PrDisc& disc, std::span<const HGrModel> drawn) const {
        const Coord3f way = point - camera;
        float entry, exit;
        if (!MathSegmentCircleIntersect2d(disc.center, disc.radius, {camera.x, camera.y}, {way.x, way.y},
                                          entry, exit))
            return false;
        const float distance = MathLength(way);
        return distance > 0 && std::ranges::any_of(drawn, [&](const HGrModel& model) {
                   return IsBetween(model, MathNormalize(way), distance, 0) ||
                          GrClothIsBetween(model, camera, point);
               });
    }
};

struct PrFade {
    static constexpr float OPACITY_MIN = 0.2f;
    static constexpr float OUT_PER_SECOND = 2, IN_PER_SECOND = 4;
    static constexpr float HOLD_BEFORE_OUT = 1.5f, HOLD_BEFORE_IN = 0.5f;  // seconds

    float opacity = 1;
    float hold = HOLD_BEFORE_OUT;

    void Update(const PrView& view, const PrDisc& disc, std::span<const HGrModel> drawn, float seconds) {
        const bool isClose = view.isFadeEnabled && (view.IsCloseTo(disc) || view.IsVeiledBy(disc, drawn));
        if (isClose) hold = 0;
        Step(isClose || (view.isFadeEnabled && view.IsHiddenBy(disc, drawn)), seconds);
    }

private:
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
