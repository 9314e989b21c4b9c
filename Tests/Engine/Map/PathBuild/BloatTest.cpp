#include <gtest/gtest.h>

#include "Sandbox/Content/Path/PathChunks.h"
#include "Tests/Engine/Map/PathFixture/PathCheck.h"
#include "Tests/Engine/Map/PathFixture/PathTown.h"

namespace {

constexpr uint32_t TOWN_CHECKSUM = 0xA1EF5F41;

}  // namespace

// When this fails, the builder's bytes have changed: every stored map is then out of sync with its server.
TEST(PathBloat, TheTownHasItsChecksumAndItsProps) {
    const PathScene town = PathMakeTown();
    for (const uint32_t checksum : {TOWN_CHECKSUM, TOWN_CHECKSUM + 1}) {
        MsProgress converting, loading;
        ByteWriter bloated;
        EXPECT_EQ(*PathBloat(town.GetInputs(), PathContentWriteUnchecked(town.startPoints, checksum),
                             converting, bloated),
                  TOWN_CHECKSUM);
        PathState path = *PathLoad(town.params, bloated.Bytes(), loading);
        EXPECT_EQ(PathIsSynced(path), checksum == TOWN_CHECKSUM);
        EXPECT_EQ(PathCheck(path).Error(), "");

        EXPECT_EQ(PathGetProp(path, AGENT_PLANE_GROUND), PathProp());
        EXPECT_EQ(PathGetProp(path, PATH_TOWN_PLANE_BRIDGE), (PathProp{TOWN_BRIDGE, 0}));
        EXPECT_EQ(PathGetProp(path, PATH_TOWN_PLANE_TERRACE), (PathProp{TOWN_TERRACE, 1}));
        EXPECT_EQ(PathFindPropMap(path, TOWN_TERRACE, 1), PATH_TOWN_PLANE_TERRACE);
        EXPECT_EQ(PathFindPropMap(path, TOWN_GATE, 1), AGENT_PLANE_GROUND);

        const PathTileMap map = PathBuildTileMap(path);
        const auto getTile = [&](Coord2f at) {
            const Coord2i tile = MapGetCell(town.params.rect, at, XY_DIST);
            return map.tiles[tile.y * map.dims.x + tile.x];
        };
        EXPECT_EQ(getTile(TOWN_SQUARE.Xy()), 0);
        EXPECT_EQ(getTile({-1100, 250}), 1);
    }
}

TEST(PathBloat, TheFloodObeysSlopesAndWater) {
    // Level in the west. From x = 0 a first slope rises for two tiles, and then a second one.
    const struct {
        float firstDegrees, secondDegrees;
        uint32_t flags;
        bool isLinked, isReached;
    } cases[] = {
        {29, 29, 0, false, true},
        {33, 33, 0, false, false},  // steep, and too sudden
        {20, 33, 0, false, true},
        {25, 36, 0, false, false},
        {25, 36, 2 << MAP_DETAIL_SHIFT, false, true},
        {30, 43, 2 << MAP_DETAIL_SHIFT, false, false},
        {-10, 0, 0, false, true},  // 34 units under water
        {-13, 0, 0, false, false},
        {-60, -60, MAP_FLAG_GROUND_FLOOR, false, true},
        {60, 0, 0, false, false},
        {60, 0, 0, true, true},
    };
    for (const auto& row : cases) {
        PathScene scene(1);
        scene.params.flags = row.flags;
        scene.startPoints = {{-1000, 0}, {-1200, 300}};
        if (row.isLinked) scene.linkLines = {{-50, 40}, {250, 40}};
        scene.SetHeights([&](Coord2f point) {
            const auto rise = [](float degrees) { return std::tan(degrees * MATH_PI / 180); };
            return -std::clamp(point.x, 0.0f, 192.0f) * rise(row.firstDegrees) -
                   std::max(point.x - 192, 0.0f) * rise(row.secondDegrees);
        });
        PathState path = *scene.BuildPaths();
        std::array<AgentPoint, 9> points;
        EXPECT_EQ(PathSearch(path, {-1000, 0}, {1000, 0}, 1e4f, points).reachesGoal, row.isReached)
            << &row - cases;
    }
}

