#include "Vq/Ui/Game/Camera/GmCamSolve.h"

#include "Engine/Map/Map.h"
#include "Vq/Ui/Game/Camera/GmCam.h"

namespace {

constexpr float LOWEST_Z = -20;  // clear of the water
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

    // To look up, the eye comes nearer rather than sinking into the ground.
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

// The way aside that the eye has to go lest a wall reaches between it and the near plane, where the picture
// would show the inside of it. Between two walls that leads to the middle.
Coord3f GetWayClear(const Coord3f& eye, const Coord3f& lookAt, float fovRadians) {
    constexpr float NEAR = CAM_FAR_DISTANCE / 1024, ASPECT = 16.f / 9;
    const float top = NEAR * std::tan(fovRadians / 2);
    const Coord3f ahead = MathNormalize(lookAt - eye);
    const Coord3f right = MathNormalize(MathCross(ahead, {0, 0, -1})), up = MathCross(right, ahead);
    Coord2f least{}, most{};
    for (const Coord2f corner : {Coord2f{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}) {
        const Coord2f aside = {corner.x * top * ASPECT, corner.y * top};
        const Coord3f end = eye + ahead * NEAR + right * aside.x + up * aside.y;
        const float buried = 1 - MapQuerySight(eye, end, ST_FLAG_CAMERA).value_or(1);
        least = {std::min(least.x, -buried * aside.x), std::min(least.y, -buried * aside.y)};
        most = {std::max(most.x, -buried * aside.x), std::max(most.y, -buried * aside.y)};
    }
    return right * (least.x + most.x) + up * (least.y + most.y);
}

Coord3f ComeBeforeWalls(const Coord3f& eye, const Coord3f& lookAt) {
    constexpr float GAP = 6;
    const std::optional<float> blocked = MapQuerySight(lookAt, eye, ST_FLAG_CAMERA);
    if (!blocked) return eye;
    return lookAt + (eye - lookAt) * std::max(*blocked - GAP / MathLength(eye - lookAt), 0.f);
}

// Before the walls and beside them, and where there is no such place, nearer.
Coord3f FindRoom(const Coord3f& wanted, const Coord3f& lookAt, float fovRadians) {
    constexpr int STEPS = 12;
    constexpr float APPROACH = 0.92f, CLEAR = 1;
    Coord3f eye = ComeBeforeWalls(wanted, lookAt);
    for (int step = 0; step < STEPS && MathLength(eye - lookAt) > NEAREST_TESTED; ++step) {
        const Coord3f way = GetWayClear(eye, lookAt, fovRadians);
        if (MathLength(way) < CLEAR) break;
        eye = ComeBeforeWalls(eye + way, lookAt);
        if (step > 2) eye = lookAt + (eye - lookAt) * APPROACH;
    }
    return eye;
}

float GetAside(const CCameraState& state, const Coord3f& eye, const Coord3f& lookAt) {
    return MathWrapAngle(MathHeading(MathXy(lookAt - eye)) - *state.yaw);
}

// Where a wall leaves no room behind the character, the eye goes round along it, rather than into his neck.
Coord3f KeepSight(const CCameraState& state, const Coord3f& wanted, const Coord3f& lookAt) {
    constexpr float ENOUGH_ROOM = 90;
    if (!state.testsSight || state.distance <= NEAREST_TESTED) return wanted;
    const Coord3f sight = lookAt - wanted;
    Coord3f best = ComeBeforeWalls(wanted, lookAt);
    float room = 0;
    const auto attempt = [&](float aside) {
        if (room >= std::min(MathLength(sight), ENOUGH_ROOM)) return;
        const Coord2f turned =
            MathFromHeading(MathHeading(MathXy(sight)) + aside) * MathLength(MathXy(sight));
        const Coord3f place = lookAt - Coord3f{turned.x, turned.y, sight.z},
                      eye = FindRoom(place, lookAt, state.fov);
        // One that was pushed past the character would look back.
        const bool looksBack = MathDot(MathXy(lookAt - eye), turned) <= 0;
        if (const float found = looksBack ? 0 : MathLength(lookAt - eye); found > room)
            std::tie(best, room) = std::pair(eye, found);
    };
    attempt(0);
    // On the side where it is already, for as long as that will do.
    const float side = state.leansLeft ? 1 : -1;
    for (const float way : {side, -side})
        for (const float degrees : {35.f, 55.f, 70.f, 85.f, 100.f}) attempt(MathRadians(degrees) * way);
    return GmCamLiftFromTerrain(best, EYE_RADIUS);
}

// Where a ball comes to rest that is lowered over the origin, as the z of its centre.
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

    // In the upright plane through the edge, the ball is a smaller circle. Its ends are the corners.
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

// Where the profile between two samples crosses the circle on which the eye lies.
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

    // Cells are counted from the north-west corner, and their corners from the eye.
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

    eye = KeepSight(state, eye, lookAt);
    if (const float aside = GetAside(state, eye, lookAt); aside != 0) state.leansLeft = aside > 0;

    state.eye.Follow(eye, seconds);
    state.reverseEye.Follow(reverseEye, seconds);
    state.lookAt.Follow(lookAt, seconds);
    state.SmoothFov(state.fovSetting, seconds);
    state.since.Advance(seconds);
}
