#include "Engine/Map/Terrain/Ground/TrnFormat.h"

#include <gtest/gtest.h>

#include "Engine/Map/Terrain/Ground/TrnBitStore.h"
#include "Engine/Map/Terrain/Ground/TrnCodecHeight.h"
#include "Sandbox/Content/Land/TerrainWriter.h"
#include "Tests/Engine/Map/Terrain/Fixture/RoughGround.h"

namespace {

Result<TrnGround> Import(const TrnGround& like, std::span<const std::byte> bloated,
                         std::span<const FilePath> files = {}) {
    MsProgress progress;
    return TrnDataImport(like.mapRect, like.flags, bloated, files, progress);
}

// One chunk, written by hand: symbol 512 has the code 0, the escape 10, and `third` the nine bits 110000000.
Result<TTrnGrid<float>> DecodeByHand(uint32_t countOfLength1, uint32_t third) {
    CTrnBitWriter bits;
    const auto write = [&](std::initializer_list<std::pair<uint32_t, uint32_t>> fields) {
        for (const auto& [width, value] : fields) bits.Write(width, value);
    };
    write({{16, 0xFF9C},
           {4, 2},
           {16, 0x8000},
           {4, 15},
           {8, 1},
           {2, countOfLength1},
           {2, 1},
           {12, 0},
           {2, 1},
           {18, 0}});
    write({{10, 512}, {10, 1023}, {10, third}});
    write({{3, 5}, {9, 0x180}, {14, 0}});                    // the second coefficient
    write({{3, 0}, {3, 0}, {2, 2}, {16, 0xFFFF}, {11, 0}});  // the fifth, escaped
    for (int block = 2; block < 64; ++block) write({{3, 7}, {15, 0}});
    const ByteArray stream = bits.Finish();
    ByteCursor cursor(stream);
    TTrnGrid<float> heights({32, 32});
    TRY(TrnCodecHeightDecode(cursor, heights));
    EXPECT_TRUE(cursor.IsAtEnd());
    return heights;
}

}  // namespace

TEST(TrnCodec, DecodesHeightsThatWereWrittenByHand) {
    const TTrnGrid<float> heights = *DecodeByHand(1, 513);
    EXPECT_TRUE(std::ranges::equal(heights.GetRow(3).first(4), std::array{-96, -96, -94, -94}));
    EXPECT_EQ((heights[{7, 1}]), -100 - 32767);
    EXPECT_EQ((heights[{4, 2}]), -100 + 32767);
    EXPECT_EQ((heights[{32, 32}]), -93);
    EXPECT_FALSE(DecodeByHand(1, 512)) << "a symbol twice";
    EXPECT_FALSE(DecodeByHand(2, 513)) << "more codes than there are";
}

TEST(TrnCodec, KeepsHeightsWithinAFewUnitsAlsoAtCliffs) {
    TrnGround ground({0, 0, 2 * CHUNK_DIMS, CHUNK_DIMS}, 0);
    MapForEachCell({0, 0, 32, 32}, [&](Coord2i at) {
        ground.heights[at] = (at.x * 7 + at.y * at.y) % 11 * (at.y > 20 ? 2900 : 33.3f);
    });
    const TTrnGrid<float> before = ground.heights;
    TerrainRoundHeights(ground);
    MapForEachCell({0, 0, 64, 32},
                   [&](Coord2i at) { ASSERT_NEAR(ground.heights[at], before[at], at.x < 32 ? 4.5f : 0); });
}

TEST(TrnCodec, ShadowRowsAreRunsThatMustAddUp) {
    TrnShadowBits bits{}, decoded;
    bits[1].fill(0xFF);
    std::fill(bits[2].begin() + 17, bits[2].end(), 0xFF);
    bits[3][31] = 0x02;
    ByteArray stream = TrnCodecShadowCompress(bits);
    const uint8_t expected[] = {255, 18, 0, 255, 18, 136, 136, 254, 1, 17, 255, 18};
    EXPECT_EQ(std::memcmp(stream.data(), expected, sizeof(expected)), 0);
    EXPECT_TRUE(TrnCodecShadowDecompress(stream, decoded) && decoded == bits);
    EXPECT_FALSE(TrnCodecShadowDecompress(std::span(stream).first(stream.Count() - 1), decoded));
    stream.Top() = std::byte{19};
    EXPECT_FALSE(TrnCodecShadowDecompress(stream, decoded));
}

