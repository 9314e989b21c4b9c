#include <gtest/gtest.h>

#include "Tests/Engine/Map/PathFixture/PathTown.h"

namespace {

constexpr float NOT_A_NUMBER = std::numeric_limits<float>::quiet_NaN();

// A room with a pillar, and east of it a second room without a door.
PathState MakeRooms() {
    TArray<PathPoint> points = {PathMakeSeed({50, 50}), PathMakeSeed({1500, 500})};
    for (const RectF& rect : {RectF{0, 0, 1000, 1000}, RectF{400, 300, 600, 600}, RectF{1200, 0, 2000, 1000}})
        PathAddOutline(points, PathMakeRect(rect));
    return *PathMake(points);
}

void ExpectPoints(std::span<const AgentPoint> points, const TArray<Coord2f>& expected) {
    ASSERT_EQ(points.size(), expected.Count());
    for (size_t i = 0; i < points.size(); ++i) {
        EXPECT_NEAR(points[i].x, expected[i].x, 0.01f) << i;
        EXPECT_NEAR(points[i].y, expected[i].y, 0.01f) << i;
    }
}

}  // namespace

TEST(Path, LocatesPointsUpToFiftyUnitsOff) {
    PathState path = MakeRooms();
    const struct {
        AgentPoint point;
        std::optional<Coord2f> found;
        bool isValid;
    } cases[] = {
        {{100, 100}, {{100, 100}}, true},
        {{100, 300}, {{100, 300}}, true},
        {{500, 600}, {{500, 600}}, true},
        {{400, 300}, {{400, 300}}, true},
        {{500, 330}, {{500, 300}}, false},
        {{1030, 450}, {{999.99f, 450}}, false},
        {{1060, 450}, {}, false},
        {{100, 100, 1}, {}, false},
        {{NOT_A_NUMBER, 100}, {}, false},
        {AGENT_INVALID_POSITION, {}, false},
        {{100, 100, 0, 123456}, {{100, 100}}, true},
    };
    for (const auto& [point, found, isValid] : cases) {
        SCOPED_TRACE(StrPrintf("%g, %g", point.x, point.y));
        const AgentPoint located = FindPointTrapezoid(path, point);
        ASSERT_EQ(located.trapezoid != PATH_NONE, found.has_value());
        if (found) {
            EXPECT_LT(MathLength(located.Xy() - *found), 0.001f);
        }
        EXPECT_EQ(PathValidatePoint(path, point), isValid);
    }
    PathState empty = PathCreateDefault(MapParamsCreateDefault({6144, 6144}), {});
    EXPECT_FALSE(PathValidatePoint(empty, {0, 0}));
    EXPECT_EQ(PathGetProp(empty, 3), PathProp());
    EXPECT_EQ(PathBuildTileMap(empty).tiles.Count(), 64u * 64);
}

TEST(Path, WalksStopAtWallsOrSlideAlongThem) {
    PathState path = MakeRooms();
    const struct {
        Coord2f start, direction;
        float distance;
        EPathWalk mode;
        TArray<Coord2f> points;
    } cases[] = {
        {{100, 100}, {1, 0}, 0, PATH_WALK_SLIDE, {{100, 100}}},
        {{100, 100}, {1, 0}, 500, PATH_WALK_SLIDE, {{600, 100.5f}}},  // turned off the axis
        {{360, 370}, {0.8f, 0.6f}, 500, PATH_WALK_SINGLE_STEP, {{400, 400}}},
        {{360, 370}, {0.8f, 0.6f}, 150, PATH_WALK_SLIDE, {{400, 400}, {400, 500}}},
        {{360, 370}, {0.8f, 0.6f}, 350, PATH_WALK_SLIDE, {{400, 400}, {400, 600}, {480, 660}}},
        {{40, 500},
         {-0.8f, -0.6f},
         900,
         PATH_WALK_SLIDE,
         {{0, 470}, {0, 0}}},  // past the pillar's cuts, into the corner
        {{-100, 500}, {1, 0}, 500, PATH_WALK_SLIDE, {}},
        {{100, 100}, {NOT_A_NUMBER, 0}, 500, PATH_WALK_SLIDE, {}},
    };
    for (const auto& [start, direction, distance, mode, expected] : cases) {
        SCOPED_TRACE(distance);
        std::array<AgentPoint, 9> points;
        ExpectPoints(std::span(points).first(
                         PathWalk(path, {start.x, start.y}, direction, distance, mode, points).value()),
                     expected);
    }
}

