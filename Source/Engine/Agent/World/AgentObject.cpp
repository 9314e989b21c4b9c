#include "Engine/Agent/World/AgentObject.h"

#include <algorithm>
#include <bit>

#include "Base/Rtl/Angle.h"
#include "Engine/Agent/World/AgentWorld.h"

namespace {

// So that all times of a world lie well within half the clock's round.
constexpr uint32_t LONGEST_MS = 0x1FFF'FFFF;
// Checks wait for the last millisecond of their slot, so that those of many agents fall together.
constexpr uint32_t CHECK_SLOT_MASK = 63;

// For an angle that is at most one turn off.
float WrapAngle(float radians) {
    return radians > MATH_PI ? radians - 2 * MATH_PI : radians < -MATH_PI ? radians + 2 * MATH_PI : radians;
}

uint32_t GetDurationMs(float amount, float perSecond) {
    const float ms = amount * 1000 / perSecond;
    return ms < static_cast<float>(LONGEST_MS) ? static_cast<uint32_t>(ms) : LONGEST_MS;
}

std::optional<Coord2f> GetHeading(Coord2f way, EAgentFacing facing) {
    const auto [x, y] = way;
    switch (facing) {
        case AGENT_FACING_FORWARD: return way;
        case AGENT_FACING_FORWARD_LEFT: return MathNormalize(Coord2f{2 * x + y, 2 * y - x});
        case AGENT_FACING_FORWARD_RIGHT: return MathNormalize(Coord2f{2 * x - y, 2 * y + x});
        case AGENT_FACING_BACK: return -way;
        case AGENT_FACING_BACK_LEFT: return MathNormalize(Coord2f{-x + y, -y - x});
        case AGENT_FACING_BACK_RIGHT: return MathNormalize(Coord2f{-x - y, -y + x});
        case AGENT_FACING_LEFT: return Coord2f{y, -x};
        case AGENT_FACING_RIGHT: return Coord2f{-y, x};
        default: return {};
    }
}

}  // namespace

CAgent::CAgent(CAgentWorld& world, const AgentMsgCreate& description)
    : m_world(world),
      m_point(description.point),
      m_timeBase(description.timeBase),
      m_flags(description.flags),
      m_facing(description.facing),
      m_agentId(description.agent),
      m_def(description.def),
      m_teamToken(description.teamToken),
      m_boundingRadius(description.boundingRadius),
      m_teamRadius(description.teamRadius),
      m_maxSpeed(description.maxSpeed),
      m_moveSpeed(description.moveSpeed),
      m_direction(description.direction),
      m_defData(description.defData),
      m_timer([this] { OnTimer(); }, description.agent) {
    const bool waitsForSpeed = m_maxSpeed == 0 && world.Contains(description.targetPoint);
    if (description.timeStopMovement || waitsForSpeed) {
        m_targetPoint = description.targetPoint;
        m_targetAgent = description.targetAgent;
    }
    if (description.timeStopMovement) {
        m_timeStopMovement = description.timeStopMovement;
        m_sideStepCount = description.sideStepCount;
        m_velocity = description.velocity;
        m_segmentPoint = description.segmentPoint;
        m_isSideStep = m_segmentPoint != m_targetPoint;
    }
    // Only its end is told, so the turn goes nowhere.
    if (description.timeRotateEnd)
        m_rotation = {description.timeRotateEnd, MathHeading(m_direction), MathHeading(m_direction)};
}

void CAgent::EnterWorld() {
    UpdateCells();
    m_timeObstacleEvent = m_timeRadiusEvent = AgentTimeNonZero(GetTime());
    ScheduleNeighbours(CONTACTS_FORCED);
    Reschedule();
}

void CAgent::EnterNewGrid() {
    m_cellRect = {};
    UpdateCells();
    Reschedule();
}

