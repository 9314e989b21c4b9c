#include "Vq/Ui/Game/Camera/GmCamSolve.h"

#include "Engine/Map/Map.h"
#include "Vq/Ui/Game/Camera/GmCam.h"

namespace {

constexpr float LOWEST_Z = -20;  // above the water
constexpr float GROUND_CLEARANCE = 100;
constexpr float EYE_RADIUS = 50;
constexpr float NEAREST_TESTED = 55;

void MoveTowardsTargets(CCameraState& state, float seconds) {
    constexpr float DEEPEST_DROP = 60;
    state.targetDistance = std::clamp(state.targetDistance, state.limits.min, state.limits.max);
    if (!state.isPitchFree) state.targetPitch = state.curve.GetPitch(state.targetDistance);

    const float fraction = GmCamFraction(state.rate, seconds);
    state.yaw = MathLerpAngle(*state.yaw, *state.targetYaw, fraction);
    state.pitch = MathLerpAngle(state.pitch, state.targetPitch, fraction);
    state.distance = std::lerp(state.distance, state.targetDistance, fraction);
    state.lookHeight = std::lerp(state.lookHeight, state.targetLookHeight, fraction);

    // When looking up, the eye comes nearer so as not to sink into the ground.
    if (state.isPitchFree && state.pitch < 0) {
        const float furthest = DEEPEST_DROP / std::max(-std::sin(state.pitch), 0.001f);
        state.distance = std::max(state.limits.min, std::min(state.distance, furthest));
    }
}

// The pitch, raised until the eye sees over the terrain behind the look-at point.
float ClearTerrain(CCameraState& state, float yaw, const Coord3f& lookAt) {
    constexpr float MARGIN_AT_EYE = 40;
    const Coord2f from = MathXy(lookAt);
    TArray<Coord3f>& profile = state.terrainProfile;
    profile.Clear();
    if (!MapQueryTerrainLine(from, from - MathFromHeading(yaw) * state.distance, profile)) return state.pitch;

    for (Coord3f& sample : profile) {
        const float along = MathLength(MathXy(sample) - from);
        sample = {along, 0, sample.z - MARGIN_AT_EYE * along / state.distance - lookAt.z};
    }
    const float slope = -std::tan(state.pitch);
    const float raised = GmCamTerrainSlope(profile, slope, state.distance);
    return raised == slope ? state.pitch : -std::atan(raised);
}

Coord3f PlaceEye(CCameraState& state, float yaw, const Coord3f& lookAt) {
    const bool risesOverHills = state.avoidsTerrain && !state.keepsAboveGround;
    const float pitch = risesOverHills ? ClearTerrain(state, yaw, lookAt) : state.pitch;
    Coord3f eye = lookAt - MathFromAngles(yaw, pitch) * state.distance;
    if (state.avoidsTerrain && state.keepsAboveGround)
        eye.z = std::min(eye.z, MapGetTerrainAltitude(MathXy(eye)) - GROUND_CLEARANCE);
    return eye;
}

// Whether no wall crosses the near plane, which would cut it open and show its inside.
bool IsNearPlaneClear(const Coord3f& eye, const Coord3f& lookAt, float fovRadians) {
    constexpr float NEAR = CAM_FAR_DISTANCE / 1024, ASPECT = 16.f / 9;
    const Coord3f ahead = MathNormalize(lookAt - eye), middle = eye + ahead * NEAR;
    const float top = NEAR * std::tan(fovRadians / 2);
    const Coord3f right = MathNormalize(MathCross(ahead, {0, 0, -1})), up = MathCross(right, ahead);
    const auto isFree = [&](Coord2f from, Coord2f to) {
        const auto getPoint = [&](Coord2f at) {
            return middle + right * (at.x * top * ASPECT) + up * (at.y * top);
        };
        // The breadth makes the query also find a wall in which the line begins.
        return !MapQuerySight(getPoint(from), getPoint(to), ST_FLAG_CAMERA, 0.5f);
    };
    return isFree({-1, -1}, {1, 1}) && isFree({1, -1}, {-1, 1});
}

// A blocked eye comes nearer along the line of sight, to the wall, and further only where that keeps the near
// plane from cutting it open.
Coord3f KeepSight(const CCameraState& state, const Coord3f& wanted, const Coord3f& lookAt) {
    if (!state.testsSight || state.distance <= NEAREST_TESTED) return wanted;
    const std::optional<float> blocked = MapQuerySight(lookAt, wanted, ST_FLAG_CAMERA);
    if (!blocked) return GmCamLiftFromTerrain(wanted, EYE_RADIUS);
    const Coord3f way = (wanted - lookAt) * *blocked;
    for (int percent = 100; percent >= 50; percent -= 5) {
        const Coord3f eye = lookAt + way * (percent * 0.01f);
        if (IsNearPlaneClear(eye, lookAt, state.fov)) return GmCamLiftFromTerrain(eye, EYE_RADIUS);
    }
    return GmCamLiftFromTerrain(lookAt + way, EYE_RADIUS);
}

// Lowers a ball over the origin, and returns the z of its centre where it comes to rest.
class CBallDrop {
public:
    explicit CBallDrop(float radius) : m_radius(radius) {}