TEST(Path, SearchesGoRoundWallsOrFallBack) {
    PathState path = MakeRooms();
    const struct {
        Coord2f goal;
        float maxDistance;
        size_t maxCount;
        bool reachesGoal;
        TArray<Coord2f> points;
    } cases[] = {
        {{200, 500}, 5000, 9, true, {{200, 500}}},
        {{900, 400}, 5000, 9, true, {{400, 300}, {600, 300}, {900, 400}}},
        {{900, 400}, 5000, 2, true, {{400, 300}, {600, 300}}},
        {{1030, 400}, 5000, 9, true, {{400, 300}, {600, 300}, {999.99f, 400}}},
        {{900, 400}, 200, 9, false, {{300, 400.2f}}},
        {{1500, 400}, 5000, 9, false, {{400, 400.3f}}},
        {{NOT_A_NUMBER, 400}, 5000, 9, false, {}},
    };
    for (const auto& [goal, maxDistance, maxCount, reachesGoal, expected] : cases) {
        SCOPED_TRACE(goal.x);
        std::array<AgentPoint, 9> points;
        const PathRoute route =
            PathSearch(path, {100, 400}, {goal.x, goal.y}, maxDistance, std::span(points).first(maxCount));
        EXPECT_EQ(route.reachesGoal, reachesGoal);
        ExpectPoints(std::span(points).first(route.count), expected);
    }
}

TEST(Path, ARouteOfTooManyStepsEndsWithThePointsSoFar) {
    // A corridor that zigzags, with a trapezoid for each bend.
    constexpr int BENDS = 4000;
    PathPolygon outline;
    for (int bend = 0; bend <= BENDS; ++bend) outline.Add({bend % 2 * 50.0f + 20, bend * 10.0f});
    for (int bend = BENDS; bend >= 0; --bend) outline.Add({bend % 2 * 50.0f, bend * 10.0f});
    TArray<PathPoint> points = {PathMakeSeed({15, 1})};
    PathAddOutline(points, outline);
    PathState path = *PathMake(points);
    path.isQuiet = true;
    TArray<AgentPoint> corners;
    corners.SetCount(BENDS);
    const size_t count = PathSearch(path, {15, 1}, {15, BENDS * 10 - 1}, 1e6f, corners).count;
    EXPECT_GT(count, 1000u);
    EXPECT_LT(count, 3000u);
}

TEST(Path, ADisabledPlaneAndAPortalWithoutAPartnerAreWalls) {
    PathScene scene(1);
    scene.startPoints = {{1000, 1000}};
    scene.Place(PathContentMakeBridge(1000, 200, 190), {0, 0, 0});
    PathState shut = *scene.BuildPaths();
    PathMapDisable(shut, 1);
    for (PathPoint& point : scene.points) point.portalId += 10 * point.plane;
    PathState unpaired = *scene.BuildPaths();

    std::array<AgentPoint, 9> points;
    for (PathState* path : {&shut, &unpaired}) {
        ASSERT_EQ(PathWalk(*path, {0, -600}, {0, 1}, 150, PATH_WALK_SLIDE, points), 2u);
        EXPECT_EQ(points[1].y, -500);
        // The goal's place is reached under the bridge.
        const PathRoute route = PathSearch(*path, {0, -600}, {10, 20, 1}, 5000, points);
        EXPECT_FALSE(route.reachesGoal);
        EXPECT_EQ(points[route.count - 1], (AgentPoint{10, 20, 0}));
    }
    PathMapEnable(shut, 1);
    EXPECT_TRUE(PathSearch(shut, {0, -600}, {10, 20, 1}, 5000, points).reachesGoal);
}

