// The life of a town: people who stroll between its spots, pause and face each other; a patrol that keeps its
// file; dogs that follow somebody; and a few who run and stop like players. The same seed gives the same day.
//
//     const CTownsfolk folk(world, {.spots = spots});
#pragma once

#include <list>

#include "Base/Rtl/Random.h"
#include "Sandbox/Server/Move/MoveWorld.h"

enum ETownRole : uint8_t { TOWN_ROLE_STROLLER, TOWN_ROLE_RUNNER, TOWN_ROLE_GUARD, TOWN_ROLE_DOG };

struct TownsfolkPlan {
    TArray<AgentPoint> spots;  // two or more, which can all be reached
    uint32_t strollers = 22, runners = 3, guards = 4, dogs = 1;
    uint32_t seed = 1;
    // Puts one of the people into the world, where he then stays. Without this they are plain persons.
    std::function<AgentId(ETownRole role, uint32_t number, const AgentPoint& point)> spawn = {};
    // The point, or one beside it where nobody stands. Without this they may halt in each other.
    std::function<AgentPoint(const AgentPoint& point)> findRoom = [](const AgentPoint& point) {
        return point;
    };
};

// The people are in the world, which outlives this, as long as this lives.
class CTownsfolk {
public:
    CTownsfolk(CMoveWorld& world, TownsfolkPlan plan);
    ~CTownsfolk();

    TArray<AgentId> GetAgents(ETownRole role) const;

private:
    struct Person {
        Person(CTownsfolk& town, ETownRole role, AgentId agent);

        const ETownRole role;
        const AgentId agent;
        CAgentTimer thought;
        bool isPausing = true;
        uint32_t giveUpMs = 0;                     // by then he should have arrived
        AgentId master = 0;                        // of a dog
        AgentPoint post = AGENT_INVALID_POSITION;  // where a guard is about to go
    };

    void Add(ETownRole role, uint32_t number, const AgentPoint& near);
    const AgentPoint& PickSpot();
    AgentPoint PickPointNear(const AgentPoint& spot);
    uint32_t Between(int32_t lowMs, int32_t highMs);

    // Each returns the time until the next thought.
    uint32_t Think(Person& person);
    uint32_t Stroll(Person& person);
    uint32_t Run(Person& person);
    uint32_t Patrol(Person& person);
    uint32_t Follow(Person& person);

    void SetOut(Person& person, const AgentPoint& goal, MoveGait gait);
    bool IsUnderWay(const Person& person);
    void MeetNeighbour(const Person& person);
    void PlanRound();

    CMoveWorld& m_world;
    const TownsfolkPlan m_plan;
    CRandom m_random;
    std::list<Person> m_people;
    TArray<Person*> m_guards;  // in their file
    size_t m_patrolSpot = 0;
};
