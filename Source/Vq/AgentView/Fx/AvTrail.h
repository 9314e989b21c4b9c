// The trail: a coarse record of where the player has walked on this map, for the map windows. Each cell has
// at most one point, and points are at least a cell's width apart.
#pragma once

#include <optional>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

class CAvTrail {
public:
    static constexpr float CELL = 1152;

    explicit CAvTrail(const RectF& mapRect);

    void Record(Coord2f point);
    // Cells are counted from the map's least x and y.
    Coord2i GetDims() const { return m_dims; }
    // Nothing for an empty cell, or one outside the map.
    std::optional<Coord2f> GetPoint(Coord2i cell) const;

private:
    struct Entry {
        bool isSet = false;
        uint8_t x = 0, y = 0;  // within the cell
    };

    RectF m_rect;
    Coord2i m_dims;
    TArray<Entry> m_entries;
};
