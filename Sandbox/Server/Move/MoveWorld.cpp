#include "Sandbox/Server/Move/MoveWorld.h"

#include "Base/Rtl/Angle.h"
#include "Engine/Map/Path/PathData.h"
#include "Vq/Protocol/AgentDefs.h"
#include "Vq/Protocol/CharMoveMsg.h"

namespace {

constexpr uint32_t TICK_MS = 50;
constexpr uint32_t TICKS_PER_POSITION_CHECK = 1000 / TICK_MS;
constexpr AgentId AGENTS_IN_A_ROUND = 500;
constexpr float LONGEST_WAY = 100'000;

bool IsAt(const AgentPoint& a, const AgentPoint& b) {
    return a.plane == b.plane && MathLengthSq(a.Xy() - b.Xy()) <= 1;
}

}  // namespace

AgentMsgCreate MoveDescribePerson(const AgentPoint& point, uint32_t defData) {
    constexpr uint32_t TEAM_TOWN = 0x6E776F74;  // "town"
    AgentMsgCreate person = {};
    person.defData = defData;
    person.def = VQ_AGENTDEF_CHAR;
    person.flags = AGENT_FLAG_SOLID;
    person.point = AgentMsgFromPoint(point);
    person.direction = Coord2f{0, 1};
    person.facing = AGENT_FACING_FORWARD;
    person.maxSpeed = MOVE_RUN_SPEED;
    person.moveSpeed = AGENT_MAX_MOVE_SPEED;
    person.boundingRadius = MOVE_BODY_RADIUS;
    person.teamToken = TEAM_TOWN;
    // Each side-step that only one of a client's two worlds takes ends in a correction that shows, and with
    // any radius at all two who reach a corner at once block each other.
    person.teamRadius = 0.0f;
    person.targetPoint = person.segmentPoint = AgentMsgFromPoint(AGENT_INVALID_POSITION);
    return person;
}

CMoveWorld::CMoveWorld(CNetLoop& loop, std::shared_ptr<const PathStaticData> paths, uint32_t startTimeMs)
    : m_loop(loop),
      m_path(std::move(paths)),
      m_loopToWorldMs(startTimeMs - static_cast<uint32_t>(loop.GetMs())),
      m_toldTimeMs(startTimeMs) {
    m_world.SetMap(&m_map);
    m_world.SetMapRect(m_path.data->params.rect);
    m_world.SetTime(startTimeMs);
    m_ruleTimers.Shift(startTimeMs);
    Schedule(m_tick, TICK_MS);
}

CMoveWorld::CStep::CStep(CMoveWorld& world) : m_world(world) {
    if (!world.m_stepDepth++) world.CatchUp();
}

// An order that waited for a tick would make a walker halt at each bend, so the alarm is set to the
// millisecond.
CMoveWorld::CStep::~CStep() {
    if (m_world.m_stepDepth == 1) {
        m_world.GoOnFromHalts();
        m_world.m_alarm.Start(m_world.GetMsToNextEvent(), [&world = m_world] { world.OnAlarm(); });
    }
    --m_world.m_stepDepth;
}

uint32_t CMoveWorld::GetMsToNextEvent() const {
    // The rules' clock stands still between their turns.
    const uint32_t rulesMs = m_ruleTimers.GetMsToNext(),
                   passedMs = m_world.GetTime() - m_ruleTimers.GetTime();
    return std::min(m_world.GetMsToNextTimer(), rulesMs - std::min(rulesMs, passedMs));
}

// Rules have their turn from here alone: whoever asks for the present may be in the midst of a change that
// they mustn't see half done.
void CMoveWorld::OnAlarm() {
    const CStep step(*this);
    while (m_ruleTimers.RunNext(m_world.GetTime())) GoOnFromHalts();
}

// A client runs all timers of an instant before it takes the next order, and so does this.
void CMoveWorld::CatchUp() {
    const uint32_t nowMs = static_cast<uint32_t>(m_loop.GetMs()) + m_loopToWorldMs;
    while (m_world.GetTime() != nowMs || !m_world.GetMsToNextTimer()) {
        m_world.Advance(std::min(nowMs - m_world.GetTime(), m_world.GetMsToNextTimer()));
        m_hasAdvancedUntold = true;
        GoOnFromHalts();
    }
}

