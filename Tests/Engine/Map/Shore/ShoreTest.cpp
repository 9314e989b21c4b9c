#include "Engine/Map/Shore/Shore.h"

#include <gtest/gtest.h>

#include <ranges>

#include "Sandbox/Content/Scenery/SceneryWriters.h"
#include "Tests/Engine/Model/Fixture/ModelStage.h"

namespace {

constexpr ShoreChainHeader OPEN = {0, 0, 1, 0.2f}, LOOP = {SHORE_FLAG_LOOP, 0, 1, 0.2f};
constexpr Coord2u TEXTURE = {224, 112};  // two tiles by one

}  // namespace

TEST(ShoreChunk, RefusesWhatIsBroken) {
    const auto read = [](const ShoreChain& chain) {
        return ShrReadChains(SceneryWriteShore({&chain, 1}).data, 1);
    };
    const TArray<Coord2f> line = {{0, 0}, {1, 0}};
    EXPECT_EQ((*read({LOOP, line, 0}))[0].points, line);
    for (const ShoreChain& chain : {ShoreChain{{0, 0, 1.5f, 0}, line, 0},
                                    {{0, 0, NAN, 0}, line, 0},
                                    {{0, NAN, 1, 0}, line, 0},
                                    {{0, 0, 1, INFINITY}, line, 0},
                                    {OPEN, {{0, 0}}, 0},
                                    {OPEN, {{0, 0}, {1e30f, 0}}, 0},
                                    {OPEN, line, 1}})
        EXPECT_FALSE(read(chain));
}

TEST(ShoreStrip, LiesToTheLeftAndFadesAtItsEnds) {
    const ShoreChain chain = {OPEN, {{0, 0}, {96, 0}, {192, 0}, {384, 0}}, 0};
    const ShoreStrip whole = ShrBuildStrip(chain, {0, 0, 1000, 1000}, TEXTURE);
    ASSERT_EQ(whole.vertices.Count(), 8);
    for (size_t i = 0; i < 4; ++i) {
        const EffectVertex &outer = whole.vertices[2 * i], &inner = whole.vertices[2 * i + 1];
        EXPECT_EQ(outer.position, (Coord3f{chain.points[i].x, 96, -0.5f}));
        EXPECT_EQ(inner.position, (Coord3f{chain.points[i].x, 0, -1}));
        EXPECT_FLOAT_EQ(inner.uv.x, chain.points[i].x / 192);
        EXPECT_EQ(outer.color >> 24, 0);
        EXPECT_EQ(inner.color >> 24, i == 0 || i == 3 ? 0 : 255);
    }
    // Each segment belongs to the piece in which it begins.
    EXPECT_EQ(ShrBuildStrip(chain, {0, 0, 96, 1000}, TEXTURE).indices.Count(), 6);
    EXPECT_EQ(ShrBuildStrip(chain, {96, 0, 1000, 1000}, TEXTURE).indices.Count(), 12);
}

TEST(ShoreStrip, ALoopIsClosedAndALongOneStaysWithinItsIndices) {
    ShoreChain island = {LOOP, {{0, 0}, {0, 500}, {500, 500}, {500, 0}}, 0};
    const RectF all = {-1000, -1000, 1000, 1000};
    const ShoreStrip strip = ShrBuildStrip(island, all, TEXTURE);
    ASSERT_EQ(strip.vertices.Count(), 10);
    EXPECT_EQ(strip.vertices[8].position, strip.vertices[0].position);
    EXPECT_NEAR(strip.vertices[0].position.x, -96 / std::sqrt(2), 0.01);
    EXPECT_EQ(strip.vertices[9].color >> 24, 255);

    island.points.SetCount(40000);
    const ShoreStrip huge = ShrBuildStrip(island, all, TEXTURE);
    EXPECT_EQ(std::ranges::max(huge.indices) + 1u, huge.vertices.Count());
}

TEST(ShoreWave, RunsInAndFades) {
    EXPECT_EQ(ShrGetWave(0).offset, -1);
    EXPECT_EQ(ShrGetWave(0).alpha, 127);
    EXPECT_EQ(ShrGetWave(0.5f).offset, 0.0625f);
    EXPECT_EQ(ShrGetWave(0.5f).alpha, 229);
    EXPECT_EQ(ShrGetWave(1).alpha, 0);
}

TEST(Shore, AStraightOneIsShownAroundTheCamera) {
    CModelStage stage;
    const MapParams map = {{0, 0, 20 * CHUNK_DIMS, 3 * CHUNK_DIMS}};
    ShoreChain coast = {OPEN, {}, 0};
    for (float x = 0; x <= map.rect.x1; x += CHUNK_DIMS / 2) coast.points.Add({x, 100});
    const MapChunkDesc chunk = SceneryWriteShore({&coast, 1});
    const ShorePtr shore = *ShrLoad(map, chunk.data, chunk.files);

    const auto collect = [&](float chunkX, int32_t hiddenRow = 0) {
        const Coord2i at = {int32_t(chunkX), 1};
        CMapVisBits visible(at);
        visible.GetLevel(MAP_VIS_NORMAL, MAP_VIS_LEVEL_CHUNKS)[hiddenRow - at.y + MAP_VIS_RADIUS_CHUNKS] = 0;
        ShrUpdateVisible(*shore, 0.02f, 0, {chunkX * CHUNK_DIMS, 1.5f * CHUNK_DIMS, -100});
        TArray<HGrModel> models;
        ShrCollectModels(*shore, visible, models);
        return models;
    };
    collect(0);
    EXPECT_EQ(collect(0.5f).Count(), 2 * 5);
    const TArray<HGrModel> before = collect(10.1f);
    EXPECT_EQ(before.Count(), 2 * 10);
    EXPECT_EQ(collect(10.9f), before);
    EXPECT_TRUE(std::ranges::equal(collect(11.1f) | std::views::take(18), before | std::views::drop(2)));
    EXPECT_TRUE(collect(11.1f, 2).IsEmpty());
}
