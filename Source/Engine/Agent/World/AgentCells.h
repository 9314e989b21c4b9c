// The grid in which agents find their neighbours. Each agent is listed in all cells that its disc touches.
#pragma once

#include "Base/Rtl/Array.h"
#include "Engine/Agent/World/AgentTypes.h"

class CAgentCells {
public:
    static constexpr float CELL_SIZE = 2048;

    // The cells that a disc lies strictly inside of; x1 and y1 are exclusive.
    static RectI GetRect(Coord2f center, float radius);
    static RectF ToWorld(const RectI& cells);

    // Forgets all agents.
    void SetWorldRect(const RectF& world);
    // `listed` is where the agent is listed, and becomes the part of `wanted` that lies in the grid. Returns
    // whether it changed.
    bool Move(AgentId agent, RectI& listed, const RectI& wanted);
    // The agents listed in a rectangle that Move gave, each once and sorted by id.
    void Query(const RectI& cells, TArray<AgentId>& agents) const;

private:
    template <class Function>
    void ForEachIndex(const RectI& cells, Function&& function) const;

    RectI m_dims{};
    TArray<TArray<AgentId>> m_cells;  // row by row, each sorted
};
