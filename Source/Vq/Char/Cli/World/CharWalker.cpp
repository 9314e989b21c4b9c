#include "Vq/Char/Cli/World/CharWalker.h"

#include "Base/Rtl/Angle.h"
#include "Engine/Map/Map.h"
#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Protocol/CharEventMsg.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"

namespace {

constexpr uint32_t FACING_SYNC_MS = 250, MOVEMENT_WATCH_MS = 100;
constexpr uint32_t WATCH_AFTER_WALK_MS = 2000, JUST_WALKED_MS = 2500;
constexpr float SAME_DIRECTION_SQ = 0.0003f;
constexpr float SAME_PLACE = 1;
// A turn that would take less than TURN_SECONDS_MIN is left out. One below TURN_SECONDS_FULL_RATE is slowed.
constexpr float TURN_SECONDS_MIN = 0.1f, TURN_SECONDS_FULL_RATE = 0.5f;

bool IsThere(const AgentPoint& from, const AgentPoint& to) {
    return MapGetPathLength(from, to, SAME_PLACE, false) <= SAME_PLACE;
}

}  // namespace

void CCharWalker::SetController(ICharHost* host) {
    m_controller = host;
    m_reported.reset();
    if (host) return;
    m_legCount = 0;
    m_facingSync.Cancel();
    m_movementWatch.Cancel();
}

void CCharWalker::SetStatus(uint32_t status) {
    const uint32_t gained = status & ~m_status, lost = m_status & ~status;
    if (gained & (CHAR_STATUS_DEAD | CHAR_STATUS_UNPREDICTED)) AgentMoveStop(m_agent, 0);
    // Before the status changes, since a dead character can't stop turning.
    if (gained & CHAR_STATUS_DEAD) Turn(0);
    m_status = status;
    if (lost & CHAR_STATUS_DEAD) ArmFacingSync();
}

void CCharWalker::SetHeld(bool isHeld) {
    if (isHeld) Turn(0);
    m_isHeld = isHeld;
    ArmFacingSync();
}

bool CCharWalker::IsDead() const { return m_status & CHAR_STATUS_DEAD; }

bool CCharWalker::IsPredicted() const {
    return !(m_status & (CHAR_STATUS_DEAD | CHAR_STATUS_UNPREDICTED)) && !m_isHeld;
}

// Walking

bool CCharWalker::WalkDirection(Coord2f unitDirection, Coord2f motion, EAgentFacing kind) {
    if (!IsPredicted()) {
        AgentTrackEnd(m_agent);
        return true;
    }
    Path points;
    const size_t count = MapWalkPath(AgentGetPoint(m_agent), motion, PATH_WALK_SLIDE, points);
    if (!TakePath(std::span(points).first(count))) return false;

    if (MathLengthSq(unitDirection - m_direction) >= SAME_DIRECTION_SQ || kind != m_kind) {
        m_direction = unitDirection;
        m_kind = kind;
        AgentSetFacing(m_agent, unitDirection, kind);
    }
    StartLeg(true);
    m_reported.reset();
    return true;
}

bool CCharWalker::WalkToPoint(const AgentPoint& goal) {
    const AgentPoint start = AgentGetPoint(m_agent);
    if (goal.Xy() != start.Xy()) SetFacing(MathNormalize(goal.Xy() - start.Xy()));
    NoteWalking();
    if (!IsPredicted()) {
        AgentTrackEnd(m_agent);
        return true;
    }
    if (!IsThere(start, goal)) {
        Path points;
        const size_t count = MapFindPath(start, goal, CHAR_PATH_LIMIT, points);
        if (!TakePath(std::span(points).first(count))) return false;
        m_direction = {};
        m_kind = AGENT_FACING_FORWARD;
        StartLeg(true);
    }
    m_reported.reset();
    return true;
}

bool CCharWalker::TakePath(std::span<const AgentPoint> points) {
    const AgentPoint start = AgentGetPoint(m_agent);
    while (!points.empty() && IsThere(start, points.front())) points = points.subspan(1);
    std::ranges::copy(points, m_path.begin());
    m_nextLeg = 0;
    m_legCount = points.size();
    return m_legCount != 0;
}

void CCharWalker::StartLeg(bool isFirst) {
    const AgentPoint& target = m_path[m_nextLeg++];
    const bool isSteered = m_direction != Coord2f{};
    const Coord2f leg = target.Xy() - AgentGetPosition(m_agent);
    const float speed =
        isSteered ? CharGetWalkSpeed(m_kind, m_direction, leg, isFirst) : AGENT_MAX_MOVE_SPEED;
    // In the first leg the keys determine the heading; later legs follow the wall.
    AgentMoveTo(m_agent, target, speed, isSteered && isFirst ? AGENT_FACING_KEEP : m_kind, ++m_cookie);
}

