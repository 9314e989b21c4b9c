// A world of agents: discs that walk and turn on one clock, round obstacles and round each other. The same
// operations at the same times give the same bits, so a client repeats its server's world from the messages
// alone. It knows no context, prediction or connection, and belongs to one thread.
//
//     CAgentWorld world(observer);
//     world.SetMapRect(mapRect);
//     world.Create(description).MoveTo(gate);
//     world.Advance(50);
#pragma once

#include <memory>

#include "Engine/Agent/World/AgentCells.h"
#include "Engine/Agent/World/AgentMap.h"
#include "Engine/Agent/World/AgentObject.h"

// Is told in the middle of the agents' operations, so it must leave their world alone until OnSettled.
class IAgentObserver {
public:
    // The agent has begun a segment, has stopped, or was put somewhere.
    virtual void OnMovementChange(CAgent&) {}
    // `touched` is the target agent, where that ended the movement.
    virtual void OnMoveDone(CAgent&, const CAgent* /*touched*/) {}
    virtual void OnMoveStopped(CAgent&) {}
    virtual void OnRotateDone(CAgent&) {}
    virtual void OnRotateStopped(CAgent&) {}
    // While the clock advances: before each timer, and after the last. No operation is running.
    virtual void OnSettled() {}

protected:
    ~IAgentObserver() = default;
};

class CAgentWorld {
public:
    explicit CAgentWorld(IAgentObserver& observer) : m_observer(observer) {}
    CAgentWorld(const CAgentWorld&) = delete;
    CAgentWorld& operator=(const CAgentWorld&) = delete;

    // The map stays the caller's. Null is an open field.
    void SetMap(IAgentMap* map) { m_map = map ? map : &m_openField; }
    IAgentMap& GetMap() const { return *m_map; }
    // The world reaches a little beyond its map. Every agent is inside it.
    void SetMapRect(const RectF& mapRect);
    bool Contains(const AgentPoint& point) const;

    // The id is free and the points are inside.
    CAgent& Create(const AgentMsgCreate& description);
    void Delete(AgentId agent);
    // Also one that was removed, until it is deleted.
    CAgent* Find(AgentId agent) const { return agent < m_agents.Count() ? m_agents[agent].get() : nullptr; }
    // Above all ids that were ever used.
    AgentId GetIdEnd() const { return static_cast<AgentId>(m_agents.Count()); }

    uint32_t GetTime() const { return m_timers.GetTime(); }
    uint32_t GetMsToNextTimer() const { return m_timers.GetMsToNext(); }
    void Advance(uint32_t elapsedMs);
    // Nothing happens in between: all that is going on goes on from the new time.
    void SetTime(uint32_t timeMs);
    void Schedule(CAgentTimer& timer, uint32_t targetMs) { m_timers.Schedule(timer, targetMs); }

private:
    friend class CAgent;

    IAgentObserver& m_observer;
    CAgentOpenField m_openField;
    IAgentMap* m_map = &m_openField;
    RectF m_dims = {0, 0, -1, -1};
    CAgentTimerQueue m_timers;
    bool m_advancing = false;
    CAgentCells m_cells;
    // Two, since a contact asks who stands in the way of its side-step.
    TArray<AgentId> m_neighbours, m_blockers;
    TArray<std::unique_ptr<CAgent>> m_agents;  // by id
};
