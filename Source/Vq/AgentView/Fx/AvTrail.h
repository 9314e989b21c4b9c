// The trail: a coarse record of where the player has walked on this map, for the map windows. A cell holds at
// most one point, and no two points are closer than a cell is wide.
#pragma once

#include <optional>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

class CAvTrail {
public:
    static constexpr float CELL = 1152;

    explicit CAvTrail(const RectF& mapRect);

    void Record(Coord2f point);
    // Cells count from the map's least x and y.
    Coord2i GetDims() const { return m_dims; }
    // None for an empty cell, or one outside.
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