AgentMsgCreate CAgent::Describe() const {
    return {.agent = m_agentId,
            .defData = m_defData,
            .def = static_cast<uint8_t>(m_def),
            .flags = m_flags,
            .point = AgentMsgFromPoint(m_point),
            .direction = GetDirection(),
            .facing = m_facing,
            .maxSpeed = m_maxSpeed,
            .moveSpeed = m_moveSpeed,
            .boundingRadius = m_boundingRadius,
            .teamToken = m_teamToken,
            .teamRadius = m_teamRadius,
            .timeStopMovement = m_timeStopMovement,
            .timeRotateEnd = 0,
            .timeBase = m_timeBase,
            .sideStepCount = m_sideStepCount,
            .velocity = m_velocity,
            .targetPoint = AgentMsgFromPoint(m_targetPoint),
            .targetAgent = m_targetAgent,
            .segmentPoint = AgentMsgFromPoint(m_segmentPoint)};
}

std::optional<AgentMsgRotateTo> CAgent::DescribeRotation() const {
    if (m_rotation.radiansPerSecond == 0) return {};
    return AgentMsgRotateTo{m_agentId, m_rotation.targetRadians, m_rotation.radiansPerSecond};
}

uint32_t CAgent::GetTime() const { return m_world.GetTime(); }

AgentPoint CAgent::GetPoint() const { return GetPointAt(GetTime()); }

AgentPoint CAgent::GetPointAt(uint32_t timeMs) const {
    const bool hasArrived = IsMoving() && AgentTimeDiff(timeMs, m_timeStopMovement) >= 0;
    const float seconds = static_cast<float>(AgentTimeDiff(timeMs, m_timeBase)) * 0.001f;
    const Coord2f at = hasArrived ? m_segmentPoint.Xy() : m_point.Xy() + m_velocity * seconds;
    const RectF& dims = m_world.m_dims;
    return {std::clamp(at.x, dims.x0, dims.x1), std::clamp(at.y, dims.y0, dims.y1),
            hasArrived ? m_segmentPoint.plane : m_point.plane};
}

uint32_t CAgent::GetPositionHash() const {
    uint32_t hash = m_point.plane;
    for (const float value : {m_point.x, m_point.y, m_velocity.x, m_velocity.y})
        hash ^= std::bit_cast<uint32_t>(value);
    return hash;
}

// While it rotates.
float CAgent::GetAngleAt(uint32_t timeMs) const {
    if (AgentTimeDiff(timeMs, m_rotation.endMs) > 0) timeMs = m_rotation.endMs;
    const bool isClockwise = WrapAngle(m_rotation.targetRadians - m_rotation.radians) < 0;
    // In doubles, since an endless turn may have gone on for days.
    const double turned = m_rotation.radiansPerSecond * 0.001 * AgentTimeDiff(timeMs, m_timeBase);
    return WrapAngle(
        static_cast<float>(std::fmod(m_rotation.radians + (isClockwise ? -turned : turned), 2 * MATH_PI)));
}

Coord2f CAgent::GetDirection() const { return GetDirectionAt(GetTime()); }

Coord2f CAgent::GetDirectionAt(uint32_t timeMs) const {
    return IsRotating() ? MathFromHeading(GetAngleAt(timeMs)) : m_direction;
}

void CAgent::ShiftTimes(uint32_t ms) {
    m_timeBase += ms;
    for (uint32_t* time :
         {&m_timeStopMovement, &m_rotation.endMs, &m_timeCellEvent, &m_timeObstacleEvent, &m_timeRadiusEvent})
        if (*time) *time = AgentTimeNonZero(*time + ms);
    // The checks' slots lie elsewhere now.
    Reschedule();
}

void CAgent::UpdateToNow() {
    if (IsMoving()) m_point = GetPoint();
    if (IsRotating()) {
        m_rotation.radians = GetAngleAt(GetTime());
        m_direction = MathFromHeading(m_rotation.radians);
    }
    m_timeBase = GetTime();
}

