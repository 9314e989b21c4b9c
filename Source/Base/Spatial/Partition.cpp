#include "Base/Spatial/Partition.h"

#include <algorithm>
#include <cmath>

#include "Base/Rtl/Math.h"

namespace {

template <class Visitor>
void ForEachCell(const TRect<uint32_t>& cells, Visitor&& visit) {
    for (uint32_t y = cells.y0; y < cells.y1; ++y)
        for (uint32_t x = cells.x0; x < cells.x1; ++x) visit(Coord2u{x, y});
}

}  // namespace

PartitionEntry::~PartitionEntry() {
    if (m_partition) m_partition->Remove(*this);
}

void CPartition::Create(const RectF& map, uint32_t cellTiles) {
    ASSERT(MathIsPow2(cellTiles) && cellTiles >= 2 && cellTiles <= 32);
    Clear();
    const float cellSize = static_cast<float>(cellTiles) * PARTITION_TILE;
    m_map = map;
    m_cellsPerUnit = 1 / cellSize;
    // A map without parameters has no size. Its one cell stays empty.
    m_dims = {std::max(MathRoundToUnsigned(map.Width() * m_cellsPerUnit), 1u),
              std::max(MathRoundToUnsigned(map.Height() * m_cellsPerUnit), 1u)};
    ASSERT(m_dims.x < 256 && m_dims.y < 256);
    m_cells = std::make_unique<Cell[]>(size_t{m_dims.x} * m_dims.y);
}

void CPartition::Clear() {
    for (size_t i = 0; i < size_t{m_dims.x} * m_dims.y; ++i)
        while (const Tag* tag = m_cells[i].Head()) Remove(*tag->entry);
}

TRect<uint32_t> CPartition::GetCells(const RectF& rect) const {
    const RectF part = {std::max(rect.x0, m_map.x0), std::max(rect.y0, m_map.y0), std::min(rect.x1, m_map.x1),
                        std::min(rect.y1, m_map.y1)};
    if (!(part.x0 < part.x1 && part.y0 < part.y1)) return {};
    const auto cell = [&](float distance) { return static_cast<uint32_t>(distance * m_cellsPerUnit); };
    const auto end = [&](float distance, uint32_t most) {
        return std::min(static_cast<uint32_t>(std::ceil(distance * m_cellsPerUnit)), most);
    };
    return {cell(part.x0 - m_map.x0), cell(m_map.y1 - part.y1), end(part.x1 - m_map.x0, m_dims.x),
            end(m_map.y1 - part.y0, m_dims.y)};
}

TRect<uint32_t> CPartition::GetCellsAround(Coord2f point, uint32_t radiusCells) const {
    ASSERT(IsCreated());
    const auto cell = [&](float distance, uint32_t count) {
        return std::clamp<uint32_t>(std::max(MathFloorToInt(distance * m_cellsPerUnit), 0), 0, count - 1);
    };
    const uint32_t x = cell(point.x - m_map.x0, m_dims.x), y = cell(m_map.y1 - point.y, m_dims.y);
    return {x - std::min(x, radiusCells), y - std::min(y, radiusCells),
            x + std::min(m_dims.x - x, radiusCells), y + std::min(m_dims.y - y, radiusCells)};
}

void CPartition::Update(PartitionEntry& entry, void* object, const RectF& rect) {
    ASSERT(IsCreated());
    ASSERT(!entry.m_partition || entry.m_partition == this);
    const TRect<uint32_t> before = entry.m_cells, cells = GetCells(rect);
    if (cells == before) return;
    if (cells == TRect<uint32_t>{}) return Remove(entry);
    entry.m_partition = this;
    entry.m_object = object;
    entry.m_cells = cells;
    for (Tag& tag : entry.m_tags)
        if (!MathRectContains(cells, tag.cell)) m_tags.Free(&tag);
    ForEachCell(cells, [&](Coord2u cell) {
        if (MathRectContains(before, cell)) return;
        Tag* tag = m_tags.Alloc();
        tag->entry = &entry;
        tag->cell = cell;
        GetCell(cell).LinkTail(*tag);
        entry.m_tags.LinkTail(*tag);
    });
}

void CPartition::Remove(PartitionEntry& entry) {
    for (Tag& tag : entry.m_tags) m_tags.Free(&tag);
    entry.m_partition = nullptr;
    entry.m_cells = {};
}

std::span<void* const> CPartition::Find(const RectF& rect) {
    m_found.Clear();
    ++m_visit;
    ForEachCell(GetCells(rect), [&](Coord2u cell) {
        for (const Tag& tag : GetCell(cell))
            if (std::exchange(tag.entry->m_visit, m_visit) != m_visit) m_found.Add(tag.entry->m_object);
    });
    return m_found;
}