void CCharWalker::OnMoveDone(uint32_t cookie) {
    if (cookie == m_cookie && m_nextLeg < m_legCount)
        StartLeg(false);
    else
        OnMoveStopped(cookie);
}

void CCharWalker::OnMoveStopped(uint32_t cookie) {
    // Notifications come late, and another walk may have begun since.
    if (cookie == m_cookie || !IsMoving()) EndWalk();
}

void CCharWalker::EndWalk() {
    m_legCount = 0;
    ArmFacingSync();
}

void CCharWalker::StopMoving() {
    AgentTrackEnd(m_agent);
    m_legCount = 0;
    NoteWalking();
    FrameBroadcastMsg(UI_MSG_WALK_STOPPED);
}

void CCharWalker::ReportPosition() {
    const AgentPoint here = AgentGetPoint(m_agent);
    if (m_reported && std::abs(here.x - m_reported->x) < SAME_PLACE &&
        std::abs(here.y - m_reported->y) < SAME_PLACE && here.plane == m_reported->plane)
        return;
    m_reported = here;
    AgentMoveStop(m_agent, 0);
    MsgConnSend(m_controller->GetConn(), CharMsgReportPosition{CharMsgFromPoint(here)});
}

void CCharWalker::NoteWalking() {
    m_lastWalkMs = AgentGetTime();
    if (m_controller && !IsDead() && !m_movementWatch.IsLinked())
        AgentTimerSet(m_movementWatch, AgentGetTime() + MOVEMENT_WATCH_MS);
}

// A standing character keeps the direction in which it last walked, whether the player or the server led it.
void CCharWalker::WatchMovement() {
    if (IsDead()) return;
    if (m_kind == AGENT_FACING_FORWARD && IsMoving()) {
        SetFacing(MathNormalize(AgentGetVelocity(m_agent)));
        m_lastWalkMs = AgentGetTime();
    }
    if (AgentGetTime() - *m_lastWalkMs < WATCH_AFTER_WALK_MS)
        AgentTimerSet(m_movementWatch, AgentGetTime() + MOVEMENT_WATCH_MS);
}

bool CCharWalker::HasJustWalked() const {
    return m_lastWalkMs && AgentGetTime() - *m_lastWalkMs < JUST_WALKED_MS;
}

// Turning

void CCharWalker::Face(AgentId other) {
    if (m_neverTurns || !AgentValidate(m_agent) || !AgentValidate(other)) return;
    const Coord2f toOther = AgentGetPosition(other) - AgentGetPosition(m_agent);
    if (toOther != Coord2f{}) AgentRotateTo(m_agent, MathHeading(toOther), CHAR_TURN_RATE, 0);
}

void CCharWalker::Turn(float rotation) {
    if (!MayTurn()) m_rotation = 0;
    if (!MayTurn() || m_neverTurns) return;
    m_rotation = rotation;
    Turning turning = {std::copysign(INFINITY, rotation), std::abs(rotation)};
    if (rotation == 0) {
        turning = {MathHeading(AgentGetDirection(m_agent)), 1};
        AgentRotateStop(m_agent, 0);
    } else {
        AgentRotateTo(m_agent, turning.radians, turning.rate * CHAR_TURN_RATE, 0);
    }
    // The direction of a walking character is sent with its walk.
    if (!IsMoving() && turning != m_lastTurn) SendTurn(turning);
}

void CCharWalker::SendTurn(Turning turning) {
    m_lastTurn = turning;
    MsgConnSend(m_controller->GetConn(), CharMsgTurn{turning.radians, turning.rate});
}

void CCharWalker::SetFacing(Coord2f direction) {
    m_facing = direction;
    ArmFacingSync();
}

void CCharWalker::EnableFacingSync(bool isOn) {
    m_syncsFacing = isOn;
    if (isOn && !AvIsCinematic()) ArmFacingSync();
}

void CCharWalker::ArmFacingSync() {
    if (MayTurn() && !m_facingSync.IsLinked()) AgentTimerSet(m_facingSync, AgentGetTime() + FACING_SYNC_MS);
}

void CCharWalker::SyncFacing() {
    if (m_neverTurns || !m_syncsFacing || m_facing == Coord2f{}) return;
    if (!MayTurn() || m_rotation != 0 || IsMoving()) return ArmFacingSync();
    const float radians = MathHeading(m_facing);
    const float difference = MathWrapAngle(radians - MathHeading(AgentGetDirection(m_agent)));
    const float seconds = std::abs(difference) / CHAR_TURN_RATE;
    if (seconds < TURN_SECONDS_MIN) return;
    const float rate = CHAR_TURN_RATE * std::min(seconds / TURN_SECONDS_FULL_RATE, 1.0f);
    AgentRotateTo(m_agent, radians, rate, 0);
    SendTurn({radians, rate});
}