TEST(PathBloat, TheBoundaryKeepsOffRoughGroundWithFewCorners) {
    for (uint32_t seed = 1; seed <= 100; ++seed) {
        SCOPED_TRACE(seed);
        CRandom random(seed * 7919);
        PathScene scene(1);
        scene.startPoints = {{50, 50}, {-1000, 900}};
        TArray<Coord2f> spikes;
        scene.SetHeights([&](Coord2f point) {
            const bool isSpike = random.GetFloat() < 0.04f &&
                                 MathLength(point - scene.startPoints[0]) > 200 &&
                                 MathLength(point - scene.startPoints[1]) > 200;
            if (isSpike) spikes.Add(point);
            return isSpike ? -300.0f : 0.0f;
        });
        Result<PathState> path = scene.BuildPaths();
        ASSERT_TRUE(path) << path.Error();
        ASSERT_EQ(PathCheck(*path).Error(), "");
        for (const Coord2f spike : spikes) EXPECT_FALSE(PathValidatePoint(*path, {spike.x, spike.y}));
        for (const Coord2f start : scene.startPoints)
            EXPECT_TRUE(PathValidatePoint(*path, {start.x, start.y}));
    }
    PathScene level(4);
    level.startPoints = {{0, 0}};
    EXPECT_LE(level.BuildPaths()->data->trapezoids.Count(), 8u);
}

TEST(PathBloat, BadInputFailsWithItsPlace) {
    const struct {
        void (*spoil)(PathScene&);
        const char* message;
    } cases[] = {
        {[](PathScene& town) {
             town.startPoints.Add({5000, 7});
         },
         "(5000, 7) lies outside"},
        {[](PathScene& town) { town.startPoints.Clear(); }, "No start point"},
        {[](PathScene& town) {
             // Each repeats the boundary of the whole ground.
             town.SetHeights(
                 [](Coord2f at) { return std::sin(at.x / 99) * std::sin(at.y / 99) < -0.9f ? -300 : 0; });
             while (town.startPoints.Count() < UINT16_MAX) town.startPoints.Add(TOWN_SQUARE.Xy());
         },
         "Too many start points"},
        {[](PathScene& town) { town.points[0].x = 2e5f; }, "(200000, "},
        {[](PathScene& town) { town.planeProps.Add(9); }, "Path map 6 has no segments"},
        {[](PathScene& town) { town.planeProps.Pop(); }, "Plane 5 belongs to no prop"},
        {[](PathScene& town) {
             town.points.RemoveIf([](const PathPoint& point) { return point.flags & PATH_POINT_SEED; });
         },
         "Path map 1: Failure: No seed point"},
        {[](PathScene& town) {
             town.points.Add(PathMakeSeed({5000, 7}));
         },
         "Path map 0: Failure: Infinite trapezoid bounds"},
        {[](PathScene& town) {
             town.points.Add(PathMakeSeed({0, 300}));
         },
         "Dual-sided portal singleton at (82.0"},
        {[](PathScene& town) {
             for (PathPoint& point : town.points) point.portalId = 1;
         },
         "has two partners"},
        {[](PathScene& town) {
             town.obstacles.Add({{1, 2}, -3});
         },
         "obstacle at (1, 2)"},
        {[](PathScene& town) {
             town.obstacles.Add({{9000, 2}, 3});
         },
         "obstacle at (9000, 2)"},
        {[](PathScene& town) {
             for (int i = 0; i < 256; ++i) town.obstacles.Add({{-1500, 1500}, 3});
         },
         "obstacles near (-1500, 1500)"},
    };
    for (const auto& [spoil, message] : cases) {
        PathScene town = PathMakeTown();
        spoil(town);
        const std::string error = town.BloatPaths().Error();
        EXPECT_NE(error.find(message), std::string::npos) << message << " isn't in: " << error;
    }
}
