// Many walks and searches on fields full of special cases, against plain geometry.

#include <gtest/gtest.h>

#include "Tests/Engine/Map/PathFixture/PathCheck.h"
#include "Tests/Engine/Map/PathFixture/PathTown.h"

namespace {

constexpr uint32_t FIELDS = 500, QUERIES = 100;
constexpr float ROUNDING = 0.05f;
// A ray meets an edge up to a thousandth of its length beside it, and then goes on from the corner.
constexpr float CORNER_CUT = 1.5f;

// Anywhere, on a wall, or in a corner.
AgentPoint PickPoint(const PathState& path, CRandom& random, uint32_t plane = AGENT_PLANE_GROUND) {
    const std::span<const PathTrapezoid> trapezoids = path.data->GetTrapezoids(plane);
    const PathTrapezoid& trapezoid = trapezoids[random.GetUnsigned() % trapezoids.size()];
    const auto pick = [&] { return std::clamp(2 * random.GetFloat() - 0.5f, 0.0f, 1.0f); };
    const float across = pick(), up = pick();
    return {std::lerp(std::lerp(trapezoid.bottom.xLeft, trapezoid.bottom.xRight, across),
                      std::lerp(trapezoid.top.xLeft, trapezoid.top.xRight, across), up),
            std::lerp(trapezoid.bottom.y, trapezoid.top.y, up), plane};
}

Coord2f PickDirection(CRandom& random) {
    const float angle =
        random.GetUnsigned() % 3 ? 2 * MATH_PI * random.GetFloat() : MATH_PI / 4 * random.GetRange(0, 7);
    return {std::cos(angle), std::sin(angle)};
}

// Gives the length.
Result<float> Follow(const PathField& field, Coord2f from, std::span<const AgentPoint> points,
                     float cornerCut) {
    float length = 0;
    for (const AgentPoint& point : points) {
        const Coord2f to = point.Xy(), middle = (from + to) * 0.5f;
        const auto isOutside = [&](Coord2f at, float tolerance) {
            return !field.IsOpen(at) && field.GetDistanceToWall(at) > tolerance;
        };
        if (isOutside(to, ROUNDING) || isOutside(middle, cornerCut) ||
            field.GetDeepestCrossing({from, to}) > cornerCut)
            return Fail("(%.9g, %.9g) to (%.9g, %.9g) goes through a wall", from.x, from.y, to.x, to.y);
        length += MathLength(to - std::exchange(from, to));
    }
    return length;
}

// Dijkstra's algorithm over all corners that see each other. The blocks are convex, and apart.
float GetShortestLength(const PathField& field, Coord2f start, Coord2f goal) {
    struct Corner {
        Coord2f point;
        float length = std::numeric_limits<float>::infinity();
    };
    TArray<Corner> open = {{start, 0}, {goal}};
    for (const PathPolygon& block : field.blocks)
        for (const Coord2f corner : block) open.Add({corner});
    for (;;) {
        const auto nearest = std::ranges::min_element(open, {}, &Corner::length);
        const Corner from = *nearest;
        if (from.point == goal) return from.length;
        open.RemoveSwap(nearest - open.begin());
        for (Corner& to : open) {
            const float length = from.length + MathLength(to.point - from.point);
            if (length < to.length &&
                Follow(field, from.point, std::array{AgentPoint{to.point.x, to.point.y}}, ROUNDING))
                to.length = length;
        }
    }
}

}  // namespace

TEST(PathField, WalksStayOnTheWalkableAreaAndMeetNoLimit) {
    for (uint32_t seed = 0; seed < FIELDS; ++seed) {
        const PathField field = PathMakeTangledField(seed);
        PathState path = *field.Build(field.TakeSurvey().openPoints);
        CRandom random(seed + 1);
        for (uint32_t query = 0; query < QUERIES; ++query) {
            const AgentPoint start = PickPoint(path, random);
            const Coord2f direction = PickDirection(random);
            const float distance = 1500 * random.GetFloat();
            const std::string trace = StrPrintf("field %u from (%.9g, %.9g) along (%.9g, %.9g) for %g", seed,
                                                start.x, start.y, direction.x, direction.y, distance);
            std::array<AgentPoint, 100> points;
            const size_t count = PathWalk(path, start, direction, distance,
                                          query % 4 ? PATH_WALK_SLIDE : PATH_WALK_SINGLE_STEP, points)
                                     .value_or(0);
            ASSERT_GT(count, 0u) << trace;
            const Result<float> length =
                Follow(field, start.Xy(), std::span(points).first(count), CORNER_CUT);
            ASSERT_TRUE(length) << trace << ": " << length.Error();
            EXPECT_LT(*length, distance + ROUNDING) << trace;
            if (*length < distance - CORNER_CUT) {
                EXPECT_LT(field.GetDistanceToWall(points[count - 1].Xy()), ROUNDING)
                    << trace << " stops in the open";
            }
        }
    }
}

