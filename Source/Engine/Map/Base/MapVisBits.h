// Which parts of the map the camera can see: bitmaps over the 25 x 25 chunks around the camera's chunk. The
// map fills them each frame, and hands them to the layers. Interactive thread.
//
// A cell of level L is 2 << L tiles wide, so level 4 has a bit for each chunk. Readers count cells from the
// map's north-west corner (MapGetCell), and needn't know where the window lies.
//
//     if (visible.Test(MAP_VIS_NORMAL, MAP_VIS_LEVEL_CHUNKS, chunk)) models.Add(model);
#pragma once

#include <array>
#include <span>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"
#include "Engine/Map/Base/MapParams.h"

// What the camera sees, and what it sees along lines that have come down to the water.
enum EMapVisType { MAP_VIS_NORMAL, MAP_VIS_REFLECTION, MAP_VIS_TYPES };

constexpr uint32_t MAP_VIS_MIP_LEVELS = 5;
constexpr uint32_t MAP_VIS_LEVEL_CHUNKS = MAP_VIS_MIP_LEVELS - 1;
constexpr int32_t MAP_VIS_TILES_PER_BIT_XY = 2;
constexpr int32_t MAP_VIS_RADIUS_CHUNKS = 12;

// The window's side in cells, the 32-bit words of one of its rows, and a cell's side in units of the world.
constexpr uint32_t MapVisGetSide(uint32_t level) {
    return (2 * MAP_VIS_RADIUS_CHUNKS + 1) << (MAP_VIS_LEVEL_CHUNKS - level);
}
constexpr uint32_t MapVisGetRowWords(uint32_t level) { return (MapVisGetSide(level) + 31) / 32; }
constexpr float MapVisGetCellSize(uint32_t level) { return XY_DIST * (MAP_VIS_TILES_PER_BIT_XY << level); }

class CMapVisBits {
public:
    // All is visible.
    explicit CMapVisBits(Coord2i cameraChunk = {});

    // Nothing outside the window is visible.
    bool Test(EMapVisType type, uint32_t level, Coord2i cell) const {
        const int32_t cellsPerChunk = 1 << (MAP_VIS_LEVEL_CHUNKS - level);
        const uint32_t x = cell.x - (m_cameraChunk.x - MAP_VIS_RADIUS_CHUNKS) * cellsPerChunk;
        const uint32_t y = cell.y - (m_cameraChunk.y - MAP_VIS_RADIUS_CHUNKS) * cellsPerChunk;
        if (x >= MapVisGetSide(level) || y >= MapVisGetSide(level)) return false;
        return m_levels[type][level][y * MapVisGetRowWords(level) + x / 32] >> (x % 32) & 1;
    }
    // The bits of both types at once, as 1 << type.
    uint32_t GetMask(uint32_t level, Coord2i cell) const {
        return Test(MAP_VIS_NORMAL, level, cell) << MAP_VIS_NORMAL | Test(MAP_VIS_REFLECTION, level, cell)
                                                                         << MAP_VIS_REFLECTION;
    }
    Coord2i GetCameraChunk() const { return m_cameraChunk; }

    // For the map, which writes level 0 and has the others made. Rows run from the north, and a row's first
    // cell is the lowest bit of its first word.
    void SetCameraChunk(Coord2i chunk) { m_cameraChunk = chunk; }
    std::span<uint32_t> GetLevel(EMapVisType type, uint32_t level) { return m_levels[type][level]; }
    std::span<const uint32_t> GetLevel(EMapVisType type, uint32_t level) const {
        return m_levels[type][level];
    }
    void BuildCoarseLevels();
    void SetAllVisible();

private:
    Coord2i m_cameraChunk;
    std::array<std::array<TArray<uint32_t>, MAP_VIS_MIP_LEVELS>, MAP_VIS_TYPES> m_levels;
};