    void Add(const Coord3f& a, const Coord3f& b, const Coord3f& c) {
        if (AddFace(a, b, c)) return;
        AddEdge(a, b);
        AddEdge(b, c);
        AddEdge(c, a);
    }
    float GetZ() const { return m_z; }

private:
    bool AddFace(const Coord3f& a, const Coord3f& b, const Coord3f& c) {
        Coord3f up = MathNormalize(MathCross(b - a, c - a));
        if (up.z > 0) up = -up;
        const Coord2f contact = MathXy(up) * -m_radius;
        const auto side = [&](const Coord3f& from, const Coord3f& to) {
            return MathCross(MathXy(to - from), contact - MathXy(from)) > 0;
        };
        if (side(a, b) != side(b, c) || side(a, b) != side(c, a)) return false;
        m_z = std::min(m_z, (MathDot(up, a) + m_radius) / up.z);
        return true;
    }

    // In the vertical plane through the edge, the ball is a smaller circle. Touching the edge's ends covers
    // the corners.
    void AddEdge(const Coord3f& from, const Coord3f& to) {
        const float length = MathLength(MathXy(to - from));
        const Coord2f along = MathXy(to - from) * (1 / length);
        const float aside = MathCross(along, MathXy(from)), start = MathDot(along, MathXy(from));
        const float circleSq = m_radius * m_radius - aside * aside;
        if (circleSq <= 0) return;
        const float slope = (to.z - from.z) / length;
        const float tangent = -slope * std::sqrt(circleSq / (1 + slope * slope));
        const float contact = std::clamp(tangent, start, start + length);
        if (contact * contact > circleSq) return;
        m_z = std::min(m_z, from.z + slope * (contact - start) - std::sqrt(circleSq - contact * contact));
    }

    const float m_radius;
    float m_z = CAM_FOREVER;
};

// The slope to the point between two samples where the profile crosses the circle that the eye lies on.
float GetSlopeToCrossing(const Coord3f& before, const Coord3f& after, float slope, float distance) {
    if (after.z >= slope * after.x) return slope;
    const float rise = (after.z - before.z) / (after.x - before.x), intercept = after.z - after.x * rise;
    const float meeting = slope == rise ? after.x : intercept / (slope - rise);
    if (std::hypot(meeting, slope * meeting) >= distance) return slope;

    const float steepness = 1 + rise * rise;
    const float root = std::sqrt(std::max(steepness * distance * distance - intercept * intercept, 0.f));
    const float x = (root - rise * intercept) / steepness;
    return x > 0 ? (rise * x + intercept) / x : slope;
}

}  // namespace

