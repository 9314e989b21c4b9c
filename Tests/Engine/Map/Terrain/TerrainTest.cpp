#include <gtest/gtest.h>

#include <random>
#include <thread>

#include "Base/Rtl/Hash.h"
#include "Engine/Gr/Scene/GrLight.h"
#include "Engine/Map/Terrain/TerrainObject.h"
#include "Sandbox/Content/Content.h"
#include "Sandbox/Content/Land/TerrainWriter.h"
#include "Tests/Engine/Gr/Gles3/Gles3Test.h"
#include "Tests/Engine/Map/Terrain/Fixture/RoughGround.h"

namespace {

class Terrain : public Gles3 {
protected:
    ~Terrain() override {
        TrnPrefsSet(TRN_PREF_TEX_QUALITY, 2);
        TrnSetDetailScale(1);
        TrnSetLodScale(nullptr, 1);
    }

    void Load(Coord2i chunks, uint32_t flags = 0) {
        TrnGround ground = MakeRoughGround(chunks, flags);
        ground.chunkRange = 4 * CHUNK_DIMS;
        m_terrain = TrnCreate(std::move(ground));
    }
    int Settle(const Coord3f& camera) {
        int frames = 0;
        do TrnUpdateFrame(*m_terrain, camera, true);
        while (++frames < 10000 && TrnIsBusy(*m_terrain));
        return frames;
    }
    float Pick(float reach) { return std::uniform_real_distribution(-reach, reach)(m_random); }

    // Each edge of a drawn triangle has its twin, unless no chunk is drawn beyond it.
    void ExpectNoCracks() {
        auto& chunks = m_terrain->update.GetChunks();
        uint32_t edges = 0, twins = 0;  // sums of hashes
        chunks.VisitAll([&](Coord2i coord, const TrnChunk& chunk) {
            ASSERT_EQ(chunk.drawnMesh.has_value(), static_cast<bool>(chunk.model));
            if (!chunk.model) return;
            // The high-detail form draws every triangle, whatever its mesh says.
            ASSERT_TRUE(!chunk.isHighDetail || chunk.pendingGeoset ||
                        chunk.drawnMesh->splitBoxes == TrnGetAllBoxes());
            chunk.drawnMesh->Walk(
                [](const TrnBox&) { return true; },
                [&](const TrnMeshTriangle& triangle) {
                    for (size_t i = 0; i < 3; ++i) {
                        const Coord2i from = triangle[i], to = triangle[(i + 1) % 3];
                        const auto side = [](int32_t sum) { return (sum == 2 * CHUNK_SIZE) - (sum == 0); };
                        const TrnChunk* beyond =
                            chunks.Find(coord + Coord2i{side(from.x + to.x), side(from.y + to.y)});
                        if (!beyond || !beyond->model) continue;
                        const Coord2i a = coord * CHUNK_SIZE + from, b = coord * CHUNK_SIZE + to;
                        edges += HashValue(std::array{a, b});
                        twins += HashValue(std::array{b, a});
                    }
                });
        });
        ASSERT_EQ(edges, twins);
    }

    // The mean green of the chunk south-east of the origin, from straight above.
    float Look() {
        SetSize({64, 64});
        TrnTexSetLightConstants(*m_terrain, {0xFFFFFFFF, 0.6f, 0xFFFFFFFF, 0.2f, {0.9f, 0, 0.42f}});
        GrTransformIdentity(GR_TRANSFORM_PROJECTION);
        GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {-1536, -1536, 1536, 1536}, 9000);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        GrTransformLookAt(GR_TRANSFORM_VIEW, {1536, -1536, -4000}, {1536, -1536, 0}, {0, 1, 0});
        TArray<HGrModel> models;
        TrnGetRenderModels(*m_terrain, CMapVisBits(), MAP_VIS_NORMAL, models);
        GrModelListSetCamera(models);
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
        GrDeviceRenderModels(models);
        const CImage image = ReadBack({64, 64});
        GrDeviceEndFrame();
        float sum = 0;
        MapForEachCell({0, 0, 64, 64}, [&](Coord2i at) { sum += Pixel(image, at.x, at.y) >> 8 & 0xFF; });
        return sum / (64 * 64);
    }

    const CContentArchive m_content;
    TerrainPtr m_terrain;
    std::mt19937 m_random{5};
};

}  // namespace

