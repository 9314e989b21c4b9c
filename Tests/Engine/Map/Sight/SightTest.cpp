#include <gtest/gtest.h>

#include "Sandbox/Content/Path/PathChunks.h"
#include "Tests/Engine/Map/PathFixture/PathTown.h"

namespace {

CPathShape MakeSolid(const PathPolygon& polygon, EPathSolidKind kind = PATH_SOLID_ALWAYS) {
    CPathShape shape;
    shape.AddSolid(polygon, -200, 0, kind);
    return shape;
}

}  // namespace

TEST(Sight, EqualsATestOfEverySolid) {
    CRandom random(1);
    const auto between = [&](float low, float high) { return std::lerp(low, high, random.GetFloat()); };
    PathScene scene(2);
    for (int i = 0; i < 400; ++i) {
        const PathPolygon wedge = {{-20, 0}, {20, 0}, {0, 90}}, box = PathMakeRect({-40, -20, 40, 20});
        scene.Place(MakeSolid(i % 2 ? wedge : box, i % 5 ? PATH_SOLID_ALWAYS : PATH_SOLID_CAMERA),
                    {between(-3200, 3200), between(-3200, 3200), 0}, between(0, 7));
        scene.props.Top().placement.scale = i % 50 ? between(0.5f, 2) : 8;
    }
    StSight sight = *StLoad(scene.BloatSight());
    int hits = 0;
    for (int query = 0; query < 10000; ++query) {
        Coord3f start = {between(-3200, 3200), between(-3200, 3200), between(-300, 0)};
        Coord3f end = start + Coord3f{between(-900, 900), between(-900, 900), between(-100, 100)};
        if (query % 7 == 0) start.x = end.x = 768.0f * random.GetRange(-3, 3);  // along a split
        const float radius = query % 2 ? between(1, 30) : 0;
        float nearest = 1;
        for (const StPlacement& placement : sight.data->placements)
            for (const StSolid& solid : sight.data->models[placement.model])
                if (solid.flags & ST_FLAG_SIGHT)
                    nearest = std::min(nearest, StIntersect(solid, placement.worldToModel.Apply(start),
                                                            placement.worldToModel.Apply(end), radius)
                                                    .value_or(1));
        ASSERT_EQ(StQuery(sight, start, end, 0, radius).value_or(1), nearest) << query;
        hits += nearest < 1;
    }
    EXPECT_GT(hits, 2000);
}

TEST(Sight, FindsWhereASegmentEntersASolid) {
    PathScene scene(1);
    scene.Place(MakeSolid(PathMakeRect({-50, -100, 50, 100}), PATH_SOLID_CAMERA), {1000, 0, 0},
                MATH_PI / 2);  // x from 900 to 1100
    StSight sight = *StLoad(scene.BloatSight());
    const struct {
        Coord2f start, end;
        uint32_t flags;
        float radius, fraction;
    } cases[] = {
        {{500, 0}, {1500, 0}, ST_FLAG_CAMERA, 0, 0.4f},
        {{500, 0}, {1000, 0}, ST_FLAG_CAMERA, 0, 0.8f},
        {{500, 0}, {1500, 0}, ST_FLAG_CAMERA, 20, 0.38f},
        {{500, 60}, {1500, 60}, ST_FLAG_CAMERA, 0, 1},
        {{500, 60}, {1500, 60}, ST_FLAG_CAMERA, 20, 0.38f},
        {{1000, 0}, {1500, 0}, ST_FLAG_CAMERA, 0, 1},  // from inside
        {{1000, 0}, {1500, 0}, ST_FLAG_CAMERA, 20, 0},
        {{500, 0}, {1000, 500}, ST_FLAG_CAMERA, 20, 1},  // far past a corner
        {{500, 0}, {1500, 0}, 0, 0, 1},
        {{500, 0}, {1500, 0}, ST_FLAG_TERRAIN, 0, 1},
        {{500, 0}, {std::numeric_limits<float>::infinity(), 0}, ST_FLAG_CAMERA, 0, 1},
    };
    for (const auto& row : cases)
        EXPECT_NEAR(StQuery(sight, {row.start.x, row.start.y, -50}, {row.end.x, row.end.y, -50}, row.flags,
                            row.radius)
                        .value_or(1),
                    row.fraction, 1e-5f)
            << &row - cases;

    const auto withTerrain = [&](const Coord3f& end, uint32_t flags, float terrain) {
        return StQueryWithTerrain(sight, {500, 0, -50}, end, flags, 0, [=] { return terrain; }).value_or(1);
    };
    EXPECT_FLOAT_EQ(withTerrain({1500, 0, -50}, ST_FLAG_CAMERA | ST_FLAG_TERRAIN, 0.3f), 0.3f);
    EXPECT_FLOAT_EQ(withTerrain({1500, 0, -50}, ST_FLAG_CAMERA | ST_FLAG_TERRAIN, 0.5f), 0.4f);
    EXPECT_FLOAT_EQ(withTerrain({1500, 0, -50}, ST_FLAG_CAMERA, 0.3f), 0.4f);
    EXPECT_FLOAT_EQ(withTerrain({500, 0, -50}, ST_FLAG_TERRAIN, 0.3f), 1);
}

