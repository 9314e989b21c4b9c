#include "Sandbox/Server/Move/Townsfolk.h"

#include "Base/Rtl/Angle.h"

#include <algorithm>

namespace {

constexpr uint32_t LOOK_MS = 400;  // between two looks at a walk
constexpr uint32_t BRAKING_MS = 150;
constexpr float SPOT_RADIUS = 140;
constexpr float TALKING_DISTANCE = 220;
constexpr float DOG_DISTANCE = 150;
constexpr float FILE_DISTANCE = 80;
constexpr uint32_t FILE_GAP_MS = 1000 * FILE_DISTANCE / MOVE_STROLL_SPEED;
constexpr float LONGEST_STROLL = 50'000;

// So far before the end of a way, which has its start as its first point.
AgentPoint GetPointBeforeEnd(std::span<const AgentPoint> way, float distance) {
    for (size_t i = way.size() - 1; i; --i) {
        const Coord2f back = way[i - 1].Xy() - way[i].Xy();
        const float length = MathLength(back);
        if (distance < length) {
            const Coord2f at = way[i].Xy() + back * (distance / length);
            return {at.x, at.y, way[i - 1].plane};
        }
        distance -= length;
    }
    return way.front();
}

}  // namespace

CTownsfolk::Person::Person(CTownsfolk& town, ETownRole role, AgentId agent)
    : role(role),
      agent(agent),
      thought([this, &town] { town.m_world.Schedule(thought, town.Think(*this)); }, agent) {}

CTownsfolk::CTownsfolk(CMoveWorld& world, TownsfolkPlan plan)
    : m_world(world), m_plan(std::move(plan)), m_random(m_plan.seed) {
    ASSERT(m_plan.spots.Count() >= 2 && m_plan.dogs <= m_plan.strollers);
    for (uint32_t i = 0; i < m_plan.strollers; ++i) {
        Add(TOWN_ROLE_STROLLER, i, PickSpot());
        if (i >= m_plan.dogs) continue;
        const AgentId master = m_people.back().agent;
        Add(TOWN_ROLE_DOG, i, world.Get(master).GetPoint());
        m_people.back().master = master;
    }
    for (uint32_t i = 0; i < m_plan.runners; ++i) Add(TOWN_ROLE_RUNNER, i, PickSpot());
    for (uint32_t i = 0; i < m_plan.guards; ++i) {
        Add(TOWN_ROLE_GUARD, i, m_plan.spots[m_patrolSpot]);
        m_guards.Add(&m_people.back());
    }
}

CTownsfolk::~CTownsfolk() {
    for (Person& person : m_people) person.thought.Cancel();
    if (m_plan.spawn) return;
    for (const Person& person : m_people) m_world.Despawn(person.agent);
}

TArray<AgentId> CTownsfolk::GetAgents(ETownRole role) const {
    TArray<AgentId> agents;
    for (const Person& person : m_people)
        if (person.role == role) agents.Add(person.agent);
    return agents;
}

void CTownsfolk::Add(ETownRole role, uint32_t number, const AgentPoint& near) {
    const AgentPoint point = PickPointNear(near);
    const AgentId agent =
        m_plan.spawn ? m_plan.spawn(role, number, point) : m_world.Spawn(MoveDescribePerson(point));
    m_world.Schedule(m_people.emplace_back(*this, role, agent).thought, Between(1, 3000));
}

uint32_t CTownsfolk::Between(int32_t lowMs, int32_t highMs) {
    return static_cast<uint32_t>(m_random.GetRange(lowMs, highMs));
}

const AgentPoint& CTownsfolk::PickSpot() {
    return m_plan.spots[m_random.GetUnsigned() % m_plan.spots.Count()];
}

// A few steps from the spot, on its side of every wall.
AgentPoint CTownsfolk::PickPointNear(const AgentPoint& spot) {
    const float radians = m_random.GetFloat() * 2 * MATH_PI,
                distance = std::sqrt(m_random.GetFloat()) * SPOT_RADIUS;
    std::array<AgentPoint, 4> walk;
    const size_t count = m_world.GetMap().WalkPath(spot, MathFromHeading(radians) * distance, walk);
    return m_plan.findRoom(count && m_world.GetMap().ValidatePoint(walk[count - 1]) ? walk[count - 1] : spot);
}

uint32_t CTownsfolk::Think(Person& person) {
    switch (person.role) {
        case TOWN_ROLE_STROLLER: return Stroll(person);
        case TOWN_ROLE_RUNNER: return Run(person);
        case TOWN_ROLE_GUARD: return Patrol(person);
        default: return Follow(person);
    }
}

