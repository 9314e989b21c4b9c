#include "Engine/Map/Sight/SightData.h"

namespace {

constexpr float TOLERANCE = 0.01f;

std::optional<StCorner> Intersect(const Plane& a, const Plane& b, const Plane& c) {
    const Coord3f bc = MathCross(b.normal, c.normal), ca = MathCross(c.normal, a.normal),
                  ab = MathCross(a.normal, b.normal);
    const float volume = MathDot(a.normal, bc);
    if (!(std::abs(volume) >= TOLERANCE)) return {};
    const Coord3f sum = bc * a.d + ca * b.d + ab * c.d;
    return StCorner{{-sum.x / volume, -sum.y / volume, -sum.z / volume}, (bc + ca + ab) * (1 / volume)};
}

}  // namespace

TArray<StCorner> StFindCorners(const StSolid& solid) {
    const std::span planes(solid.planes);
    TArray<StCorner> corners;
    for (size_t i = 0; i < planes.size(); ++i)
        for (size_t j = i + 1; j < planes.size(); ++j)
            for (size_t k = j + 1; k < planes.size(); ++k) {
                const std::optional<StCorner> corner = Intersect(planes[i], planes[j], planes[k]);
                const auto holds = [&](const Plane& plane) {
                    return plane.Distance(corner->position) <= TOLERANCE;
                };
                if (corner && std::ranges::all_of(planes, holds)) corners.Add(*corner);
            }
    return corners;
}

std::optional<float> StIntersect(const StSolid& solid, const Coord3f& start, const Coord3f& end,
                                 float radius) {
    constexpr float NUDGE = 1e-8f;
    float enter = -1, exit = 1;
    bool startsOutside = false, endsOutside = false;
    for (const Plane& plane : solid.planes) {
        const float from = MathDot(plane.normal, start) + (plane.d - radius);
        const float to = MathDot(plane.normal, end) + (plane.d - radius);
        if (from > 0 && to > 0) return {};
        startsOutside |= from > 0;
        endsOutside |= to > 0;
        if ((from < 0 && to < 0) || from == to) continue;
        if (from < to)
            exit = std::min(exit, (from + NUDGE) / (from - to));
        else
            enter = std::max(enter, (from - NUDGE) / (from - to));
    }
    if (!startsOutside) return radius > 0 ? std::optional(0.0f) : std::nullopt;
    if ((exit <= enter && endsOutside) || enter <= -1) return {};
    return std::max(enter, 0.0f);
}
