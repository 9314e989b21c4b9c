#include "Vq/Ui/Pregame/Stage/PreCamera.h"

#include "Base/Rtl/Angle.h"

namespace {

constexpr float GLIDE_SECONDS = 1;
constexpr float WIDE_FOV = 75 * MATH_PI / 180, CLOSE_FOV = 50 * MATH_PI / 180;
constexpr float NEAREST = 85, USUAL_DISTANCE = 100, BODY_DISTANCE = 120, FARTHEST = 250;
constexpr float USUAL_PITCH = 0.0190058f, LOWEST_PITCH = -0.24504423f, HIGHEST_PITCH = 0.9424779f;
constexpr Coord2f LOGIN_LOOK_AT = {-50, 75};

template <class T>
TSpringDamp<T> RestAt(T value) {
    return {GLIDE_SECONDS, value, value, {}};
}

void Jump(TSpringDamp<float>& spring, float value) { spring.value = spring.target = value; }

PreCameraView Orbit(float pitch, float yaw, float distance, float fov, Coord2f lookAt) {
    const Coord3f outwards = {std::sin(yaw), std::cos(yaw), 0};
    const Coord3f target = outwards * lookAt.x + MODEL_UP * lookAt.y;
    return {target + (outwards * std::cos(pitch) + MODEL_UP * std::sin(pitch)) * distance, target, fov};
}

}  // namespace

CPreCamera::CPreCamera()
    : m_pitch(RestAt(0.0f)),
      m_yaw(RestAt(0.0f)),
      m_distance(RestAt(USUAL_DISTANCE)),
      m_fov(RestAt(WIDE_FOV)),
      m_lookAt(RestAt(LOGIN_LOOK_AT)) {}

void CPreCamera::SetMode(EPreCameraMode mode) {
    ASSERT(mode < PRE_CAMERA_MODES);
    const bool leavesLogin = std::exchange(m_mode, mode) == PRE_CAMERA_LOGIN;
    m_fov.target = mode == PRE_CAMERA_CLOSE ? CLOSE_FOV : WIDE_FOV;
    if (mode == PRE_CAMERA_SELECTION && !leavesLogin) return;

    constexpr float distances[PRE_CAMERA_MODES] = {USUAL_DISTANCE, BODY_DISTANCE, NEAREST, USUAL_DISTANCE};
    m_distance.target = distances[mode];
    m_pitch.target = mode == PRE_CAMERA_LOGIN ? 0 : USUAL_PITCH;
    if (mode == PRE_CAMERA_LOGIN) m_lookAt.target = LOGIN_LOOK_AT;
    if (mode == PRE_CAMERA_CLOSE || mode == PRE_CAMERA_SELECTION) m_yaw.target = 0;
}

void CPreCamera::Frame(const UiChHeights& heights, float tangent) {
    if (m_mode == PRE_CAMERA_LOGIN) return;
    // Beyond the near plane the sine stands in for the tangent, which leaves some air above the head.
    constexpr float near = PRE_CAMERA_FAR / 1024, usualHeight = 70, shareForBody = 0.8f;
    float visible = 2 * (near * tangent + (m_distance.target - near) * std::sin(std::atan(tangent)));
    float height = m_mode == PRE_CAMERA_BODY ? heights.largest : heights.current;
    if (!heights.largest) height = usualHeight;
    if (m_mode == PRE_CAMERA_BODY) visible *= shareForBody;
    m_lookAt.target = {0, height - std::min(height, visible) / 2};
}

void CPreCamera::Cut() {
    for (TSpringDamp<float>* spring : {&m_pitch, &m_yaw, &m_distance, &m_fov})
        *spring = RestAt(spring->target);
    m_lookAt = RestAt(m_lookAt.target);
}

void CPreCamera::Step(float seconds) {
    constexpr float driftRadiansPerSecond = 0.01f;
    if (m_mode == PRE_CAMERA_LOGIN) Jump(m_yaw, MathWrapAngle(m_yaw.value + driftRadiansPerSecond * seconds));
    for (TSpringDamp<float>* spring : {&m_pitch, &m_yaw, &m_distance, &m_fov}) spring->Step(seconds);
    m_lookAt.Step(seconds);
}

void CPreCamera::Turn(Coord2f delta) {
    constexpr float radiansPerUnit = 0.0013962634f;
    if (delta.x && m_mode != PRE_CAMERA_LOGIN)
        Jump(m_yaw, MathWrapAngle(m_yaw.value + radiansPerUnit * delta.x));
    if (delta.y && m_mode >= PRE_CAMERA_CLOSE)
        Jump(m_pitch, std::clamp(m_pitch.value - radiansPerUnit * delta.y, LOWEST_PITCH, HIGHEST_PITCH));
}

void CPreCamera::Zoom(float distance) {
    if (m_mode >= PRE_CAMERA_CLOSE)
        Jump(m_distance, std::clamp(m_distance.value + distance, NEAREST, FARTHEST));
}

PreCameraView CPreCamera::GetView() const {
    return Orbit(m_pitch.value, m_yaw.value, m_distance.value, m_fov.value, m_lookAt.value);
}

PreCameraView CPreCamera::GetTargetView() const {
    return Orbit(m_pitch.target, m_yaw.target, m_distance.target, m_fov.target, m_lookAt.target);
}
