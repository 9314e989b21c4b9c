#include "Sandbox/Server/Move/MovePlayer.h"

namespace {

// A client walks on for over two seconds after the server has fallen silent, and its reports travel too.
constexpr float LEAD_MAX_SECONDS = 3.5f;
constexpr uint32_t WATCH_MS = 700;
constexpr float ROUND_A_TREE = 120;

}  // namespace

CMovePlayer::CMovePlayer(CMoveWorld& world, IMsgConn& client, AgentMsgCreate description)
    : m_world(world), m_client(client), m_footing(description.point) {
    description.flags |= AGENT_FLAG_TURN_WHILE_MOVING;
    description.teamRadius = MOVE_BODY_RADIUS;
    world.AddViewer(client);
    m_agent = world.Spawn(description);
}

CMovePlayer::~CMovePlayer() {
    m_world.RemoveViewer(m_client);
    m_world.Despawn(m_agent);
}

void CMovePlayer::On(const CharMsgWalkDirection& msg) {
    const Coord2f wanted = MathNormalize(*msg.motion);
    if (wanted == Coord2f{} || !AcceptReport(msg.start)) return;
    m_world.Order(AgentMsgFacing{m_agent, wanted, *msg.kind});

    std::array<AgentPoint, CHAR_PATH_POINTS> points;
    const Coord2f motion = wanted * std::min(MathLength(*msg.motion), CHAR_PATH_LIMIT);
    const size_t count =
        RouteWalk(m_world.GetPaths(), m_world.GetMesh(), msg.start, motion, PATH_WALK_SLIDE, points);
    if (!count) return;
    // The client's curves are finer than its messages, so the server stands a little beside its line. Even a
    // straight way from there may cross planes that the client's doesn't, and needs a leg for each.
    const float firstSpeed = CharGetWalkSpeed(msg.kind, wanted, points[0].Xy() - msg.start.position, true);
    TArray<MoveLeg> legs = CanWalkStraight(m_world.Get(m_agent).GetPoint(), points[0])
                               ? FindLegs(points[0], {firstSpeed, AGENT_FACING_KEEP})
                               : FindLegs(msg.start, {.facing = AGENT_FACING_KEEP});
    AgentPoint from = msg.start;
    bool isFirstLeg = true;
    for (const AgentPoint& point : std::span(points).first(count)) {
        const Coord2f leg = point.Xy() - std::exchange(from, point).Xy();
        legs.Add({point, {CharGetWalkSpeed(msg.kind, wanted, leg, isFirstLeg), AGENT_FACING_KEEP}});
        isFirstLeg = isFirstLeg && MathLengthSq(leg) <= 1;
    }
    Walk(legs);
}

// No further than the client's own path goes.
void CMovePlayer::On(const CharMsgWalkToPoint& msg) { Walk(FindLegs(msg.goal, MOVE_RUN)); }

void CMovePlayer::On(const CharMsgTurn& msg) {
    const bool isEndless = std::isinf(msg.radians.value);
    const AgentMsgRotateTo turn = {m_agent, msg.radians, isEndless ? msg.rate * CHAR_TURN_RATE : msg.rate};
    if (turn.IsValid()) m_world.Order(turn);
}

// A stop would reach the prediction too, when the player may be running again.
void CMovePlayer::On(const CharMsgReportPosition& msg) {
    if (!AcceptReport(msg.point)) return;
    Walk(FindLegs(msg.point, {.facing = AGENT_FACING_KEEP}));
    m_restPoint = msg.point;
}

// Else the client is put where the server has it.
bool CMovePlayer::AcceptReport(const AgentPoint& point) {
    const AgentPoint here = FindFooting();
    const float leadMax = std::max(m_world.Get(m_agent).GetMaxSpeed(), MOVE_RUN_SPEED) * LEAD_MAX_SECONDS;
    const bool isPossible = m_world.GetMap().GetPathLength(here, point, leadMax) <= leadMax;
    if (!isPossible || here != m_world.Get(m_agent).GetPoint())
        m_world.Teleport(m_agent, isPossible ? point : here);
    return isPossible;
}

// Where he is, or where he last was on the paths. The way on from a side-step minds no wall, and nothing
// leads back from beyond one.
AgentPoint CMovePlayer::FindFooting() {
    AgentPoint here = m_world.Get(m_agent).GetPoint();
    if (PathLocatePoint(m_world.GetPaths(), here)) m_footing = here;
    return m_footing;
}

bool CMovePlayer::CanWalkStraight(const AgentPoint& from, const AgentPoint& to) {
    // Whoever slides along a wall is a hair inside or outside it.
    constexpr float DETOUR_MAX = 1;
    const float straight = MathLength(to.Xy() - from.Xy());
    return m_world.GetMap().GetPathLength(from, to, straight + DETOUR_MAX) <= straight + DETOUR_MAX;
}

TArray<MoveLeg> CMovePlayer::FindLegs(const AgentPoint& goal, MoveGait gait) {
    std::array<AgentPoint, CHAR_PATH_POINTS> corners;
    const size_t count =
        m_world.GetMap().FindPath(m_world.Get(m_agent).GetPoint(), goal, CHAR_PATH_LIMIT, corners);
    TArray<MoveLeg> legs;
    for (const AgentPoint& corner : std::span(corners).first(count)) legs.Add({corner, gait});
    return legs;
}

void CMovePlayer::Walk(std::span<const MoveLeg> legs) {
    // A turn that ends while he walks is never reported.
    if (m_world.Get(m_agent).IsRotating()) m_world.Order(AgentMsgRotateStop{m_agent});
    m_world.WalkLegs(m_agent, legs);
    m_wasBlocked = false;
    m_restPoint = AGENT_INVALID_POSITION;
    m_world.Schedule(m_watch, WATCH_MS);
}

// What blocked a player on the server may not have blocked him on his client, which then has nothing more to
// report. One who has been quiet for a whole watch since is told where he stands. That is where he said, if
// it is close: a walker brushes into a tree and may stop there, but no walk can be aimed at such a place.
void CMovePlayer::Watch() {
    const AgentPoint here = FindFooting();
    const bool isClose = m_restPoint.IsValid() && MathLength(m_restPoint.Xy() - here.Xy()) <= ROUND_A_TREE;
    if (m_wasBlocked) return m_world.Teleport(m_agent, isClose ? m_restPoint : here);
    m_wasBlocked = m_world.WasBlocked(m_agent);
    if (m_wasBlocked || m_world.IsWalking(m_agent)) m_world.Schedule(m_watch, WATCH_MS);
}
