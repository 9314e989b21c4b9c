#include "Vq/AgentView/Fx/AvTrail.h"

#include "Base/Rtl/Math.h"

static constexpr float STEPS = 63;  // across a cell

CAvTrail::CAvTrail(const RectF& mapRect)
    : m_rect(mapRect), m_dims{int32_t(mapRect.Width() / CELL) + 1, int32_t(mapRect.Height() / CELL) + 1} {
    m_entries.SetCount(size_t(m_dims.x * m_dims.y));
}

void CAvTrail::Record(Coord2f point) {
    if (!MathRectContains(m_rect, point)) return;
    const Coord2f at = {(point.x - m_rect.x0) / CELL, (point.y - m_rect.y0) / CELL};
    const Coord2i cell = {int32_t(at.x), int32_t(at.y)};
    if (GetPoint(cell)) return;
    for (int32_t dy = -1; dy <= 1; ++dy)
        for (int32_t dx = -1; dx <= 1; ++dx)
            if (const auto other = GetPoint(cell + Coord2i{dx, dy});
                other && MathLength(*other - point) < CELL)
                return;
    m_entries[size_t(cell.y * m_dims.x + cell.x)] = {true, uint8_t((at.x - float(cell.x)) * STEPS),
                                                     uint8_t((at.y - float(cell.y)) * STEPS)};
}

std::optional<Coord2f> CAvTrail::GetPoint(Coord2i cell) const {
    if (cell.x < 0 || cell.x >= m_dims.x || cell.y < 0 || cell.y >= m_dims.y) return std::nullopt;
    const Entry& entry = m_entries[size_t(cell.y * m_dims.x + cell.x)];
    if (!entry.isSet) return std::nullopt;
    return Coord2f{m_rect.x0 + (float(cell.x) + entry.x / STEPS) * CELL,
                   m_rect.y0 + (float(cell.y) + entry.y / STEPS) * CELL};
}
