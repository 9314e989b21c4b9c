#include "Engine/Map/Terrain/Ground/TrnQuery.h"

#include <gtest/gtest.h>

#include <random>

#include "Engine/Map/Terrain/Ground/TrnShapes.h"
#include "Tests/Engine/Map/Terrain/Fixture/RoughGround.h"

namespace {

// z = height + x * slope
TrnGround MakePlane(float height, float slope, uint32_t flags = 0) {
    TrnGround ground({0, 0, CHUNK_DIMS, CHUNK_DIMS}, flags);
    MapForEachCell({0, 0, 33, 33}, [&](Coord2i at) { ground.heights[at] = height + slope * XY_DIST * at.x; });
    ground.UpdateHeightRanges();
    return ground;
}

std::optional<double> IntersectEveryTriangle(const TrnGround& ground, const Coord3f& start,
                                             const Coord3f& end) {
    std::optional<double> nearest;
    TrnForEachTriangle(ground, {0, 0, ground.dims.x, ground.dims.y}, [&](const TrnTriangle& triangle) {
        const Coord3f up = MathCross(triangle[2] - triangle[1], triangle[0] - triangle[1]);
        const double before = MathDot(up, start - triangle[0]), after = MathDot(up, end - triangle[0]);
        if (before <= 0 || after > 0) return;
        const double t = before / (before - after);
        const Coord3f hit = start + (end - start) * static_cast<float>(t);
        for (size_t i = 0; i < 3; ++i)
            if (MathCross(triangle[(i + 1) % 3] - triangle[i], hit - triangle[i]).z > 0.1f) return;
        nearest = std::min(nearest.value_or(1), t);
    });
    return nearest;
}

}  // namespace

TEST(TrnQuery, ACircleRestsOnItsHighestPoint) {
    const TrnGround slope = MakePlane(-5000, 1);
    Coord3f normal;
    for (const float radius : {0.0f, 10.0f, 96.0f, 700.0f}) {
        EXPECT_NEAR(*TrnQueryAltitude(slope, {{1000, 1234}, radius}, &normal), -4000 - std::max(radius, 1.0f),
                    0.01f);
        for (const Coord3f& n : {normal, TrnQueryGeoCircle(slope, {{1000, 1234}, radius})})
            EXPECT_LT(MathLength(n - Coord3f{1, 0, -1} * std::sqrt(0.5f)), 1e-3f);
    }

    EXPECT_EQ(TrnQueryAltitude(MakePlane(50, 0), {{5, 5}}), 50);
    const TrnGround sunken = MakePlane(50, 1, MAP_FLAG_GROUND_FLOOR);
    EXPECT_EQ(TrnQueryAltitude(sunken, {{5, 5}}, &normal), 0);
    EXPECT_EQ(normal, TRN_UP);
    for (const Coord2f outside : {Coord2f{-1, 5}, {5, 1e30f}, {NAN, 5}}) {
        EXPECT_FALSE(TrnQueryAltitude(sunken, {outside}));
        EXPECT_LT(TrnQueryGeoCircle(sunken, {outside, 200}).z, 0);
    }
}

TEST(TrnQuery, RaysEqualATestOfEveryTriangleAndAltitudesLieOnTheSurface) {
    const TrnGround ground = MakeRoughGround({2, 2});
    std::mt19937 random(3);
    const auto pick = [&](float reach) { return std::uniform_real_distribution(-reach, reach)(random); };
    int hits = 0;
    for (int i = 0; i < 1500; ++i) {
        Coord3f start = {pick(4000), pick(4000), pick(900) - 400}, end = {pick(4000), pick(4000), pick(900)};
        // Along the edges of triangles and chunks, where a ray could slip through.
        if (i % 5 == 0) start.x = end.x = XY_DIST * (i % 3);
        if (i % 5 == 1) start.y = start.x, end.y = end.x;
        const std::optional<float> t = TrnQueryIntersectSimple(ground, start, end);
        ASSERT_NEAR(t.value_or(-1), IntersectEveryTriangle(ground, start, end).value_or(-1), 1e-4) << i;
        if (!t) continue;
        ++hits;
        const Coord3f hit = start + (end - start) * *t;
        const float clearance = hit.z - *TrnQueryAltitude(ground, {{hit.x, hit.y}});
        ASSERT_TRUE(clearance > -0.05f && clearance < 12) << clearance;
    }
    EXPECT_GT(hits, 500);
}

TEST(TrnQuery, RaysHitFromAboveAndStopAtTheFloor) {
    const Coord3f above = {96, 96, -50}, below = {96, 96, 50};
    EXPECT_EQ(TrnQueryIntersectSimple(MakePlane(10, 0), above, below), 0.6f);
    EXPECT_FALSE(TrnQueryIntersectSimple(MakePlane(10, 0), below, above));
    EXPECT_EQ(TrnQueryIntersectSimple(MakePlane(10, 0, MAP_FLAG_GROUND_FLOOR), above, below), 0.5f);
    EXPECT_EQ(TrnQueryIntersectSimple(MakePlane(-20, 0, MAP_FLAG_GROUND_FLOOR), above, below), 0.3f);
    EXPECT_FALSE(TrnQueryIntersectSimple(MakePlane(10, 0, MAP_FLAG_GROUND_FLOOR), {-9, 0, -50}, {-9, 0, 50}));
    EXPECT_FALSE(TrnQueryIntersect(MakePlane(40000, 0), above, -TRN_UP, 100000));
    EXPECT_EQ(
        TrnQueryIntersect(TrnGroundCreate({0, 0, 0, 33 * XY_DIST}, 0), {6000, -2800, -150}, -TRN_UP, 80), 50);
}

TEST(TrnQuery, CoordinatesStayOnTheGrid) {
    const TrnGround ground = MakePlane(0, 0);
    EXPECT_EQ(TrnQueryTileCoord(ground, {-48, 3072}), (Coord2i{0, 0}));
    EXPECT_EQ(TrnQueryTileCoord(ground, {3119.9f, 2900}), (Coord2i{32, 2}));
    EXPECT_FALSE(TrnQueryTileCoord(ground, {-48.01f, 5}) || TrnQueryTileCoord(ground, {3120, 5}));
    EXPECT_EQ(TrnQueryVertices(ground, ground.mapRect, 1).rect, TrnGetVertexRect(ground));
    const TrnVertices part = TrnQueryVertices(ground, {2700, 900, 3468, 1284}, 8);
    EXPECT_EQ(part.rect, (RectI{24, 16, 32, 24}));
    EXPECT_EQ(part.center, (Coord2i{32, 21}));
    EXPECT_EQ(part.size, (Coord2i{9, 5}));
    EXPECT_EQ(TrnQueryVertices(ground, {-900, 0, -700, 100}, 1).rect, RectI{});
}
