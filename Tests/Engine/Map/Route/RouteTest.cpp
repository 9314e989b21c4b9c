#include "Engine/Map/Route/Route.h"

#include <gtest/gtest.h>

#include "Sandbox/Content/Path/PathChunks.h"
#include "Tests/Engine/Map/PathFixture/PathTown.h"

namespace {

// A slope that rises eastward, with a hole from -96 to 96.
ByteArray MakeMesh() {
    return PathContentWriteMesh(
        {-480, -480, 480, 480}, [](Coord2f at) { return std::max(std::abs(at.x), std::abs(at.y)) > 96; },
        [](Coord2f at) { return -at.x / 2; });
}

}  // namespace

TEST(Route, AskingAgainFromEachEndArrives) {
    PathState path = *PathMakeTown().BuildPaths();
    PeObject noMesh = PeCreateDefault();
    TArray<AgentPoint> places = {TOWN_SQUARE,    TOWN_BEFORE_GATE, TOWN_FAR_BANK, TOWN_UNDER_BRIDGE,
                                 TOWN_ON_BRIDGE, TOWN_ON_TERRACE,  TOWN_ON_JETTY};
    for (CRandom random(1); places.Count() < 60;) {
        const AgentPoint point = {float(random.GetRange(-1500, 1500)), float(random.GetRange(-1500, 1500))};
        if (PathValidatePoint(path, point)) places.Add(point);
    }
    for (const AgentPoint& start : places)
        for (const AgentPoint& goal : places) {
            const float length = RouteGetLength(path, start, goal, 1e4f, false);
            ASSERT_LT(length, 1e4f);
            if (start.y != goal.y) {
                ASSERT_EQ(length, RouteGetLength(path, goal, start, 1e4f, false));
            }
            AgentPoint at = start;
            for (int legs = 0; at != goal; ++legs) {
                ASSERT_LT(legs, 8) << start.x << ", " << start.y << " to " << goal.x << ", " << goal.y;
                std::array<AgentPoint, 4> points;
                const size_t count = RouteFind(path, noMesh, at, goal, 1e4f, points);
                ASSERT_GT(count, 0u);
                at = points[count - 1];
            }
        }
}

TEST(Route, AWayAlongAPortalDoesNotTurnBack) {
    PathState path = *PathMakeTown().BuildPaths();
    PeObject noMesh = PeCreateDefault();
    std::array<AgentPoint, 9> points;
    // Along the town's wall, which is in line with the threshold of its gate.
    for (const float x : {-268.0f, 268.0f}) {
        const size_t count = RouteFind(path, noMesh, {x, -902}, {0, -1300}, 1e4f, points);
        ASSERT_GT(count, 1u);
        for (const AgentPoint& point : std::span(points).first(count)) EXPECT_GE(point.x * x, 0) << x;
    }
}

TEST(Route, LengthsFollowTheWayAndEndAtTheLimit) {
    PathState path = *PathMakeTown().BuildPaths();
    const float straight = MathLength(TOWN_BEFORE_GATE.Xy() - TOWN_SQUARE.Xy());
    EXPECT_EQ(RouteGetLength(path, TOWN_SQUARE, TOWN_BEFORE_GATE, 9000, true), straight);
    EXPECT_NEAR(RouteGetLength(path, TOWN_SQUARE, TOWN_BEFORE_GATE, 9000, false), straight, 10);
    PathMapDisable(path, PATH_TOWN_PLANE_GATE);
    EXPECT_GT(RouteGetLength(path, TOWN_SQUARE, TOWN_BEFORE_GATE, 9000, false), 2800);
    EXPECT_EQ(RouteGetLength(path, TOWN_SQUARE, TOWN_BEFORE_GATE, 1500, false), 1501);
    EXPECT_EQ(RouteGetLength(path, TOWN_SQUARE, {-480, -620}, 9000, false), 9001);  // in a house
    EXPECT_EQ(RouteGetLength(path, {9000, 0}, {9000, 0.5f}, 9000, false), 0.5f);
}

TEST(Route, AMeshAnswersInPlaceOfThePaths) {
    PathState path = PathCreateDefault({}, {});
    PeObject mesh = *PeLoad(MakeMesh());
    ASSERT_TRUE(PeIsLoaded(mesh));
    EXPECT_EQ(PeQueryAltitude(mesh, {200.2f, 30}), -100);
    EXPECT_FALSE(PeQueryAltitude(mesh, {0, 0}));

    std::array<AgentPoint, 9> points;
    const auto walk = [&](AgentPoint start, Coord2f motion, EPathWalk mode) {
        return TArray<AgentPoint>(
            std::span(points).first(RouteWalk(path, mesh, start, motion, mode, points)));
    };
    EXPECT_EQ(walk({-300, 0}, {50.4f, 9.6f}, PATH_WALK_SLIDE), (TArray<AgentPoint>{{-250, 10}}));
    EXPECT_EQ(walk({-206, 0}, {200, 40}, PATH_WALK_SINGLE_STEP), (TArray<AgentPoint>{{-106, 20}}));
    EXPECT_EQ(walk({-206, 0}, {200, 40}, PATH_WALK_SLIDE), (TArray<AgentPoint>{{-106, 20}, {-106, 60}}));
    EXPECT_TRUE(walk({0, 0}, {10, 0}, PATH_WALK_SLIDE).IsEmpty());

    ASSERT_EQ(RouteFind(path, mesh, {-300, 50}, {300, 50}, 9000, points), 3u);
    EXPECT_EQ(points[0], (AgentPoint{-96, 106}));
    EXPECT_EQ(points[2], (AgentPoint{300, 50}));
    EXPECT_EQ(RouteFind(path, mesh, {-300, 50}, {0, 0}, 9000, points), 0u);

    // However long one runs against its edges, one stays on it.
    AgentPoint at = {-300, 0};
    CRandom random(1);
    for (int step = 0; step < 20000; ++step) {
        const Coord2f motion = {float(random.GetRange(-300, 300)), float(random.GetRange(-300, 300))};
        at = walk(at, motion, PATH_WALK_SLIDE).Top();
        ASSERT_TRUE(PeQueryAltitude(mesh, at)) << at.x << ", " << at.y;
    }
}

TEST(Route, AMeshOfAnotherFormatIsNoMeshAndADamagedOneFails) {
    ByteArray bytes = MakeMesh();
    EXPECT_FALSE(PeIsLoaded(*PeLoad({})));
    EXPECT_FALSE(PeIsLoaded(*PeLoad(std::span(bytes).subspan(1))));
    bytes.Top() = std::byte{0xFF};
    EXPECT_FALSE(PeLoad(bytes));
}