void CAgent::StartSegment(const AgentPoint& point, ESegment kind) {
    UpdateToNow();
    if (!(m_flags & AGENT_FLAG_TURN_WHILE_MOVING)) m_rotation = {};
    m_isSideStep = kind == SEGMENT_SIDE_STEP;
    if (!m_isSideStep) m_sideStepCount = 0;
    m_segmentPoint = point;
    m_velocity = {};

    const Coord2f way = point.Xy() - m_point.Xy();
    if (MathLengthSq(way) <= 1) {
        m_point = point;
        m_timeStopMovement = AgentTimeNonZero(m_timeBase + 1);
        return;
    }
    const float speed = m_maxSpeed * m_moveSpeed, length = MathLength(way);
    const Coord2f direction = {way.x / length, way.y / length};
    m_timeStopMovement = 0;
    if (speed > 0) {
        // Some time always passes, or side-steps could follow each other for ever within one instant.
        m_timeStopMovement = AgentTimeNonZero(m_timeBase + std::max(GetDurationMs(length, speed), 1u));
        m_velocity = direction * speed;
    }
    if (kind == SEGMENT_FIRST) SetFacing(direction, m_facing);
    m_world.m_observer.OnMovementChange(*this);
}

void CAgent::StopAt(const AgentPoint& point) {
    UpdateToNow();
    m_velocity = {};
    m_point = point;
    m_segmentPoint = m_targetPoint = AGENT_INVALID_POSITION;
    m_targetAgent = 0;
    m_timeCellEvent = m_timeObstacleEvent = m_timeStopMovement = 0;
    m_world.m_observer.OnMovementChange(*this);
}

void CAgent::SetMoveParams(float moveSpeed, EAgentFacing facing) {
    m_moveSpeed = moveSpeed;
    m_facing = facing;
}

void CAgent::MoveTo(const AgentPoint& target, AgentId targetAgent, std::optional<uint32_t> plane) {
    ASSERT(m_isInWorld && target.IsValid());
    UpdateToNow();
    if (plane) m_point.plane = *plane;
    m_targetPoint = target;
    m_targetAgent = targetAgent;
    StartSegment(target, SEGMENT_FIRST);
    UpdateCells();
    CheckObstacles();
    CheckContacts(CONTACTS_ALL);
    ScheduleNeighbours(CONTACTS_ALL);
    Reschedule();
}

void CAgent::MoveStop() {
    if (!m_isInWorld) return;
    m_world.m_observer.OnMoveStopped(*this);
    StopAt(GetPoint());
    ScheduleNeighbours(CONTACTS_ALL);
}

void CAgent::Place(const AgentPoint& point) {
    StopAt(point);
    UpdateCells();
    CheckContacts(CONTACTS_FORCED);
    ScheduleNeighbours(CONTACTS_FORCED);
    Reschedule();
}

void CAgent::SetMaxSpeed(float maxSpeed) {
    ASSERT(maxSpeed >= 0);
    UpdateToNow();
    m_maxSpeed = maxSpeed;
    if (m_isInWorld && m_targetPoint.IsValid()) MoveTo(AgentPoint(m_targetPoint), m_targetAgent);
}

void CAgent::SetFacing(Coord2f direction, EAgentFacing facing) {
    const std::optional<Coord2f> heading = GetHeading(direction, facing);
    if (!heading) return;
    if (IsRotating()) {
        UpdateToNow();
        m_rotation.radians = MathHeading(*heading);
    }
    m_direction = *heading;
}

void CAgent::RotateTo(float radians, float radiansPerSecond) {
    ASSERT(m_isInWorld && radiansPerSecond > 0);
    if (IsMoving() && !(m_flags & AGENT_FLAG_TURN_WHILE_MOVING)) return;
    UpdateToNow();
    const float from = MathHeading(m_direction);
    const uint32_t durationMs = GetDurationMs(std::abs(WrapAngle(radians - from)), radiansPerSecond);
    m_rotation = {AgentTimeNonZero(m_timeBase + durationMs), from, radians, radiansPerSecond};
    Reschedule();
}

void CAgent::RotateStop() {
    if (!m_isInWorld) return;
    m_world.m_observer.OnRotateStopped(*this);
    UpdateToNow();
    m_rotation = {};
}

