// The last few seconds of one agent's movement, as straight motions that join.
#pragma once

#include <optional>

#include "Engine/Agent/World/AgentMap.h"
#include "Engine/Agent/World/AgentObject.h"

// How far a predicted agent may be from its history, in time and in space, before it is put back.
constexpr int32_t AGENT_TOLERANCE_MS = 250;
constexpr float AGENT_TOLERANCE_DISTANCE = 25;

class CAgentHistory {
public:
    // Where an agent should be by the history, and how it goes on from there.
    struct Place {
        AgentPoint point;
        AgentPoint next = AGENT_INVALID_POSITION;
        float moveSpeed = AGENT_MAX_MOVE_SPEED;
        EAgentFacing facing = AGENT_FACING_KEEP;
    };

    bool IsEmpty() const { return m_nodes.IsEmpty(); }
    size_t Count() const { return m_nodes.Count(); }
    uint32_t GetNewestTime() const { return m_nodes.Top().timeMs; }
    void Clear() { m_nodes.Clear(); }
    void Shift(uint32_t ms);

    // Adds what the agent does from its world's time on.
    void Record(const CAgent& agent, uint32_t nowMs);
    // The place within the tolerances that is nearest to an agent, or else the place at that time. Forgets
    // what lies before it.
    std::optional<Place> Follow(uint32_t timeMs, Coord2f position, bool isStanding);
    // Whether the history led past a point, on the same side of all walls. If so it forgets what lies before.
    bool Passes(const AgentPoint& point, IAgentMap& map);

private:
    struct Node {
        uint32_t timeMs;
        AgentPoint point;
        Coord2f velocity;
        float maxSpeed;
        float moveSpeed;
        EAgentFacing facing;
    };
    // A node, with the next one's start as its end.
    struct Motion : Node {
        AgentPoint end;
        uint32_t endMs;

        bool IsMoving() const { return velocity != Coord2f{}; }
        Place GetPlaceAt(uint32_t time) const;
        std::optional<Place> FindNearest(uint32_t time, Coord2f position) const;
    };

    Motion GetMotion(size_t index) const;

    TArray<Node> m_nodes;  // the oldest first
    AgentPoint m_end;
    uint32_t m_endMs = 0;
};