void CTownsfolk::SetOut(Person& person, const AgentPoint& goal, MoveGait gait) {
    constexpr float PATIENCE = 1.5f;
    const float length =
        m_world.GetMap().GetPathLength(m_world.Get(person.agent).GetPoint(), goal, LONGEST_STROLL);
    person.giveUpMs = m_world.GetTime() + LOOK_MS +
                      static_cast<uint32_t>(1000 * PATIENCE * length / (gait.speed * MOVE_RUN_SPEED));
    person.isPausing = false;
    m_world.WalkTo(person.agent, goal, gait);
}

// Whoever makes no progress isn't, though his feet may move.
bool CTownsfolk::IsUnderWay(const Person& person) {
    return m_world.IsWalking(person.agent) && AgentTimeDiff(m_world.GetTime(), person.giveUpMs) < 0;
}

uint32_t CTownsfolk::Stroll(Person& person) {
    if (IsUnderWay(person)) return LOOK_MS;
    if (person.isPausing || m_world.IsWalking(person.agent) || m_world.WasBlocked(person.agent)) {
        SetOut(person, PickPointNear(PickSpot()), MOVE_STROLL);
        return LOOK_MS;
    }
    person.isPausing = true;
    MeetNeighbour(person);
    return Between(3000, 12'000);
}

void CTownsfolk::MeetNeighbour(const Person& person) {
    const Coord2f here = m_world.Get(person.agent).GetPoint().Xy();
    for (const Person& other : m_people) {
        if (&other == &person || other.role != TOWN_ROLE_STROLLER || !other.isPausing) continue;
        const Coord2f there = m_world.Get(other.agent).GetPoint().Xy();
        if (MathLength(there - here) > TALKING_DISTANCE) continue;
        m_world.TurnTowards(person.agent, there);
        return m_world.TurnTowards(other.agent, here);
    }
}

// A runner sets out for somewhere, and changes his mind on the way.
uint32_t CTownsfolk::Run(Person& person) {
    if (person.isPausing) {
        SetOut(person, PickPointNear(PickSpot()), MOVE_RUN);
        return Between(600, 5000);
    }
    person.isPausing = true;
    // A few steps on, so that those who watch from afar hear of it before they have seen him pass the place.
    if (const CAgent& agent = m_world.Get(person.agent); agent.IsMoving())
        m_world.WalkLegs(person.agent,
                         std::array{MoveLeg{agent.GetPointAt(m_world.GetTime() + BRAKING_MS), MOVE_RUN}});
    return Between(300, 4000);
}

uint32_t CTownsfolk::Patrol(Person& person) {
    if (person.post.IsValid())
        SetOut(person, std::exchange(person.post, AGENT_INVALID_POSITION), MOVE_STROLL);
    const auto isBusy = [&](const Person* guard) { return guard->post.IsValid() || IsUnderWay(*guard); };
    if (&person != m_guards[0] || std::ranges::any_of(m_guards, isBusy)) return LOOK_MS;
    if (!std::exchange(person.isPausing, true)) return Between(1500, 3000);
    PlanRound();
    return 1;
}

// Each guard sets out a little after the one before him, and halts a little behind him.
void CTownsfolk::PlanRound() {
    m_patrolSpot = (m_patrolSpot + 1) % m_plan.spots.Count();
    std::array<AgentPoint, 32> way = {m_world.Get(m_guards[0]->agent).GetPoint()};
    const size_t count = 1 + m_world.GetMap().FindPath(way[0], m_plan.findRoom(m_plan.spots[m_patrolSpot]),
                                                       LONGEST_STROLL, std::span(way).subspan(1));
    for (uint32_t i = 0; i < m_guards.Count(); ++i) {
        m_guards[i]->post =
            GetPointBeforeEnd(std::span(way).first(count), static_cast<float>(i) * FILE_DISTANCE);
        m_world.Schedule(m_guards[i]->thought, i * FILE_GAP_MS);
    }
}

uint32_t CTownsfolk::Follow(Person& person) {
    constexpr float HEEL = 70;
    const AgentPoint master = m_world.Get(person.master).GetPoint();
    const Coord2f way = m_world.Get(person.agent).GetPoint().Xy() - master.Xy();
    if (const float distance = MathLength(way); distance > DOG_DISTANCE) {
        const Coord2f at = master.Xy() + way * (HEEL / distance);
        const AgentPoint heel = {at.x, at.y, master.plane};
        m_world.WalkTo(person.agent, m_world.GetMap().ValidatePoint(heel) ? m_plan.findRoom(heel) : heel,
                       distance > 2 * DOG_DISTANCE ? MOVE_RUN : MOVE_STROLL);
    }
    return Between(600, 1000);
}
