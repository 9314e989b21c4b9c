// How high the things are that stand on a map, so that a tower isn't hidden with the ground under it. It goes
// by blocks of 2 x 2 tiles, the cells of the finest visibility bitmap. Plain values; any thread.
//
//     const MapVisData data = TRY(MapVisDataLoad(params.rect, chunk));
//     const MapVisTops tops = data.GetTops(chunkIndex);
#pragma once

#include "Engine/Map/Base/MapVisBits.h"

constexpr int32_t MAP_VIS_BLOCKS_PER_CHUNK = CHUNK_SIZE / MAP_VIS_TILES_PER_BIT_XY;  // a side
constexpr float MAP_VIS_DEFAULT_MARGIN = 240;

// A z for each block of a chunk, row by row; infinite where nothing stands.
using MapVisTops = std::array<float, MAP_VIS_BLOCKS_PER_CHUNK * MAP_VIS_BLOCKS_PER_CHUNK>;

struct MapVisData {
    float margin = MAP_VIS_DEFAULT_MARGIN;  // what is no higher than this needn't be listed
    ByteArray packed;                       // it has been checked

    // Chunks count row by row.
    MapVisTops GetTops(size_t chunkIndex) const;
};

// A chunk that isn't one gives the default; one that is damaged within fails.
Result<MapVisData> MapVisDataLoad(const RectF& mapRect, std::span<const std::byte> chunk);
// One entry for each of the map's chunks. Tops are rounded upward.
ByteArray MapVisDataWrite(float margin, std::span<const MapVisTops> chunks);
