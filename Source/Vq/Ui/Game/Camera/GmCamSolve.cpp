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

// The near plane. Walls that cross it would be cut open, and show their inside.
class CNearPlane {
public:
    CNearPlane(const Coord3f& eye, const Coord3f& lookAt, float fovRadians) : m_eye(eye) {
        constexpr float NEAR = CAM_FAR_DISTANCE / 1024, ASPECT = 16.f / 9;
        const Coord3f ahead = MathNormalize(lookAt - eye);
        const float top = NEAR * std::tan(fovRadians / 2);
        m_middle = eye + ahead * NEAR;
        m_right = MathNormalize(MathCross(ahead, {0, 0, -1})) * (top * ASPECT);
        m_up = MathNormalize(MathCross(m_right, ahead)) * top;
    }

    bool IsClear() const {
        return IsFree({-1, -1}, {1, 1}) && IsFree({1, -1}, {-1, 1}) && IsFree({-1, -1}, {-1, 1}) &&
               IsFree({1, 1}, {1, -1}) && IsFree({-1, 1}, {1, 1}) && IsFree({1, -1}, {-1, -1});
    }

    // The way sideways that takes the near plane's corners out of the walls. Between two walls it leads to
    // the middle.
    Coord3f GetWayClear() const {
        Coord2f least{}, most{};
        for (const Coord2f corner : {Coord2f{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}) {
            const float buried = 1 - MapQuerySight(m_eye, GetPoint(corner), ST_FLAG_CAMERA).value_or(1);
            least = {std::min(least.x, -buried * corner.x), std::min(least.y, -buried * corner.y)};
            most = {std::max(most.x, -buried * corner.x), std::max(most.y, -buried * corner.y)};
        }
        return m_right * (least.x + most.x) + m_up * (least.y + most.y);
    }

    // The way back from a wall right ahead.
    Coord3f GetWayBack() const {
        const Coord3f ahead = m_middle - m_eye;
        return ahead * (MapQuerySight(m_eye, m_middle, ST_FLAG_CAMERA).value_or(1) - 1);
    }

private:
    Coord3f GetPoint(Coord2f at) const { return m_middle + m_right * at.x + m_up * at.y; }
    // The breadth makes the query also find a wall in which the line begins.
    bool IsFree(Coord2f from, Coord2f to) const {
        return !MapQuerySight(GetPoint(from), GetPoint(to), ST_FLAG_CAMERA, 0.5f);
    }

    Coord3f m_eye, m_middle, m_right, m_up;
};

Coord3f ComeBeforeWalls(const Coord3f& eye, const Coord3f& lookAt) {
    constexpr float GAP = 6;
    const std::optional<float> blocked = MapQuerySight(lookAt, eye, ST_FLAG_CAMERA);
    if (!blocked) return eye;
    return lookAt + (eye - lookAt) * std::max(*blocked - GAP / MathLength(eye - lookAt), 0.f);
}

// A place in front of the walls, with the near plane clear of them. If there is none, the eye comes nearer.
std::optional<Coord3f> FindRoom(const Coord3f& wanted, const Coord3f& lookAt, float fovRadians) {
    constexpr int STEPS = 16;
    constexpr float APPROACH = 0.92f, SPARE = 1.1f;
    Coord3f eye = ComeBeforeWalls(wanted, lookAt);
    for (int step = 0; step < STEPS && MathLength(eye - lookAt) > NEAREST_TESTED; ++step) {
        const CNearPlane plane(eye, lookAt, fovRadians);
        if (plane.IsClear()) return eye;
        eye = ComeBeforeWalls(eye + plane.GetWayClear() * SPARE, lookAt);
        if (step > 2) eye = lookAt + (eye - lookAt) * APPROACH;
    }
    return {};
}

// If a wall leaves no room behind the character, the eye moves round him, not into his neck.
Coord3f KeepSight(const CCameraState& state, const Coord3f& wanted, const Coord3f& lookAt) {
    constexpr float ENOUGH_ROOM = 105, STEEP = MathRadians(45);
    if (!state.testsSight || state.distance <= NEAREST_TESTED) return wanted;
    const Coord3f sight = lookAt - wanted;
    const float heading = MathHeading(MathXy(sight)), distance = MathLength(sight);
    Coord3f best = ComeBeforeWalls(wanted, lookAt);
    float room = 0;
    const auto attempt = [&](float aside, float pitch) {
        if (room >= std::min(distance, ENOUGH_ROOM)) return;
        const Coord3f turned = MathFromAngles(heading + aside, pitch) * distance;
        const std::optional<Coord3f> eye = FindRoom(lookAt - turned, lookAt, state.fov);
        // An eye that was pushed past the character would look back at him.
        if (!eye || MathDot(MathXy(lookAt - *eye), MathXy(turned)) <= 0) return;
        if (const float found = MathLength(lookAt - *eye); found > room)
            std::tie(best, room) = std::pair(*eye, found);
    };
    const float ownPitch = std::asin(sight.z / distance);
    attempt(0, ownPitch);
    // Stays near the angle of the last frame as long as that has room, while returning to the wanted one.
    const float before = state.pushedYaw ? MathWrapAngle(*state.pushedYaw - heading) : 0,
                side = before < 0 ? -1 : 1;
    if (before != 0)
        for (const float share : {0.9f, 1.f}) attempt(share * before, ownPitch);
    for (const float pitch : {ownPitch, STEEP})
        for (const float way : {side, -side})
            for (const float degrees : {35.f, 55.f, 70.f, 85.f, 100.f})
                attempt(MathRadians(degrees) * way, pitch);
    // In a nook the last resort is to look at the character's face.
    for (const float degrees : {130.f, 155.f, 180.f})
        for (const float way : {side, -side})
            if (room == 0) attempt(MathRadians(degrees) * way, ownPitch);
    return GmCamLiftFromTerrain(best, EYE_RADIUS);
}

// In first person, the step back from a wall that is too near for the near plane.
Coord3f FindStepBack(const CCameraState& state, const Coord3f& eye, const Coord3f& lookAt) {
    constexpr int STEPS = 12;
    constexpr float SPARE = 1.1f;
    Coord3f step{};
    if (!state.testsSight || state.distance > NEAREST_TESTED) return step;
    for (int i = 0; i < STEPS; ++i) {
        const CNearPlane plane(eye + step, lookAt + step, state.fov);
        if (plane.IsClear()) break;
        step = ComeBeforeWalls(eye + step + (plane.GetWayClear() + plane.GetWayBack()) * SPARE, eye) - eye;
    }
    return step;
}

// While walls push the eye aside, it moves around the character, not through him. It avoids walls on the way,
// too.
void MoveEye(CCameraState& state, const Coord3f& goal, float seconds) {
    constexpr float HASTE = 25;
    CamPoint& eye = state.eye;
    const Coord3f& lookAt = state.lookAt.current;
    if (state.pushedYaw) {
        eye.goal = goal;  // a place on the character's other side isn't a leap
        eye.FollowAround(goal, lookAt, seconds);
    } else {
        eye.Follow(goal, seconds);
    }
    const bool isTested = state.testsSight && MathLength(eye.current - lookAt) > NEAREST_TESTED;
    const bool isFree = !isTested || (!MapQuerySight(lookAt, eye.current, ST_FLAG_CAMERA) &&
                                      CNearPlane(eye.current, lookAt, state.fov).IsClear());
    if (isFree) return;
    const std::optional<Coord3f> beside = FindRoom(eye.current, lookAt, state.fov);
    if (beside && MathLength(goal - *beside) < MathLength(goal - eye.current))
        eye.current += (*beside - eye.current) * GmCamFraction(HASTE, seconds);
    else
        eye.FollowAround(goal, lookAt, seconds);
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

Coord3f GmCamFindEye(CCameraState& state, float yaw, const Coord3f& lookAt) {
    return KeepSight(state, PlaceEye(state, yaw, lookAt), lookAt);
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

    const Coord3f wanted = std::exchange(eye, KeepSight(state, eye, lookAt));
    state.pushedYaw = eye == wanted ? std::nullopt : std::optional(MathHeading(MathXy(lookAt - eye)));

    const Coord3f stepBack = FindStepBack(state, eye, lookAt);
    for (Coord3f* point : {&eye, &lookAt}) *point += stepBack;

    if (state.lookAt.IsLeapTo(lookAt)) state.eye.isSet = false;
    state.lookAt.Follow(lookAt, seconds);
    MoveEye(state, eye, seconds);
    // The straight way between two places above ground may lead through a hill.
    constexpr float LEAST_CLEARANCE = 5;
    if (Coord3f& seen = state.eye.current; state.avoidsTerrain)
        seen.z = std::min(seen.z, MapGetTerrainAltitude(MathXy(seen)) - LEAST_CLEARANCE);
    state.reverseEye.Follow(reverseEye, seconds);
    state.SmoothFov(state.fovSetting, seconds);
    state.since.Advance(seconds);
}
