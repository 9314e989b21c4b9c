#include <gtest/gtest.h>

#include <set>

#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Effects/EffectRandom.h"
#include "Engine/Gr/Effects/EffectVertex.h"
#include "Engine/Gr/Effects/GrCloud.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Tests/Engine/Gr/Effects/Drawn.h"

namespace {

class Cloud : public testing::Test {
protected:
    static void Place(const HGrCloud& cloud, const Coord3f& position) {
        GrTransformIdentity(GR_TRANSFORM_WORLD);
        GrTransformTranslate(GR_TRANSFORM_WORLD, position);
        GrCloudSetEmitterTransform(cloud, 0);
    }
    static std::vector<Coord3f> GetPositions(const HGrCloud& cloud, uint32_t materialFlags = 0) {
        const Drawn drawn(cloud, materialFlags);
        const auto vertices = drawn.Get<EffectVertex>();
        std::vector<Coord3f> positions;
        for (size_t i = 0; i < vertices.size(); i += 3)
            positions.push_back(
                (vertices[i].position + (vertices[i + 1].position + vertices[i + 2].position) * 0.5f) * 0.5f);
        return positions;
    }

    PropContext m_context{true, nullptr, 1};
    CPropScope m_scope{&m_context};
};

}  // namespace

TEST_F(Cloud, EmitsAlongTheWayOfItsEmitter) {
    // The particles rise with their age, so z tells it.
    const HGrCloud cloud = GrCloudCreate({.lifetime = {10, 10}});
    GrCloudAddEmitter(cloud, {.period = 0.1f, .velocity = {0, 0, -1}});
    Place(cloud, {0, 0, 0});
    GrCloudStep(cloud, 1.05f);  // the timer starts with a whole period
    EXPECT_EQ(GetPositions(cloud).size(), 11u);
    Place(cloud, {10, 0, 0});
    GrCloudStep(cloud, 0.9f);
    const auto positions = GetPositions(cloud);
    ASSERT_EQ(positions.size(), 20u);
    for (size_t i = 11; i < 20; ++i) {
        EXPECT_GT(positions[i].x, positions[i - 1].x) << i;
        EXPECT_GT(positions[i].z, positions[i - 1].z + 0.09f) << i;
    }
    EXPECT_NEAR(positions[19].x, 10, 1.5f);

    // Only emitters whose flag is set give birth.
    GrCloudStep(cloud, 1, std::array{0u});
    EXPECT_EQ(GetPositions(cloud).size(), 20u);
    // After a long pause, only what can still be alive.
    GrCloudStep(cloud, 1000);
    EXPECT_NEAR(static_cast<double>(GetPositions(cloud).size()), 100, 1);
    EXPECT_NEAR(GrCloudStopEmitting(cloud), 10, 0.2f);
    GrCloudSetEmitterTransform(cloud, 0);
    EXPECT_TRUE(GrCloudStep(cloud, 5));
    EXPECT_FALSE(GrCloudStep(cloud, 6));
    EXPECT_EQ(Drawn(cloud).bound, GrBound{});
}

TEST_F(Cloud, KeepsUpWithATorchThatIsCarried) {
    constexpr float FRAME = 1.0f / 144, SPEED = 300;
    float x = 0;
    const auto carry = [&](const HGrCloud& cloud, uint32_t frames, uint32_t isOn) {
        for (uint32_t i = 0; i < frames; ++i) {
            x += SPEED * FRAME;
            Place(cloud, {x, 0, 0});
            GrCloudStep(cloud, FRAME, std::array{isOn});
        }
    };
    const HGrCloud cloud = GrCloudCreate({.lifetime = {10, 10}});
    GrCloudAddEmitter(cloud, {.period = 0.05f, .inherit = {1, 1}});
    carry(cloud, 144, false);
    carry(cloud, 144, true);
    const auto positions = GetPositions(cloud);
    EXPECT_NEAR(static_cast<double>(positions.size()), 20, 1);
    for (const Coord3f& position : positions) EXPECT_NEAR(position.x, x, 0.1f);

    // Whoever jumps, or comes back into sight, leaves nothing on the way.
    constexpr float JUMP = 30;
    const HGrCloud trail = GrCloudCreate({.lifetime = {10, 10}});
    GrCloudAddEmitter(trail, {.period = 0.05f});
    for (int i = 0; i < 50; ++i) {
        x += JUMP;
        carry(trail, 1, true);
    }
    for (const Coord3f& position : GetPositions(trail))
        EXPECT_NEAR(std::remainder(x - position.x, JUMP + SPEED * FRAME), 0, 0.1f);

    // Sparks that live for less than the time between two of them.
    const HGrCloud sparks = GrCloudCreate({.lifetime = {0.02f, 0.02f}});
    GrCloudAddEmitter(sparks, {.period = 0.05f});
    size_t seen = 0;
    for (int i = 0; i < 144; ++i) {
        carry(sparks, 1, true);
        seen += GetPositions(sparks).size();
    }
    EXPECT_NEAR(static_cast<double>(seen), 20 * 0.02 / FRAME, 20);
}

