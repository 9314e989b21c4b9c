#include "Vq/AgentView/Fx/AvModelUtil.h"

#include "Base/Rtl/Math.h"

static TArray<Coord3f> s_actionPoints;

std::optional<Coord3f> AvUtilGetActionPoint(const HModel& model, uint32_t key) {
    Coord3f point;
    return AvUtilGetActionPoints(model, key, {&point, 1}) ? std::optional(point) : std::nullopt;
}

bool AvUtilGetActionPoints(const HModel& model, uint32_t key, std::span<Coord3f> points) {
    s_actionPoints.Clear();
    ModelGetLinkPoints(model, key, s_actionPoints);
    if (s_actionPoints.Count() < points.size()) return false;
    std::copy_n(s_actionPoints.begin(), points.size(), points.begin());
    return true;
}

// ModelSetPosition takes two rows of the matrix, whose columns are `side`, `forward` and `up`.
void AvUtilSetPose(const HModel& model, const Coord3f& position, const Coord3f& forward, const Coord3f& up) {
    const Coord3f side = MathCross(forward, up);
    ModelSetPosition(model, position, {side.y, forward.y, up.y}, {side.z, forward.z, up.z});
}