void CAgent::SetFlags(uint8_t flags) {
    ASSERT(m_isInWorld);
    if (!((std::exchange(m_flags, flags) ^ flags) & AGENT_FLAG_INVISIBLE)) return;
    UpdateCells();
    CheckObstacles();
    CheckContacts(CONTACTS_FORCED);
    ScheduleNeighbours(CONTACTS_FORCED);
    Reschedule();
}

void CAgent::Remove() {
    if (std::exchange(m_isInWorld, false)) Place(GetPoint());
}

void CAgent::CopyFrom(const CAgent& twin, bool takeHeading) {
    const uint32_t now = GetTime();
    // What the twin began in this world's future can't be joined.
    const auto goesOnNow = [&](uint32_t endMs) {
        return endMs && AgentTimeDiff(now, twin.GetTime()) >= 0 && AgentTimeDiff(endMs, now) >= 0;
    };
    if (IsMoving()) MoveStop();
    Place(twin.GetPointAt(now));
    if (goesOnNow(twin.m_timeStopMovement)) {
        SetMoveParams(twin.m_moveSpeed, twin.m_facing);
        MoveTo(twin.m_targetPoint, twin.m_targetAgent);
    }
    if (!takeHeading) return;
    UpdateToNow();
    if (IsMoving()) {
        m_world.m_observer.OnRotateStopped(*this);
        m_rotation = {};
    }
    // Whoever turns on the spot goes on from there.
    m_rotation.radians = MathHeading(twin.GetDirectionAt(now));
    m_direction = MathFromHeading(m_rotation.radians);
    if (goesOnNow(twin.m_rotation.endMs) && twin.m_rotation.radiansPerSecond > 0)
        RotateTo(twin.m_rotation.targetRadians, twin.m_rotation.radiansPerSecond);
}

void CAgent::OnTimer() {
    const auto isDue = [now = GetTime()](uint32_t time) { return time && AgentTimeDiff(time, now) <= 0; };
    const bool hasEnded = isDue(m_timeStopMovement);
    if (hasEnded) EndSegment();
    if (isDue(m_rotation.endMs)) EndRotation();

    const bool isInNewCells = (hasEnded || isDue(m_timeCellEvent)) && UpdateCells();
    const bool hasSwerved = (hasEnded || isInNewCells || isDue(m_timeObstacleEvent)) && CheckObstacles();
    bool hasMet = false;
    if (hasEnded || hasSwerved || isDue(m_timeRadiusEvent))
        hasMet = CheckContacts(CONTACTS_ALL);
    else if (isInNewCells)
        hasMet = CheckContacts(CONTACTS_NEW);
    if (hasEnded || isInNewCells || hasSwerved || hasMet) ScheduleNeighbours(CONTACTS_ALL);
    Reschedule();
}

void CAgent::EndSegment() {
    const AgentPoint target = m_targetPoint;
    if (m_isSideStep) return StartSegment(target, SEGMENT_ONWARD);
    StopAt(target);
    m_world.m_observer.OnMoveDone(*this, nullptr);
}

void CAgent::EndRotation() {
    UpdateToNow();
    if (!std::isinf(m_rotation.targetRadians)) m_direction = MathFromHeading(m_rotation.targetRadians);
    m_rotation = {};
    m_world.m_observer.OnRotateDone(*this);
}

void CAgent::Reschedule() {
    int32_t delayMs = INT32_MAX;
    const auto consider = [&](uint32_t time, uint32_t slotMask) {
        if (time)
            delayMs = std::min(delayMs,
                               std::clamp<int32_t>(AgentTimeDiff(time | slotMask, GetTime()), 0, LONGEST_MS));
    };
    for (const uint32_t time : {m_timeStopMovement, m_rotation.endMs}) consider(time, 0);
    for (const uint32_t time : {m_timeCellEvent, m_timeObstacleEvent, m_timeRadiusEvent})
        consider(time, CHECK_SLOT_MASK);
    if (delayMs == INT32_MAX) return m_timer.Cancel();
    m_world.Schedule(m_timer, GetTime() + static_cast<uint32_t>(delayMs));
}