TEST_F(Cloud, MeetsObstacles) {
    // From 1 above the floor, down by 2 in one second.
    const struct {
        EGrCloudObstacle type;
        float damping;
        Coord3f plane;  // its normal
        float first, second;
    } cases[] = {
        {GR_CLOUD_BOUNCE, 0, {0, 0, -1}, -1, -3},      {GR_CLOUD_BOUNCE, 0.5f, {0, 0, -1}, -0.5f, -1.5f},
        {GR_CLOUD_PASS, 0.5f, {0, 0, -1}, 0.5f, 1.5f}, {GR_CLOUD_STICK, 0, {0, 0, -1}, 0, 0},
        {GR_CLOUD_KILL, 0, {0, 0, -1}, 99, 99},        {GR_CLOUD_BOUNCE, 0, {0, 0, 1}, 1, 3},
        {EGrCloudObstacle(7), 0, {0, 0, -1}, 1, 3},
    };
    for (const auto& c : cases) {
        const HGrCloud cloud = GrCloudCreate({.lifetime = {10, 10}});
        GrCloudAddEmitter(cloud, {.period = 1, .velocity = {0, 0, 2}});
        Place(cloud, {0, 0, -1});
        GrCloudStep(cloud, 0.001f);
        GrCloudSetObstacles(cloud, std::array{GrCloudObstacle{{c.plane, 0}, c.type, c.damping}});
        for (const float expected : {c.first, c.second}) {
            GrCloudStep(cloud, 1, {});
            const auto positions = GetPositions(cloud);
            ASSERT_EQ(positions.empty(), expected == 99) << c.type;
            if (positions.empty()) break;
            EXPECT_NEAR(positions[0].z, expected, 0.01f) << c.type;
        }
    }
}

TEST_F(Cloud, SurvivesBrokenData) {
    const float noNumber = std::numeric_limits<float>::quiet_NaN();
    const HGrCloud cloud = GrCloudCreate({.lifetime = {0, 2}});
    GrCloudSetColorRamp(cloud, {});
    GrCloudSetScaleRamp(cloud, {});
    GrCloudAddEmitter(cloud, {.period = noNumber, .size = {3, 1}, .random = {0, noNumber}, .mass = {-1, -2}});
    GrCloudAddEmitter(cloud, {.period = 0});
    GrCloudStep(cloud, 1);
    const auto positions = GetPositions(cloud);
    EXPECT_GT(positions.size(), 1000u);
    for (const Coord3f& position : positions) ASSERT_LT(MathLength(position), 4);
    // More particles than anyone can count, after a very long time.
    const HGrCloud endless = GrCloudCreate({.lifetime = {1e9f, 1e9f}});
    GrCloudAddEmitter(endless, {.period = 1e-9f});
    EXPECT_TRUE(GrCloudStep(endless, 1e6f));
}