TEST_F(Terrain, NoFlightOpensACrackOrLeavesATrace) {
    Load({11, 10});
    const TrnGround& ground = TrnGetGround(*m_terrain);
    Coord3f camera = {0, 0, -900};
    std::vector<std::optional<TrnMesh>> drawn;
    int generations = 0;
    for (int leg = 0; leg < 24; ++leg) {
        if (leg % 7 == 6) camera = {Pick(20000), Pick(20000), -900};
        if (leg % 8 == 3) TrnPrefsSet(TRN_PREF_TEX_QUALITY, m_random() % 5);
        if (leg % 9 == 4) TrnSetLodScale(m_terrain.get(), 1.5f + Pick(1));
        TrnSetUpdatesAllowed(*m_terrain, leg % 5 != 3);
        TrnPrefsApply(*m_terrain);
        const Coord3f step = (Coord3f{Pick(15000), Pick(15000), -900} - camera) * (1.0f / 300);
        for (int frame = 0; frame < 150; ++frame) {
            TrnUpdateFrame(*m_terrain, camera += step, m_random() % 4);
            std::vector<std::optional<TrnMesh>> now;
            m_terrain->update.GetChunks().VisitAll(
                [&](Coord2i, const TrnChunk& chunk) { now.push_back(chunk.drawnMesh); });
            if (std::exchange(drawn, now) == now) continue;
            ++generations;
            ASSERT_NO_FATAL_FAILURE(ExpectNoCracks()) << leg;
        }
        GrDeviceEndFrame();
    }
    EXPECT_GT(generations, 40);

    // Where it ends, it is what a terrain that starts there is.
    TrnSetUpdatesAllowed(*m_terrain, true);
    TrnUpdateFrame(*m_terrain, camera, true);
    m_terrain->update.RequestEvaluation();
    Settle(camera);
    const TerrainPtr fresh = TrnCreate(ground);
    TrnUpdateFrame(*fresh, camera, true);
    EXPECT_FALSE(TrnIsBusy(*fresh));
    fresh->update.GetChunks().VisitAll([&](Coord2i coord, const TrnChunk& expected) {
        const TrnChunk& chunk = *m_terrain->update.GetChunks().Find(coord);
        EXPECT_TRUE(chunk.drawnMesh == expected.drawnMesh);
        EXPECT_EQ(chunk.isHighDetail, expected.isHighDetail);
        EXPECT_EQ(chunk.lightMap.level, expected.lightMap.level);
    });
}

TEST_F(Terrain, OnlyAJumpIsWorkedOffAtOnce) {
    Load({12, 1});
    EXPECT_EQ(Settle({-6500, 1500, 0}), 1);
    EXPECT_EQ(Settle({-6200, 1500, 0}), 1) << "within the half chunk there is nothing to do";
    TrnSetBudget(*m_terrain, MAP_TERRAIN_BUDGET_CINEMATIC);
    const int cinematic = Settle({-6000, 1500, 0});
    Settle({-6200, 1500, 0});
    TrnSetBudget(*m_terrain, MAP_TERRAIN_BUDGET_NORMAL);
    EXPECT_GT(cinematic, 3);
    EXPECT_GT(Settle({-6000, 1500, 0}), cinematic);

    TrnUpdateFrame(*m_terrain, {9000, 1500, 0}, false);
    EXPECT_FALSE(TrnIsBusy(*m_terrain)) << "there would be no ground in this frame";
    TrnSetUpdatesAllowed(*m_terrain, false);
    for (int frame = 0; frame < 3; ++frame) TrnUpdateFrame(*m_terrain, {-9000, 1500, 0}, true);
    TrnSetUpdatesAllowed(*m_terrain, true);
    EXPECT_EQ(Settle({-9000, 1500, 0}) + Settle({9000, 1500, 0}), 2);
    EXPECT_EQ(m_terrain->update.GetChunks().GetRect(), (RectI{4, 0, 12, 1}));
    TrnSetDetailScale(2);
    TrnSetLodScale(m_terrain.get(), 1);
    Settle({9000, 1500, 0});
    EXPECT_EQ(m_terrain->update.GetChunks().GetRect(), (RectI{0, 0, 12, 1})) << "nobody has moved";
    EXPECT_EQ(Settle({NAN, 0, 0}) + Settle({1e7f, 0, 0}), 2);
    EXPECT_EQ(m_terrain->update.GetChunks().GetRect(), RectI{});
}

TEST_F(Terrain, AChunkLooksAlikeInEveryFormAndBand) {
    Load({10, 2}, MAP_FLAG_MODULATE_2X);
    // The downloader converts the next map meanwhile.
    std::jthread downloader([&ground = TrnGetGround(*m_terrain)] {
        MsProgress progress;
        EXPECT_TRUE(TrnDataImport(ground.mapRect, 0,
                                  *BloatGround(ground.mapRect, TerrainWriteStripped(ground)), {}, progress));
    });
    Settle({1500, -1500, -500});
    const float near = Look();
    EXPECT_GT(near, 60);
    for (const float x : {-4000, -7000, -10000}) {
        Settle({x, -1500, -500});
        EXPECT_NEAR(Look(), near, 3) << x;
    }
    for (const uint32_t quality : {0, 4}) {
        TrnPrefsSet(TRN_PREF_TEX_QUALITY, quality);
        TrnPrefsApply(*m_terrain);
        Settle({1500, -1500, -500});
        EXPECT_NEAR(Look(), near, 3) << quality;
    }

    TrnTexSetShading(*m_terrain, {.lightElevation = 0.05f});
    Settle({1500, -1500, -500});
    const float dusk = Look();
    EXPECT_LT(dusk, near - 10);
    GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_DETAIL, 0);
    TrnPrefsApply(*m_terrain);
    const HGrLight sun = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0xFFFFFFFF, 1);
    GrLightSetDirection(sun, {0, 0, 1});
    EXPECT_GT(Look(), 15) << "without programs";
}