TEST(PathField, ASearchArrivesExactlyWhenAFloodDoes) {
    for (uint32_t seed = 0; seed < FIELDS; ++seed) {
        const PathField field = PathMakeTangledField(seed);
        PathState path = *field.Build(field.TakeSurvey().openPoints);
        const TArray<uint32_t> regions = PathFindRegions(*path.data);
        CRandom random(seed + 1);
        for (uint32_t query = 0; query < QUERIES; ++query) {
            const AgentPoint start = PickPoint(path, random),
                             goal = FindPointTrapezoid(path, PickPoint(path, random));
            const std::string trace = StrPrintf("field %u from (%.9g, %.9g) to (%.9g, %.9g)", seed, start.x,
                                                start.y, goal.x, goal.y);
            std::array<AgentPoint, 100> points;
            const PathRoute route = PathSearch(path, start, goal, 1e5f, points);
            EXPECT_EQ(route.reachesGoal, regions[FindBufferTrapezoid(path, start)] ==
                                             regions[FindPointTrapezoid(path, goal).trapezoid])
                << trace;
            ASSERT_GT(route.count, 0u) << trace;
            const Result<float> length =
                Follow(field, start.Xy(), std::span(points).first(route.count), CORNER_CUT);
            ASSERT_TRUE(length) << trace << ": " << length.Error();
            if (route.reachesGoal) {
                EXPECT_LT(MathLength(points[route.count - 1].Xy() - goal.Xy()), ROUNDING) << trace;
            }
        }
    }
}

TEST(PathField, RoutesAreNearlyTheShortest) {
    constexpr int ROUTES = 100;
    const PathField field = PathMakeBlockField(1, 4, 400);
    PathState path = *field.Build(field.TakeSurvey().openPoints);
    CRandom random(1);
    double sum = 0;
    for (int query = 0; query < ROUTES; ++query) {
        const AgentPoint start = PickPoint(path, random), goal = PickPoint(path, random);
        std::array<AgentPoint, 100> points;
        const size_t count = PathSearch(path, start, goal, 1e5f, points).count;
        const double ratio = (1 + *Follow(field, start.Xy(), std::span(points).first(count), ROUNDING)) /
                             (1 + GetShortestLength(field, start.Xy(), goal.Xy()));
        EXPECT_GT(ratio, 0.999);
        sum += ratio;
    }
    EXPECT_LT(sum / ROUTES, 1.03);
}

TEST(PathField, EachLegAmongPortalsLiesOnThePlaneOfItsStart) {
    PathState path = *PathMakeTown().BuildPaths();
    CRandom random(1);
    const auto pick = [&] { return PickPoint(path, random, random.GetUnsigned() % path.data->maps.Count()); };
    const auto getMiss = [&](Coord2f at, uint32_t plane) {
        const AgentPoint found = FindPointTrapezoid(path, {at.x, at.y, plane});
        return found.trapezoid == PATH_NONE ? PATH_BUFFER_DISTANCE : MathLength(found.Xy() - at);
    };
    for (uint32_t query = 0; query < FIELDS * QUERIES; ++query) {
        AgentPoint at = pick();
        std::array<AgentPoint, 100> points;
        const size_t count =
            query % 2 ? PathSearch(path, at, pick(), 1e5f, points).count
                      : PathWalk(path, at, PickDirection(random), 900, PATH_WALK_SLIDE, points).value_or(0);
        ASSERT_GT(count, 0u) << query;
        for (const AgentPoint& next : std::span(points).first(count)) {
            ASSERT_LT(getMiss(next.Xy(), next.plane), ROUNDING) << query;
            ASSERT_LT(getMiss((at.Xy() + next.Xy()) * 0.5f, at.plane), CORNER_CUT) << query;
            at = next;
        }
    }
}
