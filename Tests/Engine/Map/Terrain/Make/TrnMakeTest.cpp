#include <gtest/gtest.h>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Map/Terrain/Make/TrnBlend.h"
#include "Engine/Map/Terrain/Make/TrnLightMap.h"
#include "Engine/Map/Terrain/Make/TrnLod.h"
#include "Engine/Map/Terrain/Make/TrnVertices.h"
#include "Sandbox/Content/Content.h"
#include "Sandbox/Content/Land/LandTiles.h"
#include "Tests/Engine/Map/Terrain/Fixture/RoughGround.h"

namespace {

// Blue, green, red and alpha, as the image library decodes them.
class CPixels {
public:
    CPixels(const CImage& image, uint32_t level) : m_image(GR_FORMAT_ARGB8888, image.GetDims(level), 1) {
        ImgBlt(m_image, image.GetView().Sub(level, 1));
    }
    float Get(Coord2i at, int channel) const {
        return static_cast<uint8_t>(m_image.GetBits()[(at.y * m_image.GetDims().x + at.x) * 4 + channel]);
    }

private:
    CImage m_image;
};
constexpr int GREEN = 1, ALPHA = 3;

float GetLightPlainly(const TrnGround& ground, const TrnShadowBits& bits, int32_t level, Coord2i texel) {
    const int32_t n = 8 >> level, size = 1 << level;
    const Coord2i tile = {texel.x / n, texel.y / n};
    const float u = texel.x % n / float(n), v = texel.y % n / float(n);
    const auto at = [&](int32_t x, int32_t y) -> float { return ground.intensity[tile + Coord2i{x, y}]; };
    const float light = u + v <= 1 ? at(0, 0) * (1 - u - v) + at(1, 0) * u + at(0, 1) * v
                                   : at(1, 1) * (u + v - 1) + at(1, 0) * (1 - v) + at(0, 1) * (1 - u);
    float shadow = 0, weights = 0;
    const int32_t rim = level < 2;
    MapForEachCell({-rim, -rim, rim + 1, rim + 1}, [&](Coord2i step) {
        MapForEachCell({0, 0, size, size}, [&](Coord2i inside) {
            const Coord2i bit = (texel + step) * size + inside + Coord2i{8, 8};
            const float weight = (step.x ? 1 : 2) * (step.y ? 1 : 2);
            shadow += weight * (bits[bit.y][bit.x / 8] >> (7 - bit.x % 8) & 1);
            weights += weight;
        });
    });
    return light * (1 - shadow / weights);
}

}  // namespace

TEST(TrnMesh, HasAsFewTrianglesAsItsNeighboursAllow) {
    EXPECT_EQ(TrnMeshBuildIndices(TrnMesh(TrnSampleSet())), (TArray<uint16_t>{1, 2, 0, 3, 0, 2}));
    TrnMesh fine(TrnGetAllBoxes()), coarse(TrnSampleSet{}), beyond = coarse;
    const TArray<uint16_t> all = TrnMeshBuildIndices(fine);
    EXPECT_EQ(all.Count(), 6144u);
    EXPECT_EQ(std::ranges::max(all), 1088);

    TrnMeshStitch(std::array{&fine, &coarse, &beyond}, 3);
    for (int32_t y = 0; y <= CHUNK_SIZE; ++y) EXPECT_TRUE(coarse.vertices.Test({0, y}));
    EXPECT_LT(TrnMeshBuildIndices(coarse).Count(), 3 * 150u);
    EXPECT_EQ(TrnMeshBuildIndices(beyond).Count(), 6u);
}

TEST(TrnLod, BoxesFollowErrorAndDistance) {
    TrnGround ground({0, 0, CHUNK_DIMS, CHUNK_DIMS}, 0);
    ground.heights[{1, 1}] = -96;
    TrnErrorField errors = TrnGeoErrorField(ground, {});
    EXPECT_EQ(errors[85], 43);  // 4 * 96 / 9
    EXPECT_EQ(errors[21], 15);
    EXPECT_EQ(errors[86], 0);

    const auto countBoxes = [&](float distance, float scale) {
        return TrnSelectBoxes(ground, {}, errors, {-distance, 0, 0}, scale).Count();
    };
    errors = {40};
    EXPECT_EQ(countBoxes(60000, 1), 0u);
    EXPECT_EQ(countBoxes(60000, 0.1f), 1u) << "a larger LOD scale brings it nearer";
    errors = {41};
    EXPECT_EQ(countBoxes(60000, 1), 1u);
    errors = {6};
    EXPECT_EQ(countBoxes(10, 1), 0u) << "near, but nearly flat";
    errors[4] = 7;
    EXPECT_EQ(countBoxes(10, 1), 2u);

    for (const auto& [distance, quality, band] :
         {std::tuple(-9, 0, 0u), {1536, 1, 1}, {3071, 2, 0}, {3072, 2, 1}, {99999, 4, 3}})
        EXPECT_EQ(TrnGetBand(ground, {}, {5, -float(distance), 0}, 1, quality), band) << distance;
}

