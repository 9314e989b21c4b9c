#include "Vq/Const/ConstWorldMap.h"

#include "Base/Rtl/Math.h"

WorldMapRect ConstWorldMapGetLand(uint32_t world) {
    switch (world) {
        case 0: return {2048, 2048, 6144, 6144};
        case 2: return {2048, 1024, 4096, 3072};
        default: return {};
    }
}

Coord2u ConstWorldMapGetGrid(uint32_t world, EWorldMapLayer layer) {
    ASSERT(layer < WORLD_MAP_LAYERS);
    const WorldData& data = ConstWorldGetData(world);
    return std::array{data.chunks, data.parchments, data.satellites}[layer];
}

WorldMapRect ConstWorldMapGetTileRect(uint32_t world, EWorldMapLayer layer, Coord2u tile) {
    const Coord2u grid = ConstWorldMapGetGrid(world, layer), chunks = ConstWorldGetData(world).chunks;
    ASSERT(tile.x < grid.x && tile.y < grid.y);
    // Tiles are square, so those at the lower edge may extend beyond it.
    const uint32_t size = chunks.x * CONST_WORLD_CHUNK_SIZE / grid.x;
    return {tile.x * size, tile.y * size, (tile.x + 1) * size, (tile.y + 1) * size};
}

FileId ConstWorldMapGetFile(uint32_t world, EWorldMapLayer layer, Coord2u tile) {
    ASSERT(world < WORLDS);
    if (world >= WORLDS_WITH_TILES) return 0;
    const uint32_t limit = ConstWorldGetData(world).rect.y1;
    WorldMapRect rect = ConstWorldMapGetTileRect(world, layer, tile);
    if (layer == WORLD_MAP_CHUNKS && rect.y0 >= std::max(limit, WORLD_MAP_REPEAT)) {
        tile.y -= WORLD_MAP_REPEAT / CONST_WORLD_CHUNK_SIZE;
        rect = ConstWorldMapGetTileRect(world, layer, tile);
    }
    // The parchment also shows lands beyond the sea.
    const WorldMapRect land = ConstWorldMapGetLand(world);
    const bool isOwn =
        layer == WORLD_MAP_PARCHMENT ? land.x1 && rect.y0 < limit : MathRectOverlap(rect, land);
    if (!isOwn) return ConstWorldMapGetSeaFile(layer);
    constexpr FileId CHARTED_FILES = 0x411000, FILES_OF_WORLD = 0x1000, FILES_OF_LAYER = 0x400;
    return CHARTED_FILES + world * FILES_OF_WORLD + layer * FILES_OF_LAYER +
           tile.y * ConstWorldMapGetGrid(world, layer).x + tile.x;
}
