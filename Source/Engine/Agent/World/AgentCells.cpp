#include "Engine/Agent/World/AgentCells.h"

#include <algorithm>

#include "Base/Rtl/Math.h"

namespace {

constexpr RectI LARGEST_GRID = {-128, -128, 128, 128};

RectI Clamp(const RectI& rect, const RectI& into) {
    return {std::clamp(rect.x0, into.x0, into.x1), std::clamp(rect.y0, into.y0, into.y1),
            std::clamp(rect.x1, into.x0, into.x1), std::clamp(rect.y1, into.y0, into.y1)};
}

int32_t GetCell(float position) {
    return MathFloorToInt(std::clamp<float>(position / CAgentCells::CELL_SIZE, INT16_MIN, INT16_MAX));
}

}  // namespace

RectI CAgentCells::GetRect(Coord2f center, float radius) {
    return {-GetCell(radius - center.x) - 1, -GetCell(radius - center.y) - 1, GetCell(center.x + radius) + 1,
            GetCell(center.y + radius) + 1};
}

RectF CAgentCells::ToWorld(const RectI& cells) {
    const auto edge = [](int32_t cell) { return static_cast<float>(cell) * CELL_SIZE; };
    return {edge(cells.x0), edge(cells.y0), edge(cells.x1), edge(cells.y1)};
}

void CAgentCells::SetWorldRect(const RectF& world) {
    m_dims = Clamp({GetCell(world.x0), GetCell(world.y0), GetCell(world.x1) + 1, GetCell(world.y1) + 1},
                   LARGEST_GRID);
    m_cells.Clear();
    m_cells.SetCount(static_cast<size_t>(m_dims.Width() * m_dims.Height()));
}

template <class Function>
void CAgentCells::ForEachIndex(const RectI& cells, Function&& function) const {
    for (int32_t y = cells.y0; y < cells.y1; ++y)
        for (int32_t x = cells.x0; x < cells.x1; ++x)
            function(static_cast<size_t>((y - m_dims.y0) * m_dims.Width() + x - m_dims.x0));
}

bool CAgentCells::Move(AgentId agent, RectI& listed, const RectI& wanted) {
    const RectI clamped = MathRectIsEmpty(wanted) ? RectI{} : Clamp(wanted, m_dims);
    if (clamped == listed) return false;
    const auto findPlace = [&](size_t cell) {
        return static_cast<size_t>(std::ranges::lower_bound(m_cells[cell], agent) - m_cells[cell].begin());
    };
    ForEachIndex(listed, [&](size_t cell) { m_cells[cell].RemoveAt(findPlace(cell)); });
    ForEachIndex(clamped, [&](size_t cell) { m_cells[cell].Insert(findPlace(cell), agent); });
    listed = clamped;
    return true;
}

void CAgentCells::Query(const RectI& cells, TArray<AgentId>& agents) const {
    agents.Clear();
    ForEachIndex(cells, [&](size_t cell) { agents.Append(m_cells[cell]); });
    if (cells.Width() * cells.Height() == 1) return;
    std::ranges::sort(agents);
    agents.SetCount(static_cast<size_t>(std::unique(agents.begin(), agents.end()) - agents.begin()));
}
