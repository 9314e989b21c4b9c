#include "Base/Spatial/GridWalker.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Base/Rtl/Math.h"

namespace {

constexpr double NEVER = std::numeric_limits<double>::infinity();

// What is not a number becomes 0.
int32_t ClampToInt(double value, int32_t most) {
    return value > 0 ? static_cast<int32_t>(std::min<double>(value, most)) : 0;
}

}  // namespace

void GridWalker::Axis::Aim(double from, double by) {
    start = (from - origin) / cellSize;
    delta = by / cellSize;
}

void GridWalker::Axis::Clip(int32_t count, double& entry, double& exit) const {
    if (!std::isfinite(start + delta) || (delta == 0 && (start < 0 || start > count))) {
        exit = -NEVER;
    } else if (delta != 0) {
        const double first = -start / delta, last = (count - start) / delta;
        entry = std::max(entry, std::min(first, last));
        exit = std::min(exit, std::max(first, last));
    }
}

void GridWalker::Axis::Enter(int32_t newCell) {
    cell = newCell;
    crossing = delta == 0 ? NEVER : (cell + (delta > 0) - start) / delta;
}

GridWalker::GridWalker(const RectF& grid, Coord2i dims)
    : m_dims(dims),
      m_column{grid.x0, double{grid.Width()} / dims.x},
      m_row{grid.y1, -double{grid.Height()} / dims.y} {}

bool GridWalker::Start(Coord2f from, Coord2f to) {
    m_allowed = {0, 0, m_dims.x, m_dims.y};
    m_column.Aim(from.x, double{to.x} - from.x);
    m_row.Aim(from.y, double{to.y} - from.y);
    return Begin(1);
}

bool GridWalker::StartCircle(Coord2f point, Coord2f direction, const RectF& bounds) {
    const auto inCells = [](const Axis& axis, float at) { return (at - axis.origin) / axis.cellSize; };
    m_allowed = {ClampToInt(inCells(m_column, bounds.x0), m_dims.x),
                 ClampToInt(inCells(m_row, bounds.y1), m_dims.y),
                 ClampToInt(std::ceil(inCells(m_column, bounds.x1)), m_dims.x),
                 ClampToInt(std::ceil(inCells(m_row, bounds.y0)), m_dims.y)};
    m_column.Aim(point.x, direction.x);
    m_row.Aim(point.y, direction.y);
    return Begin(std::numeric_limits<double>::max());
}

bool GridWalker::Begin(double end) {
    m_entry = 0;
    m_end = end;
    // The right and the top edge belong to the grid only for what leads away from them.
    if (m_column.delta == 0 && m_row.delta == 0 && (m_column.start >= m_dims.x || m_row.start <= 0))
        return false;
    m_column.Clip(m_dims.x, m_entry, end);
    m_row.Clip(m_dims.y, m_entry, end);
    if (m_entry > end) return false;
    m_column.Enter(ClampToInt(m_column.start + m_column.delta * m_entry, m_dims.x - 1));
    m_row.Enter(ClampToInt(m_row.start + m_row.delta * m_entry, m_dims.y - 1));
    return IsAllowed();
}

bool GridWalker::Next() {
    Axis& axis = m_row.crossing <= m_column.crossing ? m_row : m_column;
    if (axis.crossing > m_end) return false;
    m_entry = std::max(m_entry, axis.crossing);
    axis.Enter(axis.cell + (axis.delta > 0 ? 1 : -1));
    return IsAllowed();
}

bool GridWalker::IsAllowed() const { return MathRectContains(m_allowed, {m_column.cell, m_row.cell}); }

RectF GridWalker::GetRect() const {
    const auto edge = [](const Axis& axis, int32_t at) {
        return static_cast<float>(axis.origin + axis.cellSize * at);
    };
    return {edge(m_column, m_column.cell), edge(m_row, m_row.cell + 1), edge(m_column, m_column.cell + 1),
            edge(m_row, m_row.cell)};
}

double GridWalker::GetExit() const {
    return std::max(m_entry, std::min({m_column.crossing, m_row.crossing, m_end}));
}