TEST_F(Cloud, ChangesWithAge) {
    const HGrCloud cloud = GrCloudCreate({.lifetime = {2, 2}, .flags = GR_CLOUD_QUAD_GEOMETRY});
    GrCloudAddEmitter(cloud, {.period = 1});
    GrCloudSetColorRamp(cloud, std::array{GrColorKey{0, 0xFF000000}, GrColorKey{1, 0x80FF00FF}});
    GrCloudSetScaleRamp(cloud, std::array{GrScaleKey{1, 1}, GrScaleKey{2, 3}});
    GrCloudSetFlipbook(cloud, {.columns = 0, .rows = 0, .frameCount = 0, .framesPerSecond = 1});
    GrCloudStep(cloud, 0.001f);
    const auto check = [&](float age, uint32_t color, float size, Coord2f uv, uint32_t materialFlags = 0) {
        GrCloudStep(cloud, age, {});
        const Drawn drawn(cloud, materialFlags);
        const auto vertices = drawn.Get<EffectVertex>();
        ASSERT_EQ(vertices.size(), 4u);
        for (int shift = 0; shift < 32; shift += 8)
            EXPECT_NEAR(vertices[0].color >> shift & 0xFF, color >> shift & 0xFF, 2) << std::hex << color;
        EXPECT_NEAR(MathLength(vertices[1].position - vertices[0].position), size, 0.02f);
        EXPECT_EQ(vertices[0].uv, uv);
    };
    check(0.5f, 0xBF7F007F, 1, {0, 0});
    check(0, 0x5F3F003F, 1, {0, 0}, GR_MATERIAL_HALF_COLOR);
    GrCloudSetFlipbook(cloud,
                       {.columns = 4, .rows = 2, .firstCell = 2, .frameCount = 3, .framesPerSecond = 2});
    check(0, 0xBF7F007F, 1, {0.75f, 0});  // the second frame
    check(0.5f, 0x80FF00FF, 1, {0, 0.5f});
    check(0.5f, 0x80FF00FF, 2, {0.5f, 0});
}

TEST_F(Cloud, SortsFromFarToNearWhenAsked) {
    const HGrCloud cloud = GrCloudCreate({});
    GrCloudAddEmitter(cloud, {.shape = GR_CLOUD_SPHERE, .period = 0.001f, .size = {0, 100}});
    GrCloudStep(cloud, 0.5f);
    const auto isFarFirst = [](const Coord3f& a, const Coord3f& b) { return a.z > b.z + 0.01f; };
    const auto born = GetPositions(cloud);
    EXPECT_FALSE(std::ranges::is_sorted(born, isFarFirst));
    EXPECT_EQ(GetPositions(cloud), born);
    const auto sorted = GetPositions(cloud, GR_MATERIAL_SORT_CENTER);
    EXPECT_EQ(sorted.size(), born.size());
    EXPECT_GT(sorted.front().z, 50);
    for (size_t i = 1; i < sorted.size(); ++i) EXPECT_LE(sorted[i].z, sorted[i - 1].z + 0.01f);
    EXPECT_EQ(GetPositions(cloud), sorted);
}