float GmCamTerrainSlope(std::span<const Coord3f> profile, float slope, float distance) {
    constexpr float NEAREST_STEEPENING = 25;
    for (size_t index = 1; index < profile.size(); ++index) {
        const Coord3f &before = profile[index - 1], &sample = profile[index];
        if (sample.x <= before.x) continue;
        if (std::hypot(sample.x, std::min(sample.z, slope * sample.x)) >= distance)
            return GetSlopeToCrossing(before, sample, slope, distance);
        if (sample.x >= NEAREST_STEEPENING) slope = std::min(slope, sample.z / sample.x);
    }
    return slope;
}

Coord3f GmCamLiftFromTerrain(Coord3f eye, float radius) {
    const RectF map = MapGetRect();
    if (!MathRectContains(map, {eye.x, eye.y})) return eye;

    // Cells count from the north-west corner; their corners' coordinates are relative to the eye.
    const TTrnGrid<float>& heights = MapGetTerrainHeights();
    const Coord2f inGrid = {eye.x - map.x0, map.y1 - eye.y};
    const auto cellOf = [](float offset, int32_t count) {
        return std::clamp(MathFloorToInt(offset / XY_DIST), 0, count - 1);
    };
    const auto corner = [&](int32_t x, int32_t y) {
        return Coord3f{x * XY_DIST - inGrid.x, y * XY_DIST - inGrid.y, heights[{x, y}]};
    };
    const Coord2i dims = heights.GetDims();
    CBallDrop ball(radius);
    for (int32_t y = cellOf(inGrid.y - radius, dims.y); y <= cellOf(inGrid.y + radius, dims.y); ++y)
        for (int32_t x = cellOf(inGrid.x - radius, dims.x); x <= cellOf(inGrid.x + radius, dims.x); ++x) {
            ball.Add(corner(x, y), corner(x + 1, y), corner(x, y + 1));
            ball.Add(corner(x, y + 1), corner(x + 1, y), corner(x + 1, y + 1));
        }
    eye.z = std::min(eye.z, ball.GetZ());
    return eye;
}

void GmCamSolve(CCameraState& state, float seconds, float rate, Coord3f lookAt, Coord2f heading) {
    if (!state.targetYaw) state.targetYaw = MathHeading(heading);
    if (!state.yaw) state.yaw = state.targetYaw;
    if (!state.persistentYaw) state.persistentYaw = state.targetYaw;
    state.rate = rate == CAM_USUAL_RATE ? std::lerp(state.rate, rate, GmCamFraction(1, seconds)) : rate;
    MoveTowardsTargets(state, seconds);

    lookAt.z = std::min(lookAt.z + state.lookHeight, LOWEST_Z);
    Coord3f eye = PlaceEye(state, *state.yaw, lookAt);
    Coord3f reverseEye = PlaceEye(state, *state.yaw + MATH_PI, lookAt);
    const float underWater = std::max({eye.z, reverseEye.z, LOWEST_Z}) - LOWEST_Z;
    for (Coord3f* point : {&eye, &reverseEye, &lookAt}) point->z -= underWater;

    eye = KeepSight(state, eye, lookAt);

    if (state.lookAt.IsLeapTo(lookAt)) state.eye.isSet = false;
    state.lookAt.Follow(lookAt, seconds);
    state.eye.Follow(eye, seconds);
    // The straight way between two places above ground may lead through a hill.
    constexpr float LEAST_CLEARANCE = 5;
    if (Coord3f& seen = state.eye.current; state.avoidsTerrain)
        seen.z = std::min(seen.z, MapGetTerrainAltitude(MathXy(seen)) - LEAST_CLEARANCE);
    state.reverseEye.Follow(reverseEye, seconds);
    state.SmoothFov(state.fovSetting, seconds);
    state.since.Advance(seconds);
}
