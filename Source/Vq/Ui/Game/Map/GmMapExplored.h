// A copy of the explored ground as the pictures of the world were last drawn with it, so that only changes
// need to be drawn anew. Cells are squares of the world map. On the interactive thread.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"
#include "Vq/Const/ConstMission.h"

constexpr uint32_t MAP_CHUNK_CELLS = 16, MAP_CELL_SIZE = CONST_WORLD_CHUNK_SIZE / MAP_CHUNK_CELLS;

class CGmMapExplored {
public:
    CGmMapExplored() { Update(); }

    // Copies what the server has said by now. Returns a rectangle that holds all changed cells.
    TRect<uint32_t> Update();
    // How many of the four cells that meet at the cell's north-western corner are explored.
    uint32_t CountAround(Coord2u cell) const;

private:
    bool IsExplored(uint32_t x, uint32_t y) const {
        return x < m_dims.x && y < m_dims.y && m_words[(y * m_dims.x + x) / 32] >> x % 32 & 1;
    }

    Coord2u m_dims = {};
    TArray<uint32_t> m_words;
};
