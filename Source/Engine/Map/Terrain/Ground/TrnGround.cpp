#include "Engine/Map/Terrain/Ground/TrnGround.h"

namespace {

constexpr int32_t DEFAULT_CHUNKS = 2;
constexpr int32_t CREATED_TILES_MAX = 4096;
constexpr float DEFAULT_HEIGHT = -100;

float FitToChunks(float length) {
    ASSERT(length >= 0);
    const int32_t tiles = MathRoundToInt(length / XY_DIST);
    ASSERT(tiles <= CREATED_TILES_MAX);
    return CHUNK_DIMS * (tiles ? (tiles + CHUNK_SIZE - 1) / CHUNK_SIZE : DEFAULT_CHUNKS);
}

}  // namespace

TrnGround::TrnGround(const RectF& mapRect, uint32_t flags)
    : mapRect(mapRect),
      flags(flags),
      dims(MapGetDims(mapRect, XY_DIST)),
      chunkDims(MapGetDims(mapRect, CHUNK_DIMS)),
      heights(dims),
      tileIds(dims),
      intensity(dims),
      sampleCodes(dims) {
    ASSERT(dims == chunkDims * CHUNK_SIZE);
    heightRanges.SetCount(chunkDims.x * chunkDims.y);
    shadows.SetCount(heightRanges.Count());
}

void TrnGround::UpdateHeightRanges() {
    MapForEachCell(GetChunkRect(), [&](Coord2i chunk) {
        const Coord2i first = chunk * CHUNK_SIZE;
        TrnHeightRange range = {heights[first], heights[first]};
        for (int32_t y = 0; y <= CHUNK_SIZE; ++y)
            for (const float height : heights.GetRow(first.y + y).subspan(first.x, CHUNK_SIZE + 1))
                range = {std::min(range.min, height), std::max(range.max, height)};
        heightRanges[GetChunkIndex(chunk)] = range;
    });
}

TrnGround TrnGroundCreate(const RectF& mapRect, uint32_t flags) {
    TrnGround ground({mapRect.x0, mapRect.y1 - FitToChunks(mapRect.Height()),
                      mapRect.x0 + FitToChunks(mapRect.Width()), mapRect.y1},
                     flags);
    const TrnShading& shading = ground.shading;
    const float light = std::min(1.0f, shading.ambient + shading.diffuse * std::sin(shading.lightElevation));
    MapForEachCell({0, 0, ground.dims.x, ground.dims.y}, [&](Coord2i sample) {
        ground.heights[sample] = DEFAULT_HEIGHT;
        ground.intensity[sample] = static_cast<uint8_t>(MathRoundToInt(255 * light));
    });
    ground.UpdateHeightRanges();
    ground.tileTypes = ground.tileFlags = {0};
    const TrnChunkShadow unshadowed = TrnShadowCreate(TrnShadowBits());
    std::ranges::fill(ground.shadows, unshadowed);
    return ground;
}

TArray<float> TrnMapCopyHeights(const TrnGround& ground) {
    TArray<float> heights;
    heights.Reserve(ground.dims.x * ground.dims.y);
    for (int32_t y = 0; y < ground.dims.y; ++y) heights.Append(ground.heights.GetRow(y).first(ground.dims.x));
    return heights;
}
