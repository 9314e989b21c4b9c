#include "Tests/Engine/Map/Terrain/Fixture/RoughGround.h"

#include "Sandbox/Content/Land/LandTiles.h"
#include "Sandbox/Content/Land/TerrainShadows.h"
#include "Sandbox/Content/Land/TerrainWriter.h"
#include "Sandbox/Content/Paint/NoiseField.h"

TrnGround MakeRoughGround(Coord2i chunks, uint32_t flags) {
    TrnGround ground(MapParamsCreateDefault({chunks.x * CHUNK_DIMS, chunks.y * CHUNK_DIMS}).rect, flags);
    ground.shading = {.lightElevation = 0.44f, .tintColor = 0x0842};
    ground.shine = {.shineHeight = 10, .shineScale = 200, .shineStrength = 0.5f};
    ground.tileTypes = {1, 0, 5, 9};
    ground.tileFlags = {4, 8, 0x46, 0};
    for (const ELandTile tile : {LAND_TILE_SAND, LAND_TILE_ROCK, LAND_TILE_GRASS, LAND_TILE_SNOW})
        ground.tileTextures.Add(LAND_FILE_TILES + tile);

    MapForEachCell({0, 0, ground.dims.x, ground.dims.y}, [&](Coord2i sample) {
        const Coord2f at = {sample.x / 40.0f, sample.y / 40.0f};
        const float roughness = PaintStep(-0.1f, 0.4f, NoiseField(at, 1));
        ground.heights[sample] = -60 + 900 * roughness * NoiseFieldLayered(at * 3, 2, 4, 0.6f);
        const float pick = roughness > 0.9f ? NoiseHash(sample.x, sample.y, 3) : roughness;
        ground.tileIds[sample] = static_cast<uint8_t>(pick * 4);
        ground.sampleCodes[sample] = static_cast<uint8_t>(NoiseHash(sample.x, sample.y, 4) * 4);
    });
    ground.tileIds.FillBorder();
    ground.sampleCodes.FillBorder();
    TerrainRoundHeights(ground);
    TerrainCastShadows(ground, {});
    return ground;
}

Result<ByteArray> BloatGround(const RectF& mapRect, std::span<const std::byte> stripped) {
    MsProgress progress;
    ByteWriter bloated;
    TRY(TrnBloat(mapRect, stripped, progress, bloated));
    return bloated.Take();
}