TEST(Path, ObstaclesAreMetInOrder) {
    const RectF map = {0, 0, 3072, 3072};
    const PathObstacleGrid grid = *ObstacleGridBuild(
        map,
        std::array<PathObstacle, 4>{{{{1050, 500}, 20}, {{2500, 500}, 20}, {{0, 0}, 0}, {{500, 2000}, 30}}});
    const struct {
        Coord2f start, motion;
        float time, hitX;
    } cases[] = {
        {{100, 500}, {100, 0}, 9.2f, 1050},
        {{1100, 500}, {100, 0}, 13.7f, 2500},
        {{1040, 500}, {1, 0}, 0, 1050},
        {{510, 2000}, {1, 0}, PathContact::NEVER, PathContact::NEVER},  // overlaps, but leaves
        {{400, 2040}, {1, 0}, PathContact::NEVER, PathContact::NEVER},  // a tangent
        {{1040, 500}, {0, 0}, PathContact::NEVER, PathContact::NEVER},
    };
    for (const auto& [start, motion, time, hitX] : cases) {
        const PathContact contact = ObstacleGridQuery(grid, map, start, motion, 10, map);
        EXPECT_NEAR(std::min(contact.time, 1e6f), std::min(time, 1e6f), 0.001f);
        EXPECT_EQ(contact.obstacle.center.x, hitX);
    }
    EXPECT_TRUE(ObstacleGridContains(grid, map, {529, 2000}));
    EXPECT_FALSE(ObstacleGridContains(grid, map, {530, 2000}));
}

TEST(Path, ADamagedChunkIsRefused) {
    const PathScene town = PathMakeTown();
    const ByteArray chunk = *town.BloatPaths();
    const auto load = [&](std::span<const std::byte> bytes) {
        MsProgress progress;
        return PathLoad(town.params, bytes, progress);
    };
    for (size_t size = 0; size < chunk.Count(); size += 97) EXPECT_FALSE(load(std::span(chunk).first(size)));

    ByteCursor cursor(chunk);
    ASSERT_TRUE(cursor.Skip(12) && MsChunkSkip(MAP_STAGE_BLOAT, cursor) && cursor.Skip(9));
    const PathMapRecords ground = *PathMapRead(cursor);
    void (*const damages[])(PathMapRecords&) = {
        [](PathMapRecords& map) { map.trapezoids[0].below[1] = map.trapezoids.Count(); },
        [](PathMapRecords& map) { map.trapezoids[0].portalLeft = map.portals.Count(); },
        [](PathMapRecords& map) { map.trapezoids[0].topY = NOT_A_NUMBER; },
        [](PathMapRecords& map) { map.xNodes[0].endPoint = map.points.Count(); },
        [](PathMapRecords& map) {
            map.yNodes[0].children[0] = FIRST_SINK_NODE_INDEX + map.sinkNodes.Count();
        },
        [](PathMapRecords& map) {
            map.xNodes.Top().children[0] = FIRST_Y_NODE_INDEX;
        },  // a ring through the root
        [](PathMapRecords& map) { map.sinkNodes[0] = map.trapezoids.Count(); },
        [](PathMapRecords& map) { map.portals.Top().trapezoidCount += 1; },
        [](PathMapRecords& map) { map.rootType = EPathNodeType(3); },
    };
    for (const auto& damage : damages) {
        PathMapRecords map = ground;
        damage(map);
        ByteWriter writer;
        PathMapWrite(map, writer);
        ByteCursor damaged(writer.Bytes());
        EXPECT_FALSE(PathMapRead(damaged)) << &damage - damages;
    }
}