TEST(Sight, TheGateBlocksWhileItIsShut) {
    StSight sight = *StLoad(PathMakeTown().BloatSight());
    for (const uint32_t state : {0, 1, 2}) {
        StSetEnabled(sight, TOWN_GATE, state);
        StSetEnabled(sight, 999, 2);
        EXPECT_EQ(StQuery(sight, {0, -1300, -60}, {0, -700, -60}, 0).has_value(), state == 2);
    }
}

TEST(Sight, TheBuilderSharesModelsAndLeavesOutWhatCannotBlock) {
    const StModel box = {{ST_FLAG_SIGHT, MakeSolid(PathMakeRect({-9, -9, 9, 9})).GetSolids()[0].planes}};
    const StModel spike = {
        {ST_FLAG_SIGHT, {{{1, 0, 0}, 0}, {{0, 1, 0}, 0}, {{0, 0, 1}, 0}}}};  // one corner, so no area
    const StModel slab = {{ST_FLAG_SIGHT, {{{1, 0, 0}, 0}, {{-1, 0, 0}, -5}, {{0, 1, 0}, 0}}}};
    TArray<StBuildPlacement> placements = {{FilePath(u"Box")},
                                           {FilePath(u"bOX")},
                                           {.model = FilePath(u"box"), .propFlags = ST_PROP_FLAG_NO_SIGHT},
                                           {.model = FilePath(u"box"), .scale = 0},
                                           {1}};
    for (int i = 0; i < 6; ++i) placements.Add({2, {100, 100, 0}});
    int reads = 0;
    const auto readSolids = [&](const FilePath& file) {
        return ++reads, file == 1 ? slab : file == 2 ? spike : box;
    };
    ByteWriter bloated;
    ASSERT_TRUE(
        StBloat({{-3072, -3072, 3072, 3072}, placements, readSolids}, PathContentWriteSightChunk(), bloated));
    const StSight sight = *StLoad(bloated.Bytes());
    EXPECT_EQ(reads, 3);
    EXPECT_EQ(sight.data->models.Count(), 2u);
    EXPECT_EQ(sight.data->placements.Count(), 8u);
    EXPECT_FALSE(StBloat({{}, {}, readSolids}, bloated.Bytes().first(8), bloated));
}

TEST(Sight, ADamagedChunkIsRefused) {
    const ByteArray chunk = PathMakeTown().BloatSight();
    const size_t root = 13;
    const auto readAt = [&](size_t offset) {
        return *ByteCursor(std::span(chunk).subspan(offset)).Read<uint32_t>();
    };
    const size_t child = readAt(root), placements = root + readAt(root - 4) + 5,
                 models = placements + readAt(placements - 4) + 5;
    const struct {
        size_t offset, value;
    } cases[] = {{root + 4, child},    {root + child, child}, {root, child + 1}, {placements - 9, 1000},
                 {placements - 4, 57}, {placements, 2},       {models, 1 << 30}, {models + 4, 1000}};
    for (const auto& [offset, value] : cases) {
        ByteWriter damaged;
        damaged.WriteBytes(chunk);
        damaged.Patch(offset, uint32_t(value));
        EXPECT_FALSE(StLoad(damaged.Bytes())) << offset;
    }
}
