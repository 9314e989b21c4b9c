#include "Vq/AgentView/Select/AvAutoTarget.h"

#include "Vq/AgentView/Core/AvScene.h"
#include "Vq/Mission/Cli/Feature.h"

namespace {

constexpr float AHEAD_RANGE = 1250, CLOSE_RANGE = 200, ARMS_RANGE = 168, FALL_OFF_RANGE = 12'500;
constexpr float MANUAL_TARGET_RANGE = 2168;
constexpr float BOOST = 0.1f, BOOST_SECONDS = 0.2f;
constexpr float WALK_MIN = 0.2f, AIM_MIN = 0.25f, AIM_SECONDS = 0.5f;
constexpr float COS_20_DEGREES = 0.93969f;

constexpr uint32_t WITHIN_REACH = AV_FILTER_NPC | AV_FILTER_GADGET | AV_FILTER_ITEM;
constexpr uint32_t ALLIES = AV_FILTER_FRIEND | AV_FILTER_COMPANION | AV_FILTER_HENCHMAN | AV_FILTER_PLAYER;
constexpr uint32_t NOT_FOR_THE_PLAYER =
    AV_FILTER_NO_DEAD | AV_FILTER_NO_RESERVED_ITEM | AV_FILTER_NO_CONTROLLED;

// 1 at distance 0, and 0 from `range` on.
float GetNearness(float distance, float range) { return std::max(1 - distance / range, 0.0f); }

float EaseOut(float value, float power) { return 1 - std::pow(1 - value, power); }

}  // namespace

void CAvAutoTarget::SetOption(bool& option, bool isOn) {
    if (std::exchange(option, isOn) != isOn) Choose(0);
}

void CAvAutoTarget::SetWalkDirection(Coord2f direction) {
    m_isWalking = MathLength(direction) >= WALK_MIN;
    if (m_isWalking) m_walkDirection = MathNormalize(direction);
}

void CAvAutoTarget::Update(float seconds) {
    m_boostSeconds = std::max(m_boostSeconds - seconds, 0.0f);
    m_skippedSeconds += seconds;
    if (std::exchange(m_skipsFrame, !m_skipsFrame)) return;
    Choose(std::exchange(m_skippedSeconds, 0.0f));
    m_isWalking = false;
}

void CAvAutoTarget::Choose(float seconds) {
    if (!m_manager.IsShown()) return;
    if (m_settings.autoTargetMode == AV_AUTO_TARGET_WALKING)
        ChooseByWalk(seconds);
    else
        ChooseByCamera();
}

void CAvAutoTarget::ChooseByCamera() {
    AgentId best = m_choosesFaced ? FindAhead(m_settings.cameraDirection).agent : 0;
    if (!best && m_choosesNearest) best = FindNearest();
    if (best != m_selection.GetAuto()) Switch(m_selection.GetManual(), best);
}

void CAvAutoTarget::ChooseByWalk(float seconds) {
    Choice best;
    if (m_settings.ignoresManualTarget || !IsManualTargetNear()) {
        if (m_choosesFaced && m_walkDirection != Coord2f{}) best = FindAhead(m_walkDirection);
        if (m_choosesNearest)
            for (const uint32_t kinds : {WITHIN_REACH, ALLIES})
                ScoreClose((m_settings.autoTargetMask & kinds) | NOT_FOR_THE_PLAYER, best);
    }

    const AgentId manual = m_selection.GetManual();
    const bool isAimed = m_isWalking && best.aim >= AIM_MIN;
    if (isAimed && manual && best.agent != manual && FeatureEnabled(FEATURE_GAMEPAD_AUTO_TARGET_SWITCHING))
        Switch(best.agent, 0);
    else if (best.agent != m_selection.GetAuto())
        Switch(manual, best.agent);

    if (m_isWalking)
        m_selection.aimSeconds = isAimed && m_selection.GetAuto() ? AIM_SECONDS : 0;
    else
        m_selection.aimSeconds -= seconds;
}

bool CAvAutoTarget::IsManualTargetNear() const {
    const CAvAgent* view = m_manager.Find(m_selection.GetManual());
    return view &&
           MathLength(AvFlat(view->GetPosition() - m_manager.GetReferencePoint())) < MANUAL_TARGET_RANGE;
}

CAvAutoTarget::Choice CAvAutoTarget::FindAhead(Coord2f direction) const {
    const uint32_t filter = (m_settings.autoTargetMask & AV_FILTER_FOE) | AV_FILTER_NO_DEAD;
    const float boost = 1 + BOOST * m_boostSeconds / BOOST_SECONDS;
    const auto favour = [&](const Choice& choice) {
        return choice.agent == m_selection.GetAuto() ? choice.score * boost : choice.score;
    };
    Choice best;
    m_manager.ForEach([&](const CAvAgent& view) {
        const Coord2f way = AvFlat(view.GetPosition() - m_manager.GetReferencePoint());
        const float distance = MathLength(way);
        if (distance > AHEAD_RANGE || !view.FilterTest(filter)) return;
        // Distant agents count only if they are ahead; agents within arm's reach count in any direction.
        const float aim = std::pow(std::max(2 * MathDot(MathNormalize(way), direction) - 1, 0.0f), 3.0f);
        const float near = GetNearness(distance, ARMS_RANGE), far = GetNearness(distance, FALL_OFF_RANGE);
        const Choice choice = {view.GetAgent(), (std::lerp(near, far, aim) + 0.2f * EaseOut(near, 2)) / 1.2f,
                               aim};
        if (favour(choice) > favour(best)) best = choice;
    });
    return best;
}

AgentId CAvAutoTarget::FindNearest() const {
    const uint32_t filter = (m_settings.autoTargetMask & WITHIN_REACH) | NOT_FOR_THE_PLAYER;
    AgentId best = 0;
    float bestDistance = CLOSE_RANGE;
    m_manager.ForEach([&](const CAvAgent& view) {
        const float distance = MathLength(view.GetPosition() - m_manager.GetReferencePoint());
        if ((best ? distance >= bestDistance : distance > bestDistance) || !view.FilterTest(filter)) return;
        best = view.GetAgent();
        bestDistance = distance;
    });
    return best;
}

void CAvAutoTarget::ScoreClose(uint32_t filter, Choice& best) const {
    m_manager.ForEach([&](const CAvAgent& view) {
        const Coord3f way = view.GetPosition() - m_manager.GetReferencePoint();
        const float distance = MathLength(way);
        if (distance > CLOSE_RANGE || !view.FilterTest(filter)) return;
        const float cosine = MathDot(MathNormalize(AvFlat(way)), m_walkDirection);
        const float aim =
            EaseOut(std::clamp((cosine - COS_20_DEGREES) / (1 - COS_20_DEGREES), 0.0f, 1.0f), 5);
        const float aside = std::pow(GetNearness(distance, CLOSE_RANGE), 2.0f);
        const float score = std::lerp(aside, EaseOut(GetNearness(distance, ARMS_RANGE), 2), aim);
        if (score > best.score) best = {view.GetAgent(), score, aim};
    });
}

void CAvAutoTarget::Switch(AgentId manual, AgentId automatic) {
    m_boostSeconds = BOOST_SECONDS;
    m_selection.SetTargets(manual, automatic);
}