TEST_F(Terrain, ALineFollowsTheDrawnSurfaceAcrossChunks) {
    Load({6, 6});
    TrnSetUpdatesAllowed(*m_terrain, false);
    TrnUpdateFrame(*m_terrain, {-3000, 0, -500}, true);
    TArray<Coord3f> line;
    for (int i = 0; i < 60; ++i) {
        Coord2f start = {Pick(9000), Pick(9000)}, end = {Pick(9000), Pick(9000)};
        if (i % 4 == 0) start.x = end.x = 0;
        ASSERT_TRUE(TrnQueryLine(*m_terrain, start, end, line));
        EXPECT_LT(MathLength(Coord2f{line[0].x, line[0].y} - start), 0.2f);
        EXPECT_LT(MathLength(Coord2f{line.Top().x, line.Top().y} - end), 0.2f);
        for (size_t k = 1; k < line.Count(); ++k) {
            const Coord3f middle = (line[k - 1] + line[k]) * 0.5f;
            const float clearance = middle.z - *TrnQuerySurfaceAltitude(*m_terrain, {{middle.x, middle.y}});
            ASSERT_TRUE(clearance > -0.1f && clearance < 12) << i << " " << clearance;
        }
    }
    EXPECT_FALSE(TrnQueryLine(*m_terrain, {-2e4f, 0}, {-2e4f, 9}, line));
    EXPECT_EQ(line, (TArray<Coord3f>{{-2e4f, 0, 0}, {-2e4f, 9, 0}}));
}

TEST_F(Terrain, OverlaysGetTheTrianglesUnderThem) {
    Load({4, 4});
    Settle({0, 0, -500});
    TArray<Coord3f> mesh;
    const auto covers = [&](Coord2f at) {
        for (size_t i = 0; i < mesh.Count(); i += 3) {
            const auto isInside = [&](size_t from, size_t to) {
                const Coord3f start = mesh[i + from], way = mesh[i + to] - start;
                return MathCross(Coord2f{way.x, way.y}, at - Coord2f{start.x, start.y}) <= 0;
            };
            if (isInside(0, 1) && isInside(1, 2) && isInside(2, 0)) return true;
        }
        return false;
    };
    EXPECT_TRUE(TrnQueryGeoMeshCircle(*m_terrain, {{10, -20}, 300}, mesh));
    EXPECT_FALSE(TrnQueryGeoMeshCircle(*m_terrain, {{10, -20}, 300}, mesh));
    for (int i = 0; i < 50; ++i) EXPECT_TRUE(covers({10 + Pick(210), -20 + Pick(210)}));
    EXPECT_FALSE(covers({300, 280}));

    EXPECT_TRUE(
        TrnQueryGeoMeshQuad(*m_terrain, {{{-500, -480}, {480, 500}, {500, 480}, {-480, -500}}}, mesh));
    EXPECT_TRUE(covers({-401, -403}) && covers({5, 3}) && !covers({300, -300}));
    for (const TrnCircle refused : {TrnCircle{{0, 0}, 0}, {{0, 0}, 6000}, {{5e4f, 0}, 90}, {{NAN, 0}, 90}}) {
        mesh = {{}};
        EXPECT_TRUE(TrnQueryGeoMeshCircle(*m_terrain, refused, mesh) && mesh.IsEmpty());
    }
}

TEST_F(Terrain, KnowsWhatLiesInFullShadow) {
    Load({2, 2});
    const TrnGround& ground = TrnGetGround(*m_terrain);
    EXPECT_FALSE(TrnTexLightGet(*m_terrain, {}).texture);
    Settle({0, 0, -500});
    int dark = 0;
    MapForEachCell({0, 0, CHUNK_SIZE, CHUNK_SIZE}, [&](Coord2i tile) {
        const Coord3f corner = ground.GetPosition(tile);
        const bool isDark = TrnQueryLightColor(*m_terrain, {corner.x + 70, corner.y - 70});
        EXPECT_TRUE(isDark || !ground.shadows[0].IsDark(tile));
        dark += isDark;
    });
    EXPECT_TRUE(dark > 10 && dark < 900) << dark;
}
