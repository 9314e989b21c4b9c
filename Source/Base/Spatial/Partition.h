// Files the objects of a map by where they lie, so that a question about a place looks only at what is near
// it. The map is divided into square cells, and an object stands in each that it reaches into.
//
//     struct Lamp { Coord3f position; PartitionEntry entry; };
//     TPartition<Lamp, &Lamp::entry> lamps;
//     lamps.Create(mapRect, 16);
//     lamps.UpdateCircle(lamp, {x, y}, radius);
//     lamps.Visit(rect, [](Lamp& lamp) { ... });     // each once
//
// An object leaves the partition by itself when it is destroyed.
#pragma once

#include <memory>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"
#include "Base/Rtl/List.h"
#include "Base/Rtl/Pool.h"

constexpr float PARTITION_TILE = 96;  // units of the world

class CPartition;

// What an object brings to be filed.
class PartitionEntry {
public:
    PartitionEntry() = default;
    PartitionEntry(const PartitionEntry&) = delete;
    PartitionEntry& operator=(const PartitionEntry&) = delete;
    ~PartitionEntry();

    bool IsFiled() const { return m_partition != nullptr; }

private:
    friend class CPartition;

    // The object's place in one cell.
    struct Tag {
        PartitionEntry* entry;
        Coord2u cell;
        TLink<Tag> cellLink;
        TLink<Tag> entryLink;
    };

    CPartition* m_partition = nullptr;
    void* m_object = nullptr;
    TRect<uint32_t> m_cells{};
    uint32_t m_visit = 0;  // the last one that found it
    uint32_t m_views = 0;  // in which that one saw it
    TList<Tag, &Tag::entryLink> m_tags;
};

class CPartition {
public:
    CPartition() = default;
    ~CPartition() { Clear(); }
    CPartition(const CPartition&) = delete;
    CPartition& operator=(const CPartition&) = delete;

    // A cell is so many tiles wide, a power of two from 2 to 32, and the map's sides are whole numbers of
    // cells. Takes out whatever was filed.
    void Create(const RectF& map, uint32_t cellTiles);
    bool IsCreated() const { return m_cells != nullptr; }
    Coord2u GetDims() const { return m_dims; }
    const RectF& GetMap() const { return m_map; }
    void Clear();

    // The cells that the rectangle reaches into, where row 0 is the one with the highest y. Empty when it
    // only touches the map, or lies outside.
    TRect<uint32_t> GetCells(const RectF& rect) const;

protected:
    friend class PartitionEntry;

    void Update(PartitionEntry& entry, void* object, const RectF& rect);
    void Remove(PartitionEntry& entry);
    std::span<void* const> Find(const RectF& rect);

    template <class GetViews, class Visitor>
    void FindVisible(Coord2f point, uint32_t radiusCells, GetViews& getViews, Visitor&& visit) {
        const TRect<uint32_t> cells = GetCellsAround(point, radiusCells);
        ++m_visit;
        for (uint32_t y = cells.y0; y < cells.y1; ++y) {
            for (uint32_t x = cells.x0; x < cells.x1; ++x) {
                Cell& cell = GetCell({x, y});
                const uint32_t views = cell.Head() ? getViews(Coord2i(x, y)) : 0;
                if (!views) continue;
                for (const Tag& tag : cell) {
                    PartitionEntry& entry = *tag.entry;
                    if (std::exchange(entry.m_visit, m_visit) != m_visit) entry.m_views = 0;
                    if (const uint32_t added = views & ~entry.m_views) visit(entry.m_object, added);
                    entry.m_views |= views;
                }
            }
        }
    }

private:
    using Tag = PartitionEntry::Tag;
    using Cell = TList<Tag, &Tag::cellLink>;

    TRect<uint32_t> GetCellsAround(Coord2f point, uint32_t radiusCells) const;
    Cell& GetCell(Coord2u cell) { return m_cells[cell.y * m_dims.x + cell.x]; }

    RectF m_map{};
    float m_cellsPerUnit = 0;
    Coord2u m_dims{};
    std::unique_ptr<Cell[]> m_cells;
    CPool<Tag> m_tags;
    TArray<void*> m_found;
    uint32_t m_visit = 0;
};

template <class T, PartitionEntry T::*Entry>
class TPartition : public CPartition {
public:
    void UpdateRect(T& object, const RectF& rect) { Update(object.*Entry, &object, rect); }
    void UpdateCircle(T& object, Coord2f center, float radius) {
        UpdateRect(object, {center.x - radius, center.y - radius, center.x + radius, center.y + radius});
    }
    void Remove(T& object) { CPartition::Remove(object.*Entry); }

    // All that stand in a cell which the rectangle reaches into. The visitor may not ask for others.
    template <class Visitor>
    void Visit(const RectF& rect, Visitor&& visit) {
        for (void* object : Find(rect)) visit(*static_cast<T*>(object));
    }
    template <class Visitor>
    void VisitAll(Visitor&& visit) {
        Visit(GetMap(), visit);
    }
    // All that stand in visible cells around the point. getViews(cell) gives a bit for each view that sees
    // the cell; visit(object, views) hears of each object once for each such view. It may change nothing
    // here.
    template <class GetViews, class Visitor>
    void CollectVisible(Coord2f point, uint32_t radiusCells, GetViews&& getViews, Visitor&& visit) {
        FindVisible(point, radiusCells, getViews,
                    [&](void* object, uint32_t views) { visit(*static_cast<T*>(object), views); });
    }
};
