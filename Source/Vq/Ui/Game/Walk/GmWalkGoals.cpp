#include "Vq/Ui/Game/Walk/GmWalkGoals.h"

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Time.h"
#include "Vq/Char/Cli/CharCommands.h"

namespace {

// Forward counts twice as much as sideways; backward as much.
Coord2f GetDirection(Coord2f heading, const WalkStride& stride) {
    const Coord2f right = {heading.y, -heading.x};
    const int forward = stride.forward > 0 ? 2 : stride.forward;
    return MathNormalize(heading * static_cast<float>(forward) + right * static_cast<float>(stride.right));
}

}  // namespace

void CWalkGoals::Head(Coord2f position, Coord2f direction, const WalkStride& stride, float distance) {
    const Coord2f unit = MathNormalize(direction);
    const Goal goal = {position + unit * distance, std::nullopt};
    if (unit == Coord2f{} || goal == m_goal) return;
    m_goal = goal;
    CharCliMoveDirection(unit, distance, stride.forward, stride.right, true);
}

void CWalkGoals::GoTo(const AgentPoint& point) {
    const Goal goal = {point.Xy(), point.plane};
    if (std::exchange(m_goal, goal) != goal) CharCliMoveToMapPoint(point);
}

void CWalkGoals::Stop() {
    m_goal.reset();
    CharCliReportPosition();
}

bool CWalkGoals::SetTurn(float rate) {
    if (std::exchange(m_turn, rate) == rate) return false;
    CharCliRotate(rate);
    return true;
}

bool CWalkGoals::Correct(Coord2f position, Coord2f direction, const WalkStride& stride) const {
    constexpr float NEAR = 256;
    // Squared differences of two unit vectors, for about 30° and 1°.
    constexpr float SHARP_BEND = 0.268f, SLIGHT_BEND = 0.0003f;
    constexpr uint32_t LOCAL_MS = 50, SHARP_MS = 250, SLIGHT_MS = 500;
    if (!m_goal || MathLengthSq(m_goal->point - position) < NEAR * NEAR) return true;

    const float bend = MathLengthSq(MathNormalize(m_goal->point - position) - direction);
    const uint32_t silentMs = TimeGetMs() - m_sentMs;
    if (bend < SLIGHT_BEND || silentMs < LOCAL_MS) return false;
    if (silentMs >= (bend >= SHARP_BEND ? SHARP_MS : SLIGHT_MS)) return true;
    CharCliMoveDirection(direction, REACH, stride.forward, stride.right, false);
    return false;
}

void CWalkGoals::Stride(Coord2f position, Coord2f heading, const WalkStride& stride,
                        const WalkStride& before) {
    const bool isNewTurn = SetTurn(stride.turn);
    const bool hasTurnEnded = before.turn != 0 && stride.turn == 0;
    const Coord2f direction = GetDirection(heading, stride);

    bool isNews = stride.forward != before.forward || stride.right != before.right || hasTurnEnded;
    if (!isNews && stride.IsMoving() && direction != Coord2f{})
        isNews = isNewTurn || Correct(position, direction, stride);

    if (isNews && stride.IsMoving()) Head(position, direction, stride);
    if (isNews && !stride.IsMoving()) Stop();
    if (isNews || isNewTurn) m_sentMs = TimeGetMs();
}
