// Lightning and streaks.
#include <gtest/gtest.h>

#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Effects/EffectVertex.h"
#include "Engine/Gr/Effects/GrLightning.h"
#include "Engine/Gr/Effects/GrStreak.h"
#include "Tests/Engine/Gr/Effects/Drawn.h"

namespace {

class Ribbon : public testing::Test {
protected:
    static TArray<EffectVertex> GetVertices(const HGrGeometry& geometry) {
        return TArray<EffectVertex>(Drawn(geometry, 0, GR_MATRIX_IDENTITY, m_view).Get<EffectVertex>());
    }
    static size_t CountBolts(const HGrLightning& lightning, uint32_t segments) {
        return GetVertices(lightning).Count() / (2 * segments + 2);
    }

    // From far in front, so that nothing lies edgewise.
    static constexpr GrMatrix m_view = {{{1, 0, 0, 0}, {0, 1, 0, 1000}, {0, 0, 1, 0}}, 0};
    PropContext m_context{true, nullptr, 1};
    CPropScope m_scope{&m_context};
};

}  // namespace

TEST_F(Ribbon, SourcesStrikeAtTheirPeriod) {
    const HGrLightning lightning = GrLightningCreate({.lifetime = {10, 10}, .segmentCount = 3});
    GrLightningAddSource(lightning, {}, 0.25f, 1);
    GrLightningAddSource(lightning, {}, 0, 2);  // as often as it can, once its target is there
    EXPECT_FALSE(GrLightningStep(lightning, 1));
    GrLightningAddTarget(lightning, {.position = {100, 0, 0}});
    EXPECT_TRUE(GrLightningStep(lightning, 5));  // counts as one second
    EXPECT_EQ(CountBolts(lightning, 3), 4u);
    GrLightningStep(lightning, 1, 2);
    GrLightningStep(lightning, 1, GR_LIGHTNING_ALL, 2);
    EXPECT_EQ(CountBolts(lightning, 3), 4u);
    GrLightningAddTarget(lightning, {.position = {0, 0, 100}});
    GrLightningStep(lightning, 0.5f, 2);
    EXPECT_NEAR(static_cast<double>(CountBolts(lightning, 3)), 4 + 50, 1);
    // Masks name the first 32.
    const HGrLightning crowded = GrLightningCreate({.lifetime = {2, 1}, .segmentCount = 3});
    for (int i = 0; i < 40; ++i) {
        GrLightningAddSource(crowded, {.size = {3, 1}}, 0.9f, i < 32 ? ~0u : 0);
        GrLightningAddTarget(crowded, {});
    }
    GrLightningStep(crowded, 0.9f);
    EXPECT_NEAR(static_cast<double>(CountBolts(crowded, 3)), 32, 1);
    // The bolts are as many as indices can name.
    const HGrLightning dense = GrLightningCreate({.lifetime = {1000, 1000}, .segmentCount = 1000});
    GrLightningAddSource(dense, {}, 0);
    GrLightningAddTarget(dense, {});
    GrLightningStep(dense, 1);
    EXPECT_EQ(CountBolts(dense, 1000), 32u);
    for (const EffectVertex& vertex : GetVertices(dense)) ASSERT_EQ(vertex.position, Coord3f{});
}

TEST_F(Ribbon, BoltsBendBetweenTheirEnds) {
    const HGrLightning lightning = GrLightningCreate(
        {.lifetime = {1, 1}, .strikeRate = 10, .segmentCount = 7, .textureLength = 20, .halfWidth = 2});
    GrLightningSetColorRamp(lightning, std::array{GrColorKey{0, 0xFF0000FF}, GrColorKey{1, 0x000000FF}});
    GrLightningAddSource(lightning, {.position = {10, 0, 0}}, 0.5f);
    GrLightningAddTarget(lightning, {.position = {90, 0, 0}});
    GrLightningStep(lightning, 0.5f);
    GrLightningStep(lightning, 0.1f, 0);
    const auto first = GetVertices(lightning);
    ASSERT_EQ(first.Count(), 16u);
    EXPECT_EQ(first[0].position, (Coord3f{10, 0, 0}));
    EXPECT_EQ(first[15].position, (Coord3f{90, 0, 0}));
    EXPECT_NEAR(first[15].uv.x - first[0].uv.x, 4, 1e-3f);
    float bend = 0;
    for (size_t i = 1; i < 15; i += 2) {
        EXPECT_NEAR(MathLength(first[i].position - first[i + 1].position), 4, 1e-3f);
        const Coord3f middle = (first[i].position + first[i + 1].position) * 0.5f;
        EXPECT_NEAR(middle.x, 10 + 80 * static_cast<float>(i + 1) / 16, 0.01f);
        bend = std::max(bend, std::hypot(middle.y, middle.z));
    }
    EXPECT_GT(bend, 1);
    EXPECT_NEAR(first[3].color >> 24, 230, 20);

    GrLightningStep(lightning, 0.11f, 0);
    EXPECT_NE(GetVertices(lightning)[4].position, first[4].position);
    GrLightningSetTarget(lightning, 0, {.position = {91, 0, 0}});
    GrLightningSetSource(lightning, 0, {.position = {10, 5, 0}}, 0.5f);
    const auto moved = GetVertices(lightning);
    EXPECT_EQ(moved[0].position, (Coord3f{10, 5, 0}));
    EXPECT_EQ(moved[15].position, (Coord3f{91, 0, 0}));

    // An upright one is straight, and one segment is enough for it.
    const HGrLightning upright = GrLightningCreate({.segmentCount = 1, .halfWidth = 2});
    GrLightningAddSource(upright, {.position = {0, 0, -50}}, 0.9f);
    GrLightningAddTarget(upright, {.position = {0, 0, 50}});
    GrLightningStep(upright, 1);
    const Drawn drawn(upright, 0, GR_MATRIX_IDENTITY, m_view);
    ASSERT_EQ(drawn.indices, (TArray<uint16_t>{0, 2, 1, 1, 2, 3}));
    EXPECT_FALSE(drawn.isInWorldSpace);
    EXPECT_NEAR(std::abs(drawn.Get<EffectVertex>()[1].position.x), 2, 1e-3f);
    EXPECT_NEAR(drawn.Get<EffectVertex>()[1].position.z, 0, 1e-3f);
}