void CMoveWorld::Broadcast(const MsgDef& def, std::span<const std::byte> bytes) {
    for (const Viewer& viewer : m_viewers) viewer.conn->Send(def, bytes);
}

void CMoveWorld::TellTime() {
    if (!std::exchange(m_hasAdvancedUntold, false)) return;
    const uint32_t nowMs = m_world.GetTime();
    Tell(AgentMsgTimeAdvance{nowMs - std::exchange(m_toldTimeMs, nowMs)});
}

void CMoveWorld::Sync() {
    const CStep step(*this);
    TellTime();
}

void CMoveWorld::OnTick() {
    TellTime();
    if (++m_ticks % TICKS_PER_POSITION_CHECK == 0) CheckPositions();
    Schedule(m_tick, TICK_MS);
}

void CMoveWorld::CheckPositions() {
    for (const Viewer& viewer : m_viewers)
        for (AgentId id = 1; id < m_world.GetIdEnd(); ++id)
            if (const CAgent* agent = m_world.Find(id); agent && !viewer.metWalking.Test(id))
                MsgConnSend(*viewer.conn, AgentMsgPositionCheck{id, agent->GetPositionHash()});
}

void CMoveWorld::AddViewer(IMsgConn& conn) {
    if (std::ranges::count(m_viewers, &conn, &Viewer::conn)) return;
    const CStep step(*this);
    TellTime();
    Viewer viewer = {&conn, {}};
    MsgConnSend(conn, AgentMsgTimeSet{m_world.GetTime()});
    for (AgentId id = 1; id < m_world.GetIdEnd(); ++id) {
        const CAgent* agent = m_world.Find(id);
        if (!agent) continue;
        MsgConnSend(conn, agent->Describe());
        if (const auto rotation = agent->DescribeRotation()) MsgConnSend(conn, *rotation);
        if (agent->IsMoving()) viewer.metWalking.Set(id);
    }
    m_viewers.Add(std::move(viewer));
}

void CMoveWorld::RemoveViewer(IMsgConn& conn) {
    m_viewers.RemoveIf([&](const Viewer& viewer) { return viewer.conn == &conn; });
}

// Ids go round, so that what still names a removed agent doesn't meet a new one at once.
AgentId CMoveWorld::ReserveAgent() {
    if (m_lastAgent >= AGENTS_IN_A_ROUND) m_lastAgent = 0;
    do ++m_lastAgent;
    while (m_world.Find(m_lastAgent) || m_reserved.Test(m_lastAgent));
    m_reserved.Set(m_lastAgent);
    return m_lastAgent;
}

AgentId CMoveWorld::Spawn(AgentMsgCreate description) {
    const CStep step(*this);
    if (!description.agent) description.agent = ReserveAgent();
    m_reserved.Clear(description.agent);
    description.timeBase = m_world.GetTime();
    Tell(description);
    return m_world.Create(description).GetId();
}

void CMoveWorld::Despawn(AgentId agent) {
    const CStep step(*this);
    Tell(AgentMsgRemove{agent});
    m_world.Delete(agent);
    m_walks.erase(agent);
}

const CAgent& CMoveWorld::Get(AgentId agent) {
    const CStep step(*this);
    return *m_world.Find(agent);
}

uint32_t CMoveWorld::GetTime() {
    const CStep step(*this);
    return m_world.GetTime();
}

void CMoveWorld::Schedule(CAgentTimer& timer, uint32_t delayMs) {
    const CStep step(*this);
    m_ruleTimers.Schedule(timer, m_world.GetTime() + delayMs);
}

void CMoveWorld::WalkLegs(AgentId agent, std::span<const MoveLeg> legs) {
    const CStep step(*this);
    Walk& walk = m_walks[agent];
    walk.legs.assign(legs.begin(), legs.end());
    walk.goal = AGENT_INVALID_POSITION;
    walk.targetAgent = 0;
    StartLeg(agent);
}

