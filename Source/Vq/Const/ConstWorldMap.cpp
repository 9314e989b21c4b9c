#include "Vq/Const/ConstWorldMap.h"

Coord2u ConstWorldMapGetGrid(uint32_t world, EWorldMapLayer layer) {
    ASSERT(layer < WORLD_MAP_LAYERS);
    const WorldData& data = ConstWorldGetData(world);
    return std::array{data.chunks, data.parchments, data.satellites}[layer];
}

WorldMapRect ConstWorldMapGetTileRect(uint32_t world, EWorldMapLayer layer, Coord2u tile) {
    const Coord2u grid = ConstWorldMapGetGrid(world, layer), chunks = ConstWorldGetData(world).chunks;
    ASSERT(tile.x < grid.x && tile.y < grid.y);
    const Coord2u size = {chunks.x * CONST_WORLD_CHUNK_SIZE / grid.x,
                          chunks.y * CONST_WORLD_CHUNK_SIZE / grid.y};
    return {tile.x * size.x, tile.y * size.y, (tile.x + 1) * size.x, (tile.y + 1) * size.y};
}

FileId ConstWorldMapGetFile(uint32_t world, EWorldMapLayer layer, Coord2u tile) {
    constexpr FileId CHARTED_FILES = 0x40D400, FILES_OF_LAYER = 0x400;
    constexpr WorldMapRect LAND = WORLD_MAP_CHARTED_RECT;
    ASSERT(world < WORLDS);
    if (world >= WORLDS_WITH_TILES) return 0;
    const WorldMapRect rect = ConstWorldMapGetTileRect(world, layer, tile);
    const bool hasLand = world == WORLD_MAP_CHARTED_WORLD && rect.x0 < LAND.x1 && LAND.x0 < rect.x1 &&
                         rect.y0 < LAND.y1 && LAND.y0 < rect.y1;
    if (!hasLand) return ConstWorldMapGetSeaFile(layer);
    return CHARTED_FILES + layer * FILES_OF_LAYER + tile.y * ConstWorldMapGetGrid(world, layer).x + tile.x;
}