TEST_F(Ribbon, StreaksLeaveEdgesAlongTheirWay) {
    const HGrStreak streak = GrStreakCreate();
    GrStreakAddEmitter(streak, {.lifetime = 1, .dropPeriod = 0.1f});
    GrStreakSetEmitterColor(streak, 0, 0xC8123456);
    const auto move = [&](float seconds, float x) {
        GrStreakMoveEmitter(streak, 0, seconds, {{x, 0, 0}, {}}, {{x, 0, 10}, {0, 1, 0}});
    };
    move(0.05f, 0);
    // An edge alone has no triangles, and vertices without indices would be some.
    EXPECT_TRUE(GetVertices(streak).IsEmpty());
    EXPECT_TRUE(Drawn(streak).indices.IsEmpty());
    move(0.34f, 34);
    // The first edge, one for each tenth of a second, and the front.
    const auto vertices = GetVertices(streak);
    ASSERT_EQ(vertices.Count(), 10u);
    for (size_t i = 2; i < 10; i += 2) {
        EXPECT_GT(vertices[i].position.x, vertices[i - 2].position.x);
        EXPECT_GT(vertices[i].color >> 24, vertices[i - 2].color >> 24);
        EXPECT_GT(vertices[i].uv.x, vertices[i - 2].uv.x);
        EXPECT_EQ(vertices[i].color & 0xFFFFFF, 0x123456u);
    }
    EXPECT_EQ(vertices[8].color, 0xC8123456u);
    EXPECT_EQ(vertices[8].uv, (Coord2f{1, 0}));
    EXPECT_NEAR(vertices[3].position.y, 0.29f, 0.001f);  // drifts on from the drop
    const Drawn drawn(streak);
    ASSERT_EQ(drawn.indices.Count(), 24u);
    EXPECT_EQ(TArray<uint16_t>(std::span(drawn.indices).subspan(6, 6)), (TArray<uint16_t>{2, 4, 5, 2, 5, 3}));

    // After a long pause, only what can still be alive.
    move(100, 100);
    EXPECT_LE(GetVertices(streak).Count(), 2u * 13);
    GrStreakUpdateBounds(streak);
    EXPECT_GE(Drawn(streak).bound.extent.z, 5);
}

TEST_F(Ribbon, StreaksDrawWhatIndicesCanName) {
    const HGrStreak streak = GrStreakCreate();
    const auto move = [&](uint32_t emitter, float x) {
        GrStreakMoveEmitter(streak, emitter, 1, {{x, 0, 0}, {}}, {{x, 0, 1}, {}});
    };
    // The first ones are broken, and still of use.
    for (uint32_t i = 0; i < 200; ++i) {
        GrStreakAddEmitter(streak, {.lifetime = i ? 1.0f : -1.0f, .dropPeriod = i < 2 ? 0 : 1 / 400.0f});
        for (const float x : {0.0f, 1.0f}) move(i, x);
    }
    const Drawn drawn(streak);
    const size_t count = drawn.Get<EffectVertex>().size();
    EXPECT_GT(count, 64'000u);
    EXPECT_LE(count, 65'536u);
    EXPECT_LT(std::ranges::max(drawn.indices), count);
}

TEST_F(Ribbon, StreaksCanGoByDistance) {
    const HGrStreak streak = GrStreakCreate();
    GrStreakAddEmitter(
        streak, {.lifetime = 100, .dropPeriod = 10, .flags = GR_STREAK_BY_DISTANCE | GR_STREAK_KEEP_ALPHA});
    const auto move = [&](float x) { GrStreakMoveEmitter(streak, 0, 1, {{x, 0, 0}, {}}, {{x, 0, 10}, {}}); };
    for (int i = 0; i < 100; ++i) move(0);
    EXPECT_EQ(GetVertices(streak).Count(), 4u);
    for (int i = 1; i <= 9; ++i) move(static_cast<float>(i) * 5.01f);
    EXPECT_EQ(GetVertices(streak).Count(), 4u + 2 * 4);
    EXPECT_EQ(GetVertices(streak)[0].color, 0xFFFFFFFFu);
}