TEST(TrnLightMap, IsNearAPlainVersionAtEveryLevel) {
    TrnGround ground = MakeRoughGround({2, 2});
    ASSERT_NE(ground.shadows[0].mask, TrnChunkShadow().mask);
    TrnShadowBits bits;
    ASSERT_TRUE(TrnCodecShadowDecompress(ground.shadows[0].stream, bits));
    const auto builder = std::make_unique<CTrnLightMapBuilder>();
    for (int32_t level = 0; level < 4; ++level) {
        builder->Begin(ground.shadows[0], level);
        builder->Render(ground.intensity, {}, 0, CHUNK_SIZE);
        const CImage image = builder->Compress(0xF800);
        const CPixels pixels(image, 0);
        const int32_t side = 256 >> level;
        float mean = 0;
        MapForEachCell({0, 0, side, side}, [&](Coord2i texel) {
            const float darkness = 255 - GetLightPlainly(ground, bits, level, texel);
            ASSERT_NEAR(pixels.Get(texel, ALPHA), darkness, 255 / 14 + 2);
            mean += darkness / (side * side);
        });
        const CPixels smallest(image, image.GetLevels() - 1);
        EXPECT_NEAR(smallest.Get({}, ALPHA), mean, 4.5f);
        EXPECT_EQ(smallest.Get({}, 2), 255) << "the tint";
    }
}

// The far form is put together from cells, the near one from places in the atlas. Both must show what the
// tiles' own quadrants give, pixel by pixel.
TEST(TrnBlend, BothFormsAreNearAPlainVersion) {
    const CContentArchive content;
    const TrnGround ground = MakeRoughGround({2, 2});
    TArray<CTrnTileCells> cells;
    TArray<CPixels> tiles;
    for (const FilePath& path : ground.tileTextures) {
        const TrnTileImages images = TrnTexTileCreate(path, FileOpen(path));
        cells.Emplace(images.cells);
        tiles.Emplace(images.texture, 2);
    }
    const Coord2i chunk = {0, 0};
    TrnChunkLayers layers;
    TrnTexComputeLayers(ground, chunk, layers);
    CImage image = TrnBlendCreateImage(0);
    for (uint32_t level = 0; level < TRN_CELL_LEVELS; ++level) TrnBlendLevel(cells, layers, level, image);
    TrnBlendMips(image);
    const CPixels far(image, 0);

    const CTrnAtlasLayout atlas(4);
    ASSERT_EQ(atlas.GetDims(), (Coord2u{1024, 512}));
    const auto vertices = std::make_unique<std::array<TrnHighDetailVertex, TRN_HIGH_DETAIL_VERTICES>>();
    TrnGeoBuildHighDetail(ground, chunk, atlas, *vertices);

    double difference = 0, mean = 0, count = 0;
    std::set<uint8_t> cellsSeen;
    MapForEachCell({0, 0, 1024, 1024}, [&](Coord2i texel) {
        const size_t square = texel.y / 32 * 32 + texel.x / 32;
        mean += far.Get(texel, GREEN) / (1024 * 1024);
        ASSERT_EQ(far.Get(texel, ALPHA), 255);
        const auto [base, second, third] = layers[square].items;
        if (layers[square].count == 3 && (TRN_CELLS[second.cell].second || TRN_CELLS[third.cell].second))
            return;
        cellsSeen.insert(second.cell);

        float green = 0;
        for (size_t layer = 0; layer < TRN_LAYERS_MAX; ++layer) {
            const Coord2f from = (*vertices)[4 * square].layerUvs[layer],
                          to = (*vertices)[4 * square + 3].layerUvs[layer];
            const Coord2i quadrant = {int(from.x * 8), int(from.y * 4)},
                          inside = {texel.x % 32, texel.y % 32};
            const int32_t slot = quadrant.y / 2 * 4 + quadrant.x / 2;
            if (!slot) continue;
            const Coord2i at = Coord2i{quadrant.x % 2, quadrant.y % 2} * 32 +
                               (to.x < from.x ? Coord2i{31, 31} - inside : inside);
            green +=
                (tiles[slot - 1].Get(at, GREEN) - green) * (layer ? tiles[slot - 1].Get(at, ALPHA) / 255 : 1);
        }
        difference += std::abs(green - far.Get(texel, GREEN));
        ++count;
    });
    EXPECT_EQ(cellsSeen.size(), 15u);
    EXPECT_LT(difference / count, 1.5);
    EXPECT_NEAR(CPixels(image, image.GetLevels() - 1).Get({}, GREEN), mean, 3);
}

TEST(TrnTexFile, IsPreparedOnceAndWhatIsOfNoUseIsWhite) {
    const CContentArchive content;
    std::string log;
    const int sink = LogAddSink([&](ELogSeverity, std::string_view line) { log += line.substr(0, 9); });
    const auto getColor = [](FileId id) { return TrnTexTileCreate(id, FileOpen(id)).color; };
    constexpr FileId GRASS = LAND_FILE_TILES + LAND_TILE_GRASS, OTHER = 9;
    const uint16_t green = getColor(GRASS);
    EXPECT_GT(green >> 6 & 31, green >> 11);
    EXPECT_EQ(getColor(GRASS), green);
    EXPECT_EQ(std::exchange(log, ""), "Bloating ");

    ByteArray cut = *FileRead(GRASS);
    cut.RemoveAt(cut.Count() - 13);
    const auto write = [](EGrFormat format, uint32_t side) {
        CImage image(format, {side, side}, 1);
        std::ranges::fill(image.GetBits(), std::byte{0});
        return *GrImageWriteMemory("dds", image);
    };
    for (const ByteArray& bytes : {cut, write(GR_FORMAT_DXT1, 256), write(GR_FORMAT_DXT3, 128)}) {
        ASSERT_TRUE(FileWrite(OTHER, bytes));
        EXPECT_EQ(getColor(OTHER), 0xFFFF);
        EXPECT_EQ(*FileRead(OTHER), bytes);
    }
    ASSERT_TRUE(FileWrite(OTHER, write(GR_FORMAT_DXT3, 256)));
    EXPECT_EQ(getColor(OTHER), 0) << "its missing levels are made";
    LogRemoveSink(sink);
}