void CMoveWorld::WalkTo(AgentId agent, const AgentPoint& goal, MoveGait gait, AgentId targetAgent) {
    const CStep step(*this);
    m_walks[agent].goal = goal;
    m_walks[agent].targetAgent = targetAgent;
    FindLegs(agent, gait);
    StartLeg(agent);
}

void CMoveWorld::FindLegs(AgentId agent, MoveGait gait) {
    Walk& walk = m_walks[agent];
    std::array<AgentPoint, CHAR_PATH_POINTS> corners;
    const size_t count = m_map.FindPath(m_world.Find(agent)->GetPoint(), walk.goal, LONGEST_WAY, corners);
    walk.legs.clear();
    for (const AgentPoint& corner : std::span(corners).first(count)) walk.legs.push_back({corner, gait});
    if (count < corners.size()) walk.goal = AGENT_INVALID_POSITION;
}

void CMoveWorld::StartLeg(AgentId id) {
    const CAgent& agent = *m_world.Find(id);
    Walk& walk = m_walks[id];
    walk.wasBlocked = false;
    while (walk.legs.size() > 1 && IsAt(walk.legs.front().point, agent.GetPoint())) walk.legs.pop_front();
    if (walk.legs.empty()) return;
    const auto [point, gait] = walk.legs.front();
    if (gait.speed != agent.GetMoveSpeed() || gait.facing != agent.GetFacing())
        Order(AgentMsgMoveParams{id, gait.speed, gait.facing});
    const auto plane = static_cast<uint16_t>(agent.GetPoint().plane);
    if (walk.targetAgent)
        Order(AgentMsgMoveToAgent{id, AgentMsgFromPoint(point), plane, walk.targetAgent});
    else
        Order(AgentMsgMoveTo{id, AgentMsgFromPoint(point), plane});
}

void CMoveWorld::OnMovementChange(CAgent& agent) {
    if (agent.IsMoving()) return;
    m_halted.push_back(agent.GetId());
    for (Viewer& viewer : m_viewers) viewer.metWalking.Clear(agent.GetId());
}

void CMoveWorld::OnMoveDone(CAgent& agent, const CAgent* touched) {
    if (touched) m_walks[agent.GetId()].legs.clear();
}

void CMoveWorld::GoOnFromHalts() {
    for (; !m_halted.empty(); m_halted.pop_front()) {
        const CAgent* agent = m_world.Find(m_halted.front());
        if (!agent) continue;
        Walk& walk = m_walks[agent->GetId()];
        // An agent that is held in place keeps its target, and goes on when it has its speed back.
        if (agent->GetTargetPoint().IsValid() || walk.legs.empty()) continue;
        // Clients learn that it stands only when their clock gets here.
        TellTime();
        const MoveLeg walked = walk.legs.front();
        walk.legs.pop_front();
        if (agent->GetPoint() != walked.point) {
            walk.legs.clear();
            walk.wasBlocked = true;
            continue;
        }
        if (walk.legs.empty() && walk.goal.IsValid()) FindLegs(agent->GetId(), walked.gait);
        StartLeg(agent->GetId());
    }
}

bool CMoveWorld::WasBlocked(AgentId agent) {
    const CStep step(*this);
    return m_walks[agent].wasBlocked;
}

void CMoveWorld::Stop(AgentId agent) {
    const CStep step(*this);
    WalkLegs(agent, {});
    Order(AgentMsgMoveStop{agent});
}

void CMoveWorld::Teleport(AgentId agent, const AgentPoint& point) {
    const CStep step(*this);
    WalkLegs(agent, {});
    Order(AgentMsgPlace{agent, AgentMsgFromPoint(point)});
}

void CMoveWorld::TurnTowards(AgentId agent, Coord2f point) {
    const Coord2f way = point - Get(agent).GetPoint().Xy();
    Order(AgentMsgRotateTo{agent, std::clamp(MathHeading(way), -MATH_PI, MATH_PI), 2 * CHAR_TURN_RATE});
}
