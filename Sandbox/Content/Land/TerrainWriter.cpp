#include "Sandbox/Content/Land/TerrainWriter.h"

#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Map/Terrain/Ground/TrnBitStore.h"
#include "Engine/Map/Terrain/Ground/TrnCodecHeight.h"
#include "Engine/Map/Terrain/Ground/TrnFormat.h"
#include "Engine/Map/Terrain/Ground/TrnIntensity.h"
#include "Engine/Map/Terrain/Make/TrnTexFile.h"

namespace {

uint8_t ToCode(double value, double unit, int32_t most) {
    return static_cast<uint8_t>(std::clamp<long>(std::lround(value / unit), 0, most));
}

TrnStrippedParams GetParams(const TrnGround& ground) {
    TrnStrippedParams params{};
    params.rangeChunks = ToCode(ground.chunkRange, CHUNK_DIMS, 63);
    params.format = params.FORMAT;
    params.spacing = XY_DIST;
    params.lastChunkY = static_cast<uint8_t>(ground.chunkDims.y - 1);
    params.lastChunkX = static_cast<uint8_t>(ground.chunkDims.x - 1);
    params.elevation = ToCode(ground.shading.lightElevation, params.RADIANS_PER_ELEVATION, 254);
    params.tintColor = ground.shading.tintColor;
    params.ambient = ToCode(ground.shading.ambient, params.LIGHT_PER_CODE, 255);
    params.diffuse = ToCode(ground.shading.diffuse, params.LIGHT_PER_CODE, 255);
    return params;
}

ByteArray PackList(std::span<const uint8_t> values) {
    ASSERT(!values.empty() && values.size() <= MAP_TILE_MAX_COUNT);
    const uint32_t width = std::bit_width(std::ranges::max(values) | 1u);
    CTrnBitWriter bits;
    bits.Write(8, static_cast<uint32_t>(values.size()));
    bits.Write(TRN_LIST_WIDTH_BITS, width);
    for (const uint8_t value : values) bits.Write(width, value);
    return bits.Finish();
}

ByteArray PackSampleCodes(const TTrnGrid<uint8_t>& grid) {
    ByteWriter codes;
    grid.WriteChunks(codes);
    ByteArray packed;
    packed.SetCount(codes.Position() / TRN_SAMPLE_CODES_PER_BYTE);
    for (size_t i = 0; i < codes.Position(); ++i)
        packed[i / TRN_SAMPLE_CODES_PER_BYTE] |= codes.Bytes()[i] << i % TRN_SAMPLE_CODES_PER_BYTE * 2;
    return packed;
}

TArray<TrnChunkShadow> GetShadows(const TrnGround& ground) {
    TArray<TrnChunkShadow> shadows = ground.shadows;
    for (TrnChunkShadow& shadow : shadows)
        if (shadow.stream.IsEmpty()) shadow.stream = TrnCodecShadowCompress({});
    return shadows;
}

}  // namespace

void TerrainRoundHeights(TrnGround& ground) {
    const ByteArray stream = TerrainEncodeHeights(ground.heights);
    ByteCursor cursor(stream);
    ASSERT(TrnCodecHeightDecode(cursor, ground.heights));
    ground.UpdateHeightRanges();
    const auto elevation =
        static_cast<float>(GetParams(ground).elevation * TrnStrippedParams::RADIANS_PER_ELEVATION);
    ground.shading.lightElevation = elevation;
    TrnTexIntensityBuild(ground.heights, elevation, {0, 0, ground.dims.x, ground.dims.y}, ground.intensity);
    ground.intensity.FillBorder();
}

ByteArray TerrainWriteStripped(const TrnGround& ground) {
    ByteWriter writer;
    const auto write = [&](ETrnTag tag, auto&& content) {
        MsChunkWrite(MAP_STAGE_STRIP, writer, tag, content);
    };
    MsWriteSignature<uint32_t>(writer, TRN_CHUNK_MAGIC, TRN_CHUNK_VERSION);
    write(TRN_TAG_PARAMS, [&] { writer.Write(GetParams(ground)); });
    write(TRN_TAG_HEIGHTS, TerrainEncodeHeights(ground.heights));
    write(TRN_TAG_TILE_IDS, [&] { ground.tileIds.WriteChunks(writer); });
    write(TRN_TAG_TILE_TYPES, PackList(ground.tileTypes));
    write(TRN_TAG_TILE_FLAGS, PackList(ground.tileFlags));
    write(TRN_TAG_SAMPLE_CODES, PackSampleCodes(ground.sampleCodes));
    write(TRN_TAG_SHADOWS, [&] { TrnShadowSave(writer, GetShadows(ground)); });
    if (ground.shine.shineStrength != 0) {
        write(TRN_TAG_SHINE, [&] {
            writer.Write(uint8_t{0});
            writer.Write(ground.shine);
        });
    }
    MsChunkWrite(MAP_STAGE_STRIP, writer, TRN_TAG_END);
    return writer.Take();
}

TArray<FilePath> TerrainGetFiles(const TrnGround& ground) {
    TArray<FilePath> files = ground.tileTextures;
    if (ground.flags & MAP_FLAG_SHINE_TEXTURE) files.Insert(0, ground.shineTexture);
    return files;
}

ByteArray TerrainWriteTile(const CImage& pixels) {
    return *GrImageWriteMemory("httx", TrnTexTileEncode(pixels));
}
