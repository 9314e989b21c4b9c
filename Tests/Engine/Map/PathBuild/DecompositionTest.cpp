#include <gtest/gtest.h>

#include "Tests/Engine/Map/PathFixture/PathCheck.h"
#include "Tests/Engine/Map/PathFixture/PathTown.h"

namespace {

// The ground is a square with a hole, through whose left side a portal leads to a floor that fills the hole.
// A barrel covers some of the portal on one of the two.
TArray<PathPoint> MakeYard(const RectF& barrel, uint32_t barrelPlane, bool isTurned) {
    TArray<PathPoint> points;
    PathAddOutline(points, PathMakeRect({-1000, -1000, 1000, 1000}));
    points.Add(PathMakeSeed({-900, 0}));
    for (const uint16_t plane : {0, 1}) {
        const size_t first = points.Count();
        PathAddOutline(points, {{0, -200}, {0, 200}, {400, 200}, {400, -200}}, plane);
        points[first] = {0, -200, 0, plane, PATH_POINT_PORTAL, 7, uint16_t(1 - plane)};
    }
    points.Add(PathMakeSeed({200, 0}, 1));
    PathAddOutline(points, PathMakeRect(barrel), barrelPlane);
    if (isTurned)
        for (PathPoint& point : points) std::swap(point.x, point.y);
    return points;
}

}  // namespace

TEST(PathDecomposition, TangledFieldsAgreeWithPlainGeometry) {
    for (uint32_t seed = 0; seed < 2000; ++seed) {
        SCOPED_TRACE(seed);
        const PathField field = PathMakeTangledField(seed);
        const PathField::Survey survey = field.TakeSurvey();
        Result<PathState> path = field.Build(survey.openPoints);
        ASSERT_TRUE(path) << path.Error();
        ASSERT_EQ(PathCheck(*path).Error(), "");
        ASSERT_NEAR(PathGetArea(*path->data, 0), survey.area, 25);

        CRandom random(seed + 1);
        for (int sample = 0; sample < 40; ++sample) {
            // Half of them at the height of corners, where the trapezoids are flat.
            Coord2f point = field.GetRandomPoint(random);
            if (sample % 2) point.y = MathRound(point.y / 100) * 100;
            if (field.GetDistanceToWall(point) < 0.1f) continue;
            ASSERT_EQ(PathValidatePoint(*path, {point.x, point.y}), field.IsOpen(point))
                << point.x << ", " << point.y;
        }
    }
}

TEST(PathDecomposition, WallsThatNearlyTouchAreStillWalls) {
    const PathField fields[] = {
        // Nearly level ones, on whole units.
        {{-300, -300, 300, 300},
         {},
         {{{49, -198}, {2, -201}},
          {{-63, -199}, {18, -200}},
          {{116, -200}, {93, -151}},
          {{34, -201}, {-7, -198}}}},
        // Houses of a row that is turned by a thousandth of a degree, wall to wall but for the rounding of
        // floats: one wall ends in the gap between two others.
        {{-300, -300, 300, 300},
         {},
         {{{-120.456825f, 26.0005283f}, {-168.63974f, 26.0014515f}},
          {{-72.2738953f, 25.9996033f}, {-120.456818f, 26.0005283f}},
          {{-120.456825f, 26.0005264f}, {-120.455833f, 77.9969635f}}}},
        // A neighbour's walls cross a house's corner.
        {{-400, -400, 400, 400},
         {{{220.971146f, -136.733276f},
           {309.35965f, -136.733368f},
           {309.359711f, -82.0401459f},
           {220.971207f, -82.0400543f}}},
         {{{220.971207f, -82.040062f}, {309.359711f, -82.0401535f}},
          {{309.359711f, -82.0401535f}, {309.359772f, -27.3469391f}}}},
    };
    for (const PathField& field : fields) {
        Result<PathState> path = field.Build(std::array{Coord2f{0, -290}});
        ASSERT_TRUE(path) << path.Error();
        EXPECT_EQ(PathCheck(*path).Error(), "");
        EXPECT_NEAR(PathGetArea(*path->data, 0), field.TakeSurvey().area, 25);
    }
}