TEST_F(Cloud, DrawsMoreQuadsThanIndicesCanName) {
    const HGrCloud cloud = GrCloudCreate({.lifetime = {2, 2}, .flags = GR_CLOUD_FLAT});
    GrCloudAddEmitter(cloud, {.period = 1e-4f, .velocity = {1000, 0, 0}});
    GrCloudStep(cloud, 1.5f);
    const Drawn few(cloud);
    const size_t count = few.Get<EffectVertex>().size() / 4;
    EXPECT_NEAR(static_cast<double>(count), 15'000, 20);
    ASSERT_EQ(few.indices.Count(), count * 6);
    for (size_t i = 0; i < few.indices.Count(); ++i) ASSERT_EQ(few.indices[i] / 4u, i / 6);
    GrCloudStep(cloud, 0.4f);
    const Drawn many(cloud);
    EXPECT_TRUE(many.indices.IsEmpty());
    std::set<int> places;
    const auto vertices = many.Get<EffectVertex>();
    for (size_t i = 0; i < vertices.size(); i += 6)
        places.insert(static_cast<int>(vertices[i].position.x + vertices[i + 5].position.x));
    EXPECT_NEAR(static_cast<double>(vertices.size() / 6), 19'000, 20);
    EXPECT_GT(places.size(), 3700u);
}

TEST_F(Cloud, IsBornOnTheSurfaceOfAModel) {
    struct Vertex {
        Coord3f position;
        uint32_t group;
        Coord3f normal;
    };
    const Vertex vertices[] = {
        {{0, 0, 0}, 0, {0, 0, -1}}, {{1, 0, 0}, 0, {0, 0, -1}}, {{0, 5, 0}, 1, {0, 0, 1}}};
    const HGrGeoset geoset = GrGeosetCreate({.fvf = GR_FVF_POSITION | GR_FVF_GROUP | GR_FVF_NORMAL,
                                             .vertices = ByteArray(std::as_bytes(std::span(vertices))),
                                             .indices = {0, 1, 2},
                                             .groupTransformCounts = {1, 1},
                                             .transformIndices = {0, 1}});
    const HGrModel model = GrModelCreate(
        {{.geometry = geoset,
          .material = GrMaterialCreate({{.texture = GrTextureCreateEmpty(GR_FORMAT_ARGB8888, {4, 4})}})}});
    GrTransformIdentity(GR_TRANSFORM_WORLD);
    GrTransformTranslate(GR_TRANSFORM_WORLD, {0, 0, 100});
    GrModelSetTransform(model, 1);
    const HGrCloud cloud = GrCloudCreate({.scale = 0.01f});
    GrCloudAddEmitter(cloud, {.shape = GR_CLOUD_SURFACE, .period = 0.01f, .size = {2, 2}});
    GrCloudSetEmitterModel(cloud, 0, model, std::array{0u});
    GrCloudStep(cloud, 1);
    int onSecond = 0;
    for (const Coord3f& position : GetPositions(cloud)) {
        const bool isSecond = position.z > 50;
        onSecond += isSecond;
        // Two away from the vertex, on the side of its normal.
        EXPECT_TRUE(isSecond ? position.z >= 99.9f : position.z <= 0.1f);
        const float distance = isSecond
                                   ? MathLength(position - Coord3f{0, 5, 100})
                                   : std::min(MathLength(position), MathLength(position - Coord3f{1, 0, 0}));
        EXPECT_LE(distance, 2.05f);
        EXPECT_GT(distance, 1);
    }
    EXPECT_NEAR(onSecond, 33, 15);
}

// What one effect draws doesn't change with what others do, and repeats with the context's seed.
TEST(EffectRandom, IsEachEffectsOwn) {
    std::vector<uint32_t> runs[2];
    for (int run = 0; run < 2; ++run) {
        PropContext context(true, nullptr, 3);
        const CPropScope scope(&context);
        CEffectRandom first, second;
        for (int i = 0; i < 1000; ++i) {
            runs[run].push_back(first.Get());
            if (run) second.Get();
        }
    }
    EXPECT_EQ(runs[0], runs[1]);
    EXPECT_LE(std::ranges::max(runs[0]), 32'767u);
    EXPECT_GT(std::ranges::max(runs[0]), 32'000u);
    EXPECT_LT(std::ranges::min(runs[0]), 700u);
}

TEST_F(Cloud, RandomVectorsFillTheirRange) {
    CEffectRandom random;
    EXPECT_EQ(random.GetVector({0, 0}), Coord3f{});
    for (const GrRange& range : {GrRange{0, 2}, GrRange{1, 3}, GrRange{2, 2}}) {
        float shortest = 99, longest = 0;
        Coord3f sum{};
        for (int i = 0; i < 2000; ++i) {
            const Coord3f v = random.GetVector(range);
            const float length = MathLength(v);
            shortest = std::min(shortest, length);
            longest = std::max(longest, length);
            sum += v;
            EXPECT_GE(random.GetVectorTowards(range, {0, 1, 0}).y, 0);
        }
        EXPECT_NEAR(shortest, range.min, 0.4f);
        EXPECT_NEAR(longest, range.max, 0.05f);
        EXPECT_LT(MathLength(sum) / 2000, 0.15f);
    }
}
