// A map's measures, and the chunk that holds them. Plain values; any thread.
//
// x grows east and y north, and z points down: smaller is higher. The map is made of square chunks of 32 x 32
// tiles. Tiles and chunks are counted from the north-west corner, so their rows run against y.
//
//     const MapParams params = TRY(MapParamsRead(bytes, file.GetCoded()));
//     const Coord2i chunk = MapGetCell(params.rect, {x, y}, CHUNK_DIMS);
#pragma once

#include <array>
#include <string_view>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"
#include "Base/Rtl/Result.h"

constexpr float XY_DIST = 96;       // a tile's side
constexpr int32_t CHUNK_SIZE = 32;  // tiles
constexpr float CHUNK_DIMS = XY_DIST * CHUNK_SIZE;
constexpr int32_t MAP_CHUNKS_MAX = 127;  // a side; the layers' partitions hold no more

constexpr uint32_t MAP_FLAG_GROUND_FLOOR = 0x1;   // nobody sinks below z = 0
constexpr uint32_t MAP_FLAG_SHINE_TEXTURE = 0x8;  // the terrain's first file is its shine texture
constexpr uint32_t MAP_FLAG_MODULATE_2X = 0x20;   // light counts twice
constexpr uint32_t MAP_DETAIL_SHIFT = 24;         // the flags' top byte is the detail level
constexpr uint32_t MAP_DETAIL_MODULATE_2X = 3;    // from this level on

using MapGuid = std::array<uint32_t, 4>;

struct MapParams {
    RectF rect{};
    uint32_t flags = 0;
    MapGuid guid{};

    uint32_t GetDetailLevel() const { return flags >> MAP_DETAIL_SHIFT; }
    // What the models' mode is to be while this map is shown. Nothing here switches it.
    bool WantsModulate2x() const { return GetDetailLevel() >= MAP_DETAIL_MODULATE_2X; }
};

// Around the origin. The sides are whole chunks, in units of the world.
MapParams MapParamsCreateDefault(Coord2f dims);
// The GUID is stored under a key made from the name by which the map is opened. What is read has a rectangle
// of 1 to MAP_CHUNKS_MAX whole chunks a side.
Result<MapParams> MapParamsRead(std::span<const std::byte> bytes, std::u16string_view filename);
ByteArray MapParamsWrite(const MapParams& params, std::u16string_view filename);

// Whether a point from outside can be worked with: its numbers are numbers, and not absurdly large.
bool MapIsPlace(const Coord3f& point);

// How many squares of that size make up the map.
Coord2i MapGetDims(const RectF& map, float cellSize);
// The square that holds the point; it may lie outside the map.
Coord2i MapGetCell(const RectF& map, Coord2f point, float cellSize);
// The square that holds the point, or the map's nearest one.
Coord2i MapGetCellClamped(const RectF& map, Coord2f point, float cellSize);
RectF MapGetCellRect(const RectF& map, Coord2i cell, float cellSize);
