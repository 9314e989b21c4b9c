#include "Vq/Ui/Game/Doll/DollCamera.h"

#include "Base/Rtl/Angle.h"
#include "Vq/AgentView/Keys/AvModelKeys.h"

namespace {

constexpr float DISTANCE = 110;
constexpr float CLOSE_FOV_RADIANS = MATH_PI / 18;
constexpr float FITTED = INFINITY;
constexpr uint32_t POINT_GROUND = 0x2483CC, POINT_CHEST = AV_POINT_ORIGIN;

constexpr struct {
    uint32_t point;
    float height;  // of the target above the point
    float fovRadians;
    float eyeOffset = 0;
    bool isFromBehind = false;
} DOLL_PRESETS[DOLL_PRESET_NONE] = {
    {POINT_CHEST, 8.7f, 0.22f},
    {POINT_CHEST, -13.5f, 0.51f, 0, true},
    {AV_POINT_HEAD, -9.5f, 0.53f},
    {AV_POINT_HEAD, 0.1f, FITTED},
    {AV_POINT_HEAD, 0, 0.09f},
    {AV_POINT_HEAD, 0.1f, 0.18f, -27.7f},
    {POINT_GROUND, 34, CDollCamera::BODY_FOV_RADIANS},
    {AV_POINT_RIGHT_HAND, 3.7f, 0.42f},
    {AV_POINT_LEFT_HAND, 3.7f, 0.42f},
    {POINT_CHEST, 0, 0.33f},
    {POINT_CHEST, -20, 0.5f},
    {AV_POINT_HEAD, 0, 0.22f},
    {AV_POINT_LEFT_FOOT, 12, 0.4f},
    {AV_POINT_LEFT_HAND, 0, 0.25f},
};

template <class T>
void Snap(TSpringDamp<T>& spring) {
    spring.value = spring.target;
    spring.velocity = {};
}

}  // namespace

CDollCamera::CDollCamera(uint32_t dollStyles)
    : m_bodyTarget{0, 0, dollStyles & DOLL_STYLE_NORMALIZE_HEIGHT ? -34 : -40.12f},
      m_target{0.25f, {0, 0, -34}, {0, 0, -34}, {}} {}

std::optional<CDollCamera::Framing> CDollCamera::GetFraming(const CDollFigure& figure, EDollPreset preset) {
    const HModel& model = figure.GetModel();
    if (!model || !ModelIsLoaded(model)) return {};
    if (!ModelIsPosed(model)) ModelAnimate(model, 0, &m_posed, MODEL_ANIMATE_NO_DRAW);

    const auto& row = DOLL_PRESETS[preset];
    m_points.Clear();
    m_directions.Clear();
    ModelGetLinkPoints(model, row.point, m_points, &m_directions);
    const Coord3f point = m_points.Count() ? m_points[0] : Coord3f{};
    const std::optional<GrSphere> own = ModelGetTargetPoint(model, MODEL_TARGET_CAMERA);
    Framing framing = {own ? own->center : point + MODEL_UP * row.height, row.fovRadians};

    if (row.isFromBehind) {
        const Coord3f direction = m_directions.Count() ? m_directions[0] : MODEL_FORWARD;
        const float turn = std::atan2(-direction.y, -direction.x) - m_yaw.value;
        framing.yawRadians = m_yaw.value + MathWrapAngle(turn);
    }
    if (row.fovRadians == FITTED) {
        constexpr float SHARE = 0.7f;  // of the height above the point
        const float scale = ModelGetScale(model);
        const float reach =
            own ? scale * own->radius
                : SHARE * std::abs(ModelGetBoundingCylinder(model, 1).upper * scale + point.z);
        framing.fovRadians = std::max(2 * std::atan(reach / DISTANCE), CLOSE_FOV_RADIANS);
    }
    m_eyeOffset = row.eyeOffset;
    return framing;
}

void CDollCamera::SetFraming(const CDollFigure& figure, const DollFraming& request) {
    m_pending.reset();
    if (request.preset >= DOLL_PRESET_NONE) return void(m_preset = DOLL_PRESET_NONE);
    const std::optional<Framing> framing = GetFraming(figure, request.preset);
    if (!framing) return void(m_pending = request);

    m_preset = request.preset;
    if (m_preset != m_zoomPreset && m_preset == DOLL_PRESET_BODY && CanZoom()) {
        // Keeps a zoom that the player has chosen.
        constexpr float ALL_THE_WAY = 0.9f;
        if (m_zoom.target > ALL_THE_WAY) m_zoom.target = 0;
    } else {
        m_zoom.target = m_preset == m_zoomPreset;
        m_fov.target = figure.IsCloseUp() ? CLOSE_FOV_RADIANS : framing->fovRadians;
        m_target.target = framing->target;
        m_yaw.target = framing->yawRadians.value_or(m_yaw.target);
    }
    if (!request.snaps) return;
    Snap(m_target);
    for (TSpringDamp<float>* spring : {&m_fov, &m_yaw, &m_zoom}) Snap(*spring);
}

void CDollCamera::Zoom(float amount) {
    m_zoom.value = m_zoom.target = std::clamp(m_zoom.value + amount, 0.0f, 1.0f);
}

void CDollCamera::Step(const CDollFigure& figure, float seconds) {
    m_target.Step(seconds);
    for (TSpringDamp<float>* spring : {&m_fov, &m_yaw, &m_zoom}) spring->Step(seconds);
    if (m_pending) SetFraming(figure, DollFraming(*m_pending));
    if (CanZoom()) return UpdateZoomFraming(figure);
    if (m_preset != DOLL_PRESET_BUST) return;
    if (const auto framing = GetFraming(figure, m_preset)) m_target.value = m_target.target = framing->target;
}

void CDollCamera::UpdateZoomFraming(const CDollFigure& figure) {
    const std::optional<Framing> close = GetFraming(figure, m_zoomPreset);
    if (!close) return;
    m_fov.value = m_fov.target = std::lerp(BODY_FOV_RADIANS, close->fovRadians, m_zoom.value);
    m_target.value = m_target.target = m_bodyTarget + (close->target - m_bodyTarget) * m_zoom.value;
}

Coord3f CDollCamera::GetEye() const {
    constexpr float TILT_RADIANS = 7 * MATH_PI / 180;
    const Coord3f back = GetHeading() * -DISTANCE;
    const Coord3f forBody = back * std::cos(TILT_RADIANS) + MODEL_UP * (DISTANCE * std::sin(TILT_RADIANS));
    const Coord3f zoomed = back + Coord3f{0, 0, m_eyeOffset};
    return m_target.value + forBody + (zoomed - forBody) * m_zoom.value;
}