TEST(PathDecomposition, APortalIsCutToWhatItsPartnerCanUse) {
    for (const bool isTurned : {false, true}) {
        PathState path = *PathMake(MakeYard({-50, 100, 50, 300}, 0, isTurned));
        ASSERT_EQ(PathCheck(path).Error(), "");
        const auto at = [&](float x, float y, uint32_t plane) {
            return isTurned ? AgentPoint{y, x, plane} : AgentPoint{x, y, plane};
        };
        std::array<AgentPoint, 9> points;
        // Out over the part that the barrel covers, and over the free part.
        ASSERT_EQ(PathWalk(path, at(100, 150, 1), at(-1, 0, 0).Xy(), 300, PATH_WALK_SINGLE_STEP, points), 1u);
        EXPECT_EQ(points[0].plane, 1u);
        ASSERT_EQ(PathWalk(path, at(100, 50, 1), at(-1, 0, 0).Xy(), 300, PATH_WALK_SINGLE_STEP, points), 2u);
        EXPECT_EQ(points[1].plane, 0u);

        ASSERT_EQ(PathSearch(path, at(100, 180, 1), at(-300, 180, 0), 5000, points).count, 3u);
        EXPECT_EQ(points[0], at(0, 100, 0));
        EXPECT_EQ(points[1], at(-50, 100, 0));
    }
}

TEST(PathDecomposition, BelowAGapAPortalOnlyLeadsOut) {
    PathState path = *PathMake(MakeYard({-50, -50, 50, 50}, 1, false));
    std::array<AgentPoint, 9> points;
    for (const float y : {100, -100}) {
        EXPECT_EQ(PathWalk(path, {100, y, 1}, {-1, 0}, 300, PATH_WALK_SINGLE_STEP, points), 2u);
        EXPECT_EQ(PathWalk(path, {-100, y, 0}, {1, 0}, 300, PATH_WALK_SINGLE_STEP, points), y > 0 ? 2u : 1u);
    }
}

TEST(PathDecomposition, APortalWithinOnePlaneMayBeOneWayForSearches) {
    const struct {
        uint32_t flags;
        bool westward, eastward;
    } cases[] = {{PATH_POINT_PORTAL_LEFT, false, true},
                 {PATH_POINT_PORTAL_RIGHT, true, false},
                 {PATH_POINT_PORTAL_LEFT | PATH_POINT_PORTAL_RIGHT, true, true}};
    for (const auto& [flags, westward, eastward] : cases) {
        TArray<PathPoint> points = {{0, 500, 0, 0, PATH_POINT_PORTAL | flags, 0x8000, 0},
                                    {0, -500, 0, 0, PATH_POINT_CHAIN_END},
                                    PathMakeSeed({-100, 0}),
                                    PathMakeSeed({100, 0})};
        PathAddOutline(points, PathMakeRect({-500, -500, 500, 500}));
        PathState path = *PathMake(points);
        ASSERT_EQ(path.data->portals.Count(), 2u);
        std::array<AgentPoint, 4> corners;
        EXPECT_EQ(PathSearch(path, {100, 0}, {-100, 0}, 5000, corners).reachesGoal, westward);
        EXPECT_EQ(PathSearch(path, {-100, 0}, {100, 0}, 5000, corners).reachesGoal, eastward);
        EXPECT_EQ(PathWalk(path, {100, 0}, {-1, 0}, 200, PATH_WALK_SINGLE_STEP, corners), 2u);
    }
}

TEST(PathDecomposition, TheBridgeAndTheGateArePassedAtEveryAngle) {
    for (int angle = 0; angle < 256; ++angle)
        for (const CPathShape& shape :
             {PathContentMakeBridge(1000, 200, 190), PathContentMakeGate(200, 160, 150, 300)}) {
            SCOPED_TRACE(angle);
            PathScene scene(1);
            scene.startPoints = {{1200, 1200}};
            scene.Place(shape, {0, 0, 0}, float(angle) * MATH_PI / 128);
            PathState path = *scene.BuildPaths();
            ASSERT_EQ(PathCheck(path).Error(), "");

            const Coord2f along = {scene.props[0].placement.forward.x, scene.props[0].placement.forward.y};
            for (const Coord2f direction : {along, -along}) {
                const AgentPoint start = {-600 * direction.x, -600 * direction.y};
                std::array<AgentPoint, 40> points;
                ASSERT_EQ(PathWalk(path, start, direction, 1200, PATH_WALK_SINGLE_STEP, points), 3u);
                EXPECT_EQ(points[0].plane, 1u);
                EXPECT_LT(MathLength(points[2].Xy() + start.Xy()), 2);

                ASSERT_EQ(PathSearch(path, start, {0, 0, 1}, 5000, points).count, 2u);
                EXPECT_EQ(points[1], (AgentPoint{0, 0, 1}));

                // Pressed against the railing, one slides off its end and walks on.
                const Coord2f askew = MathNormalize(direction + Coord2f{direction.y, -direction.x} *
                                                                    (angle % 2 ? 1.5f : -1.5f));
                const size_t count =
                    PathWalk(path, {0, 0, 1}, askew, 900, PATH_WALK_SLIDE, points).value_or(0);
                ASSERT_GT(count, 2u);
                EXPECT_EQ(points[count - 1].plane, 0u);
            }
        }
}
