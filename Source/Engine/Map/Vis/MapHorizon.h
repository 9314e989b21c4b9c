// The horizon walk: rays go out from the eye over a grid of blocks, and find those that rise above all that
// came before them. It may find too many, but not too few: a block is seen by its top, and hides by its
// bottom. Plain values; any thread.
#pragma once

#include <limits>

#include "Engine/Map/Base/MapVisBits.h"

struct MapVisBlock {
    float top, bottom;  // z
};

class CMapHorizon {
public:
    static constexpr int32_t SIDE = MapVisGetSide(0);
    static constexpr int32_t ROW_WORDS = MapVisGetRowWords(0);
    // What lies beyond the map's edge: it ends every ray.
    static constexpr MapVisBlock WALL = {std::numeric_limits<float>::lowest(),
                                         std::numeric_limits<float>::lowest()};

    CMapHorizon();

    // Cells count in the window of the visibility bitmaps.
    std::span<MapVisBlock> GetRow(int32_t y) { return std::span(m_blocks).subspan(y * STRIDE, SIDE); }
    const MapVisBlock& Get(Coord2i cell) const { return m_blocks[cell.y * STRIDE + cell.x]; }
    // After all rows have been written. `peakZ` is the highest top that isn't a wall's.
    void Close(float peakZ);

    // The eye's cell isn't on the rim.
    void Walk(Coord2i eyeCell, float eyeZ, float waterZ);
    // As level 0 of the bitmaps.
    std::span<const uint32_t> GetSeen(EMapVisType type) const { return m_seen[type]; }

private:
    static constexpr int32_t STRIDE = 32 * ROW_WORDS;

    // Between corners of cells. True when something near the eye was hidden.
    bool Cast(Coord2i from, Coord2i to, float eyeZ, float waterZ);
    void PackMarks();

    TArray<MapVisBlock> m_blocks;
    float m_peakZ = 0;
    TArray<uint8_t> m_marks;  // 1 << type; bytes are quicker to set than bits
    std::array<TArray<uint32_t>, MAP_VIS_TYPES> m_seen;
};
