#include "Engine/Map/Vis/MapVis.h"

#include <gtest/gtest.h>

#include "Base/Rtl/Random.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Map/Terrain/Ground/TrnQuery.h"

namespace {

constexpr float CELL = MapVisGetCellSize(0);

template <class GetHeight>
TrnGround MakeGround(int32_t chunks, GetHeight&& getHeight) {
    TrnGround ground(MapParamsCreateDefault({chunks * CHUNK_DIMS, chunks * CHUNK_DIMS}).rect, 0);
    MapForEachCell(TrnGetVertexRect(ground), [&](Coord2i sample) {
        const Coord3f at = ground.GetPosition(sample);
        ground.heights[sample] = -getHeight(Coord2f{at.x, at.y});
    });
    ground.UpdateHeightRanges();
    return ground;
}

void Look(const Coord3f& eye, Coord2f direction) {
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspective(GR_TRANSFORM_PROJECTION, 1.2f, 60000, 1, GR_PERSPECTIVE_VERTICAL);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, eye, eye + Coord3f{direction.x, direction.y, 0.1f} * 100, TRN_UP);
}

bool Sees(const CMapVis& vis, Coord2f at, uint32_t level = 0, EMapVisType type = MAP_VIS_NORMAL) {
    return vis.GetBits().Test(type, level, MapGetCell(vis.GetGround().mapRect, at, MapVisGetCellSize(level)));
}

TEST(MapVis, WhatARayReachesIsMarkedAndMuchElseIsNot) {
    const TrnGround ground = MakeGround(6, [](Coord2f at) {
        return 500 + 520 * std::sin(at.x / 900) * std::sin(at.y / 1100) + 200 * std::sin((at.x + at.y) / 640);
    });
    CMapVis vis(ground, {});
    CRandom random(1);
    const auto pick = [&](float reach) { return reach * (2 * random.GetFloat() - 1); };
    const auto over = [&](Coord2f at, float height) {
        return Coord3f{at.x, at.y, *TrnQueryAltitude(ground, {at}) - height};
    };
    int seen = 0, hidden = 0, culled = 0;
    for (int view = 0; view < 60; ++view) {
        const Coord3f eye = over({pick(9000), pick(9000)}, 160 + pick(100));
        const float heading = pick(MATH_PI);
        Look(eye, {std::cos(heading), std::sin(heading)});
        vis.Update(eye, 0);
        EXPECT_TRUE(Sees(vis, {eye.x, eye.y}));
        for (int i = 0; i < 400; ++i) {
            const float radians = heading + pick(0.5f), distance = 6000 + pick(6000);
            const Coord2f at = {eye.x + distance * std::cos(radians), eye.y + distance * std::sin(radians)};
            if (std::max(std::abs(at.x), std::abs(at.y)) >= ground.mapRect.x1) continue;
            if (TrnQueryIntersectSimple(ground, eye, over(at, 72))) {
                ++hidden;
                culled += !Sees(vis, at);
            } else {
                ++seen;
                EXPECT_TRUE(Sees(vis, at)) << "view " << view << " at " << distance;
            }
        }
    }
    EXPECT_GT(seen, 2000);
    EXPECT_GT(culled, hidden / 2);
}

TEST(MapVis, ATowerShowsOverTheRidgeThatHidesItsGround) {
    const TrnGround ground = MakeGround(2, [](Coord2f at) { return std::abs(at.x) < 400 ? 600.0f : 0.0f; });
    const Coord2f tower = {2000, 100}, beside = {2000, 900}, behind = {-2500, 100};
    TArray<MapVisTops> chunks;
    chunks.SetCount(4);
    for (MapVisTops& tops : chunks) tops.fill(INFINITY);
    const Coord2i block = MapGetCell(ground.mapRect, tower, CELL);
    chunks[1][block.y * 16 + block.x - 16] = -1500;
    CMapVis vis(ground, *MapVisDataLoad(ground.mapRect, MapVisDataWrite(100, chunks)));

    Coord3f eye = {-2000, 100, -100};
    Look(eye, {1, 0});
    EXPECT_TRUE(vis.Update(eye, 0));
    EXPECT_TRUE(Sees(vis, tower) && Sees(vis, tower, MAP_VIS_LEVEL_CHUNKS));
    EXPECT_FALSE(Sees(vis, beside) || Sees(vis, behind));
    EXPECT_TRUE(Sees(vis, {-1000, 100}, 0, MAP_VIS_REFLECTION) && vis.IsWaterInView());
    vis.UseData(false);
    vis.Update(eye, 0);
    EXPECT_FALSE(Sees(vis, tower));
    EXPECT_EQ(vis.GetHorizon().Get(vis.GetCameraCell()).top, -MAP_VIS_DEFAULT_MARGIN);
    vis.UseData(true);
    vis.Update(eye, 0);
    EXPECT_EQ(vis.GetHorizon().Get(vis.GetCameraCell()).top, -100) << "the map's own margin comes back";

    EXPECT_FALSE(vis.Update(eye + Coord3f{0, 0, 40}, 0));
    EXPECT_FALSE(vis.Update(eye - Coord3f{0, 0, 49}, 0));
    EXPECT_TRUE(vis.Update(eye - Coord3f{0, 0, 51}, 0));
    EXPECT_TRUE(vis.Update(eye, 500));
    EXPECT_FALSE(Sees(vis, {-1000, 100}, 0, MAP_VIS_REFLECTION) || vis.IsWaterInView())
        << "no line comes down to such deep water";
    EXPECT_TRUE(vis.Update({1e6f, -1e6f, 0}, 0));
}

TEST(MapVis, DataComesBackNoLowerAndDamageIsRefused) {
    const RectF rect = {0, 0, 2 * CHUNK_DIMS, CHUNK_DIMS};
    std::array<MapVisTops, 2> chunks;
    CRandom random(1);
    chunks[0].fill(-700);
    for (float& top : chunks[1])
        top = std::array{INFINITY, INFINITY, -300.0f, -3000 * random.GetFloat()}[random.GetRange(0, 3)];
    ByteArray chunk = MapVisDataWrite(240, chunks);
    const MapVisData data = *MapVisDataLoad(rect, chunk);
    for (size_t i = 0; i < 2 * chunks[0].size(); ++i) {
        const float wanted = chunks[i / 256][i % 256], top = data.GetTops(i / 256)[i % 256];
        EXPECT_TRUE(top <= wanted + 0.01f && top >= wanted - 12) << top << " for " << wanted;
    }

    // Behind the header, the offsets and a scale stands the first chunk's one run.
    std::byte& repeats = chunk[16 + 8 + 8 + 2];
    ASSERT_EQ(repeats, std::byte{254});
    repeats = std::byte{255};
    EXPECT_FALSE(MapVisDataLoad(rect, chunk));
    chunk[0] = {};
    EXPECT_TRUE(MapVisDataLoad(rect, chunk)->packed.IsEmpty());
}

}  // namespace
