// A view's position, heading and opacity.
#include "Vq/AgentView/Core/AvAgent.h"

#include "Base/Rtl/Angle.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Map/Map.h"
#include "Vq/AgentView/Core/AvScene.h"
#include "Vq/AgentView/Fx/AvModelUtil.h"

namespace {

constexpr uint32_t BODY_BOUNDS = 1;
constexpr float NEAR_DISTANCE = 1500, FADE_DISTANCE = 250;
constexpr float SNAP_RADIANS = MATH_PI / 180;
// A turn slows down towards its end, but not below TURN_SPEED_MIN radians a second.
constexpr float TURN_RATE = 20 / MATH_PI, TURN_SPEED_MIN = 5;

Coord2f GetAgentHeading(AgentId agent) {
    const Coord2f direction = AgentGetDirection(agent);
    return direction == Coord2f{} ? Coord2f{1, 0} : direction;
}

}  // namespace

CAvAgent::CAvAgent(AvScene& scene, AgentId agent, EAvType type)
    : m_scene(scene), m_agent(agent), m_triggers(scene.triggerPool, *this), m_type(type) {
    const AgentPoint point = AgentGetPoint(agent);
    m_position = {point.x, point.y, 0};
    m_plane = point.plane;
    m_velocity = AgentGetVelocity(agent);
    m_direction = GetAgentHeading(agent);
    m_headingRadians = MathHeading(m_direction);
    if (!scene.manager.IsShown()) m_flags = AV_VIEW_SUPPRESSED;
}

CAvAgent::~CAvAgent() { SetFlag(AV_VIEW_SUPPRESSED, true); }

void CAvAgent::Update(float seconds) {
    if (!AgentValidate(m_agent)) return;
    const bool hasTurned = Turn(seconds);
    if (Follow() || hasTurned) PlaceModel();
    SetFlag(AV_VIEW_NEAR,
            MathLengthSq(m_position - m_scene.manager.GetReferencePoint()) < NEAR_DISTANCE * NEAR_DISTANCE);
}

bool CAvAgent::Turn(float seconds) {
    const Coord2f wanted = GetAgentHeading(m_agent);
    if (wanted == m_direction) {
        m_turning = TURNING_NOT;
        return false;
    }
    const float target = MathHeading(wanted);
    const float left = MathWrapAngle(target - m_headingRadians);
    m_turning = left > 0 ? TURNING_LEFT : TURNING_RIGHT;
    if (std::abs(left) < SNAP_RADIANS) {
        m_direction = wanted;
        m_headingRadians = target;
        return true;
    }
    const float step =
        std::min(std::max(std::abs(left) * TURN_RATE, TURN_SPEED_MIN) * seconds, std::abs(left));
    m_headingRadians = MathWrapAngle(m_headingRadians + std::copysign(step, left));
    m_direction = MathFromHeading(m_headingRadians);
    return true;
}

bool CAvAgent::Follow() {
    const AgentPoint point = AgentGetPoint(m_agent);
    if (!point.IsValid()) return false;
    const bool hasMoved = point.Xy() != AvFlat(m_position);
    m_velocity = hasMoved ? (m_velocity + AgentGetVelocity(m_agent)) * 0.5f : Coord2f{};
    // A prop's ground is unknown until the prop has been drawn, so this may take several frames.
    if (point == m_groundPoint && point == GetPoint()) return false;
    m_position = {point.x, point.y, m_position.z};
    m_plane = point.plane;
    QueryGround();
    return true;
}

void CAvAgent::QueryGround() {
    Coord3f normal;
    const std::optional<float> altitude = MapQueryAltitude(GetPoint(), GetRadius() / 4, &normal);
    if (!altitude) return;
    m_groundPoint = GetPoint();
    m_groundNormal = normal;
    m_position.z = *altitude - 1;
}

void CAvAgent::PlaceModel() {
    if (m_marker) MapOverlaySetPosition(m_marker, GetPoint(), m_direction);
    if (!m_model) return;
    const Coord3f level = {m_direction.x, m_direction.y, 0};
    Coord3f up = m_groundNormal;
    if (!m_isFreelyOriented) {
        if (!(ModelGetSkeletonFlags(m_model) & AV_SKELETON_PITCHES))
            return ModelSetPosition(m_model, m_position, level, MODEL_UP);
        const float lean = MathDot(level, m_groundNormal);
        up = level * lean + MODEL_UP * std::sqrt(std::max(1 - lean * lean, 0.0f));
    }
    const Coord3f forward = MathNormalize(Coord3f{-level.x * up.z, -level.y * up.z, MathDot(level, up)});
    AvUtilSetPose(m_model, m_position, forward, up);
}

void CAvAgent::SetModel(const HModel& model) {
    m_model = model;
    m_isAnimated = false;
    m_bounds = ModelGetBoundingCylinder(model, BODY_BOUNDS);
    m_scale = ModelGetScale(model);
    QueryGround();
    PlaceModel();
    ModelSetAlpha(model, m_opacity);
    if (HasFlag(AV_VIEW_SELECTED) && m_agent != m_scene.manager.GetControlledAgent())
        ModelAddEffect(model, AV_MODEL_EFFECT_SELECTED);
    ShowMarker();
}

void CAvAgent::SetFreeOrientation(bool isOn) {
    if (std::exchange(m_isFreelyOriented, isOn) != isOn) PlaceModel();
}

float CAvAgent::GetCameraDistance() const { return MathLength(m_position - m_scene.settings.eye); }

void CAvAgent::UpdateFade() {
    const int32_t wanted = m_scene.manager.IsCinematic() && !m_keepsOpacity ? 255 : m_targetOpacity;
    const float faded = std::clamp((GetCameraDistance() - AV_VIEW_DISTANCE) / FADE_DISTANCE + 1, 0.0f, 1.0f);
    const auto opacity = static_cast<uint8_t>(faded > 0 ? wanted - MathRoundToInt(faded * wanted) : wanted);
    if (std::exchange(m_opacity, opacity) != opacity) ModelSetAlpha(m_model, opacity);
}

Coord3f CAvAgent::GetActionPoint(uint32_t key) const {
    const std::optional<Coord3f> point = m_isAnimated ? AvUtilGetActionPoint(m_model, key) : std::nullopt;
    return point.value_or(m_position + MODEL_UP * (GetHeight() / 2));
}

AvCylinder CAvAgent::GetPickCylinder() const {
    return {AvFlat(m_position), GetRadius(), m_position.z - GetHeight(), m_position.z};
}

bool CAvAgent::HitTest(const AvRay& ray, float& distance) const {
    return IsShown() && AvUtilHitCylinder(GetPickCylinder(), ray, distance);
}

bool CAvAgent::NearRay(const AvRay& ray, float reach, float spread) const {
    const Coord2f heading = AvFlat(ray.direction), toAxis = AvFlat(m_position - ray.origin);
    const float headingSq = MathLengthSq(heading);
    if (!IsShown() || !headingSq) return false;
    // Where the ray passes the view's vertical axis.
    const float along = MathDot(heading, toAxis) / headingSq;
    const float slack = along * spread, z = ray.origin.z + along * ray.direction.z;
    return along <= reach && std::abs(MathCross(heading, toAxis)) / headingSq <= GetRadius() + slack &&
           z >= m_position.z - GetHeight() - slack && z <= m_position.z + slack;
}
