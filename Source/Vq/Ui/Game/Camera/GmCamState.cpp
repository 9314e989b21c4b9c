#include "Vq/Ui/Game/Camera/GmCamState.h"

namespace {

struct Spherical {
    float radius, yaw, elevation;

    explicit Spherical(const Coord3f& offset)
        : radius(MathLength(offset)),
          yaw(MathHeading(MathXy(offset))),
          elevation(std::atan2(offset.z, MathLength(MathXy(offset)))) {}
};

}  // namespace

float CamPitchCurve::GetPitch(float atDistance) const {
    const auto shape = [&](float value) {
        return std::pow(std::max(value - distance.min, 0.f) + 1, 0.35f) - 1;
    };
    return std::lerp(pitch.min, pitch.max, std::min(shape(atDistance) / shape(distance.max), 1.f));
}

void CamPoint::Approach(const Coord3f& newGoal, float seconds, float rate, float maxSpeed) {
    if (!isSet) return Set(newGoal);
    goal = newGoal;
    const Coord3f step = (goal - current) * GmCamFraction(rate, seconds);
    const float reach = maxSpeed * seconds;
    current += MathLength(step) > reach ? MathNormalize(step) * reach : step;
}

bool CamPoint::IsLeapTo(const Coord3f& newGoal) const {
    constexpr float LEAP = 500;
    return !isSet || MathLengthSq(newGoal - goal) >= LEAP * LEAP;
}

void CamPoint::Follow(const Coord3f& newGoal, float seconds) {
    if (IsLeapTo(newGoal)) return Set(newGoal);
    Approach(newGoal, seconds, CAM_SMOOTH_RATE);
}

void CamPoint::FollowAround(const Coord3f& newGoal, const Coord3f& center, float seconds) {
    if (IsLeapTo(newGoal)) return Set(newGoal);
    goal = newGoal;
    const Spherical from(current - center), to(goal - center);
    const float fraction = GmCamFraction(CAM_SMOOTH_RATE, seconds);
    const Coord3f direction = MathFromAngles(MathLerpAngle(from.yaw, to.yaw, fraction),
                                             std::lerp(from.elevation, to.elevation, fraction));
    current = center + direction * std::lerp(from.radius, to.radius, fraction);
}

void CamTimers::Advance(float seconds) {
    for (float* timer : {&keyTurn, &input, &select, &clickSelect, &reset, &zoom}) *timer += seconds;
}

void CCameraState::Reset() {
    isFreeLook = hasHighView = hasLowView = false;
    yaw = persistentYaw = std::nullopt;
    rate = CAM_USUAL_RATE;
    since.reset = 0;
    targetLookHeight = 0;
    eye = reverseEye = lookAt = {};
    fov = fovSetting;
}

void CCameraState::AddYaw(float delta, bool isImmediate) {
    if (!targetYaw) return;
    SetTargetYaw(MathWrapAngle(*targetYaw + delta));
    if (isImmediate) yaw = targetYaw;
}

void CCameraState::AddPitch(float delta, bool isImmediate) {
    isPitchFree = true;
    targetPitch = std::clamp(targetPitch + delta, -CAM_MAX_PITCH, CAM_MAX_PITCH);
    if (isImmediate) pitch = targetPitch;
}

void CCameraState::AddDistance(float delta, bool isImmediate) {
    targetDistance = std::clamp(targetDistance + delta, limits.min, limits.max);
    if (isUsers) persistentDistance = targetDistance;
    if (isImmediate) distance = targetDistance;
}

void CCameraState::SetTargetYaw(std::optional<float> heading) {
    targetYaw = heading;
    if (isUsers) persistentYaw = heading;
}

void CCameraState::TakeFromUser(const CamPitchCurve& newCurve, float newDistance) {
    isUsers = isPitchFree = false;
    curve = newCurve;
    targetLookHeight = 0;
    targetYaw = GetViewYaw();
    targetDistance = newDistance;
}

void CCameraState::BecomeUsers() {
    isUsers = true;
    targetYaw = persistentYaw;
    targetDistance = persistentDistance;
}

void CCameraState::Turn(Coord2f delta, bool isImmediate) {
    const float perPixel = -MathRadians(0.08f) * rotationSpeed;
    if (delta.x != 0) AddYaw(delta.x * perPixel, isImmediate);
    if (delta.y != 0) AddPitch(delta.y * perPixel, isImmediate);
}

void CCameraState::DragZoom(float viewHeights) {
    constexpr float PER_VIEW_HEIGHT = 750, SLOW_RANGE = 375, SLOWEST = 0.2f;
    if (viewHeights == 0) return;
    const float room = (targetDistance - CAM_USUAL_LIMITS.min) / SLOW_RANGE;
    const float scale = viewHeights > 0 ? std::clamp(room, SLOWEST, 1.f) : 1;
    AddDistance(-viewHeights * PER_VIEW_HEIGHT * scale, true);
    since.zoom = 0;
}

void CCameraState::Zoom(int32_t notches) {
    constexpr float PER_NOTCH = 93.75f;
    if (notches == 0) return;
    AddDistance(static_cast<float>(notches) * -PER_NOTCH, true);
    since.zoom = 0;
}

std::optional<float> CCameraState::GetViewYaw() const {
    if (!eye.isSet) return std::nullopt;
    return MathHeading(MathXy(lookAt.current - eye.current));
}
