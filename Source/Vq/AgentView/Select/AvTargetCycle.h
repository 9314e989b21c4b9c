// Steps from one target to the next. It remembers the order in which agents were visited, so that each gets
// its turn although all of them move. Finds nobody without a controlled agent.
#pragma once

#include "Vq/AgentView/Core/AvAgent.h"

class CAvManager;
struct AvSettings;

class CAvTargetCycle {
public:
    enum EDirection { BACKWARD = -1, FORWARD = 1 };

    CAvTargetCycle(const CAvManager& manager, const AvSettings& settings)
        : m_manager(manager), m_settings(settings) {}

    AgentId Nearest(uint32_t filter);
    // FORWARD is from near to far, and on the screen from left to right.
    AgentId Step(uint32_t filter, EDirection direction);
    // Goes on from the last one found, or without one from the middle of the screen.
    AgentId StepOnScreen(uint32_t filter, EDirection direction);

    void Reset();
    void OnRemove(AgentId agent);

private:
    enum ETies { TIES_TO_FIRST, TIES_TO_LAST };  // decided by agent id

    bool Begin(uint32_t filter);
    // A lower score is nearer. Nothing for an agent that doesn't count.
    std::optional<float> Score(AgentId agent) const;
    std::optional<Coord2f> Project(const CAvAgent& view) const;
    AgentId WalkVisited(EDirection direction);
    AgentId FindUnvisited(EDirection direction, ETies ties) const;
    AgentId Visit(AgentId agent, EDirection direction);

    const CAvManager& m_manager;
    const AvSettings& m_settings;
    uint32_t m_filter = 0;
    Coord2f m_origin{}, m_heading{};
    AgentId m_current = 0;
    std::vector<AgentId> m_visited;
};
