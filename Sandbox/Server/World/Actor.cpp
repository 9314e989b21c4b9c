#include "Sandbox/Server/World/Actor.h"

#include "Sandbox/Server/World/Game.h"

namespace {

class CApproach final : public IActivity {
public:
    CApproach(CActor& actor, const CActor& target, float reach, CActor::Errand errand)
        : m_actor(actor), m_target(target.agent), m_reach(reach), m_errand(std::move(errand)) {
        actor.game.GetMoves().Schedule(m_step, 0);
    }

private:
    void Step() {
        CActor& actor = m_actor;
        CActor* target = actor.game.FindActor(m_target);
        const auto progress = target ? m_pursuit.Step(actor, *target, m_reach) : CPursuit::HOPELESS;
        if (progress == CPursuit::UNDER_WAY) return actor.game.GetMoves().Schedule(m_step, CPursuit::STEP_MS);

        const CActor::Errand errand = std::move(m_errand);
        actor.Interrupt();  // the end of this object
        if (progress != CPursuit::ARRIVED) return;
        actor.game.GetMoves().TurnTowards(actor.agent, target->GetPoint().Xy());
        errand(actor, *target);
    }

    CActor& m_actor;
    const AgentId m_target;
    const float m_reach;
    CActor::Errand m_errand;
    CPursuit m_pursuit;
    CAgentTimer m_step{[this] { Step(); }};
};

}  // namespace

CActor::CActor(CGame& itsGame, const AgentMsgCreate& description, CPlayer* itsPlayer)
    : game(itsGame),
      agent(description.agent),
      def(description.def),
      defData(description.defData),
      teamToken(description.teamToken),
      player(itsPlayer),
      m_firstPoint(description.point) {}

CActor::~CActor() { ClearStates(); }

AgentPoint CActor::GetPoint() const {
    return game.GetMoves().Contains(agent) ? game.GetMoves().Get(agent).GetPoint() : m_firstPoint;
}

float CActor::GetDistance(const CActor& other) const {
    return MathLength(other.GetPoint().Xy() - GetPoint().Xy());
}

void CActor::JoinTeam(uint32_t token) {
    teamToken = token;
    game.GetMoves().Order(AgentMsgTeamToken{agent, token});
}

void CActor::Begin(std::unique_ptr<IActivity> activity) {
    // The old one says that it has ended while the new one has yet to act.
    std::exchange(m_activity, std::move(activity)).reset();
}

void CActor::Approach(const CActor& target, float reach, Errand errand) {
    if (!isDead) Begin(std::make_unique<CApproach>(*this, target, reach, std::move(errand)));
}

// Those who stand close together leave no gap for the little side-steps that walkers take by themselves.
void CPursuit::GoAside(const CActor& actor, const AgentPoint& goal) {
    constexpr float FIRST_STEP = 90, WIDENING = 30;
    CMoveWorld& moves = actor.game.GetMoves();
    const AgentPoint here = actor.GetPoint();
    const Coord2f ahead = MathNormalize(goal.Xy() - here.Xy());
    const Coord2f left = {-ahead.y, ahead.x};
    const float distance = FIRST_STEP + WIDENING * static_cast<float>(m_detours);
    std::array<AgentPoint, 4> walk;
    const size_t count = moves.GetMap().WalkPath(here, (m_detours++ % 2 ? left : -left) * distance, walk);
    if (count) moves.WalkTo(actor.agent, walk[count - 1], MOVE_RUN);
    m_isOnDetour = true;
}

CPursuit::EProgress CPursuit::Step(CActor& actor, const CActor& target, float reach) {
    constexpr float GOAL_SLACK = 60;
    constexpr uint32_t STANDING_STEPS_MAX = 20, STEPS_PER_RETRY = 5, DETOURS_MAX = 8;
    CMoveWorld& moves = actor.game.GetMoves();
    const bool isWalking = moves.IsWalking(actor.agent);
    if (actor.GetDistance(target) <= reach) {
        if (isWalking) moves.Stop(actor.agent);
        *this = {};
        return ARRIVED;
    }

    m_stepsStanding = isWalking ? 0 : m_stepsStanding + 1;
    if (m_stepsStanding > STANDING_STEPS_MAX || m_detours > DETOURS_MAX) return HOPELESS;
    if (m_isOnDetour && isWalking) return UNDER_WAY;
    const AgentPoint goal = target.GetPoint();
    const bool isStale = std::exchange(m_isOnDetour, false) || !m_goal.IsValid() ||
                         MathLength(goal.Xy() - m_goal.Xy()) > GOAL_SLACK;
    if (!isStale && m_stepsStanding == 1 && moves.WasBlocked(actor.agent)) {
        GoAside(actor, goal);
    } else if (isStale || m_stepsStanding % STEPS_PER_RETRY == 1) {
        m_goal = goal;
        moves.WalkTo(actor.agent, goal, MOVE_RUN, target.agent);
    }
    return UNDER_WAY;
}