TEST(TrnFormat, AGroundComesThroughBothStages) {
    TrnGround ground = MakeRoughGround({3, 2}, MAP_FLAG_SHINE_TEXTURE);
    ground.shineTexture = 77;
    ground.shading.ambient = 0;
    const TrnGround read =
        *Import(ground, *BloatGround(ground.mapRect, TerrainWriteStripped(ground)), TerrainGetFiles(ground));
    EXPECT_TRUE(read.heights == ground.heights && read.intensity == ground.intensity);
    EXPECT_TRUE(read.tileIds == ground.tileIds && read.sampleCodes == ground.sampleCodes);
    EXPECT_TRUE(read.tileTypes == ground.tileTypes && read.tileFlags == ground.tileFlags);
    EXPECT_TRUE(read.shadows == ground.shadows);
    EXPECT_TRUE(read.tileTextures == ground.tileTextures && read.shineTexture == ground.shineTexture);
    EXPECT_EQ(read.shine.shineScale, 200);
    EXPECT_EQ(read.chunkRange, 8 * CHUNK_DIMS);
    EXPECT_EQ(read.shading.ambient, 0.01f);
}

TEST(TrnFormat, LightFollowsTheSunInTheWest) {
    TrnGround ground({0, 0, CHUNK_DIMS, CHUNK_DIMS}, 0);
    MapForEachCell({0, 0, 33, 33},
                   [&](Coord2i at) { ground.heights[at] = std::min(std::abs(at.x - 16), 8) * XY_DIST; });
    TerrainRoundHeights(ground);
    EXPECT_EQ((ground.intensity[{2, 5}]), 251);
    EXPECT_EQ((ground.intensity[{12, 5}]), 255);
    EXPECT_EQ((ground.intensity[{20, 5}]), 0);
}

TEST(TrnFormat, RefusesWhatIsDamaged) {
    const TrnGround ground = MakeRoughGround({1, 1});
    const ByteArray stripped = TerrainWriteStripped(ground), bloated = *BloatGround(ground.mapRect, stripped);
    for (size_t cut = 1; cut <= stripped.Count(); cut += 1 + cut / 16)
        EXPECT_FALSE(BloatGround(ground.mapRect, std::span(stripped).first(stripped.Count() - cut))) << cut;
    for (size_t cut = 1; cut <= bloated.Count(); cut += 1 + cut / 16)
        EXPECT_FALSE(Import(ground, std::span(bloated).first(bloated.Count() - cut))) << cut;
    EXPECT_FALSE(BloatGround({0, 0, 2 * CHUNK_DIMS, CHUNK_DIMS}, stripped));
    EXPECT_FALSE(Import(ground, bloated, std::vector<FilePath>(64, 5)));

    const auto loadsWith = [&](size_t position, auto value) {
        ByteWriter writer;
        writer.WriteBytes(bloated);
        writer.Patch(position, value);
        return static_cast<bool>(Import(ground, writer.Bytes()));
    };
    constexpr size_t PARAMS = 13, HEIGHTS = PARAMS + 26 + 5, TILE_IDS = HEIGHTS + 4096 + 5;
    EXPECT_FALSE(loadsWith(4, 18));
    EXPECT_FALSE(loadsWith(PARAMS, 0));
    EXPECT_FALSE(loadsWith(PARAMS + 8, NAN));
    EXPECT_TRUE(loadsWith(PARAMS + 12, 1.5707963705062866f));
    EXPECT_FALSE(loadsWith(PARAMS + 12, 1.5707964897155762f));
    EXPECT_FALSE(loadsWith(HEIGHTS + 400, NAN));
    EXPECT_TRUE(loadsWith(TILE_IDS + 9, uint8_t{3}));
    EXPECT_FALSE(loadsWith(TILE_IDS + 9, uint8_t{4}));
}
