#include <gtest/gtest.h>

#include <cstring>
#include <random>

#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Effects/ClothParticles.h"
#include "Engine/Gr/Effects/ClothVertex.h"
#include "Engine/Gr/Effects/GrClothSight.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Tests/Engine/Gr/Effects/Cape.h"
#include "Tests/Engine/Gr/Effects/Drawn.h"

namespace {

struct Vertex {
    Coord3f position, normal;
    Coord2f uv;
};

class Cloth : public testing::Test {
protected:
    void Wear(const HGrCloth& worn) {
        cloth = worn;
        model = GrModelCreate({{.geometry = cloth,
                                .material = GrMaterialCreate(
                                    {{.texture = GrTextureCreateEmpty(GR_FORMAT_ARGB8888, {4, 4})}})}});
    }
    void Place(const Coord3f& position, float scale = 1, float angle = 0) {
        GrTransformIdentity(GR_TRANSFORM_WORLD);
        GrTransformTranslate(GR_TRANSFORM_WORLD, position);
        GrTransformRotate(GR_TRANSFORM_WORLD, angle, {0, 0, 1});
        GrTransformScaleUniform(GR_TRANSFORM_WORLD, scale);
        transform = GrTransformGet(GR_TRANSFORM_WORLD);
        GrModelSetTransform(model, 0);
    }
    void Step(int steps = 1, float seconds = 1.0f / 30) {
        for (int i = 0; i < steps; ++i) GrClothStepWithModel(cloth, seconds, model, 0, forces);
    }
    // In the world, as they are drawn in the moment before the next step.
    TArray<Vertex> GetVertices() const { return TArray<Vertex>(Drawn(cloth, 0, transform).Get<Vertex>()); }
    float GetHeight() const {
        float height = 0;
        for (const Vertex& vertex : GetVertices()) height = std::max(height, vertex.position.z);
        return height - transform.m[2][3];
    }

    PropContext m_context{true};
    CPropScope m_scope{&m_context};
    HGrCloth cloth;
    HGrModel model;
    GrMatrix transform = GR_MATRIX_IDENTITY;
    GrClothForces forces = {.rigidness = 10, .acceleration = {0, 0, 300}};
};

}  // namespace

// Four constraints act at once, and still as if they came one by one in the order of their vertices.
TEST(ClothParticles, RelaxesInOrder) {
    std::mt19937 random(5);
    std::uniform_real_distribution<float> offset(-3, 3);
    constexpr uint16_t side = 12;
    TArray<Coord3f> positions;
    for (int i = 0; i < side * side; ++i)
        positions.Add({static_cast<float>(i % side) * 5 + offset(random),
                       static_cast<float>(i / side) * 5 + offset(random), offset(random)});
    TArray<GrClothConstraint> constraints;
    for (uint16_t i = 0; i < side * (side - 1); ++i)
        for (const uint16_t step : {1, 12, 13})
            if (step == side || i % side + 1 < side)
                constraints.Add({{i, static_cast<uint16_t>(i + step)}, step == 13 ? 7.07f : 5.0f});
    constraints.Add({{3, 40}, 0});  // vertices that belong together

    CClothParticles particles;
    particles.Init(positions);
    TArray<GrClothConstraint> shuffled = constraints;
    std::ranges::shuffle(shuffled, random);
    particles.SetConstraints(shuffled);
    std::ranges::sort(constraints, {}, [](const auto& c) { return c.vertices[0] << 16 | c.vertices[1]; });
    for (int round = 0; round < 3; ++round) {
        particles.Relax();
        for (const GrClothConstraint& constraint : constraints) {
            Coord3f &a = positions[constraint.vertices[0]], &b = positions[constraint.vertices[1]];
            const Coord3f d = b - a;
            const float length = std::max(constraint.length, 1e-4f);
            const float sum = length * length + MathDot(d, d);
            const float weight = std::min(1.0f, 2 * length * MathReciprocal(sum));
            const Coord3f move = d * ((sum * MathReciprocal(2 * length) - length) * weight * 0.5f);
            a += move;
            b -= move;
        }
    }
    for (size_t i = 0; i < positions.Count(); ++i) {
        const Coord4f& p = particles.GetPositions()[i];
        ASSERT_NEAR(MathLength(Coord3f{p.x, p.y, p.z} - positions[i]), 0, 2e-3f) << i;
    }
}

TEST(ClothVertex, FillsEveryFormat) {
    const Coord3f positions[] = {{1, 2, 3}, {4, 5, 6}}, normals[] = {{0, -0.0f, 1}, {0, 1, 0}};
    Coord2f texCoords[8];
    for (int i = 0; i < 8; ++i) texCoords[i] = {static_cast<float>(i), static_cast<float>(-i)};
    for (uint32_t sets = 1; sets <= 4; ++sets)
        for (const bool isBack : {false, true}) {
            const size_t size = 6 + 2 * sets;
            std::vector<float> out(size * 2 + 1, 77.0f);
            ClothVertexGetWriter(sets, isBack)(reinterpret_cast<std::byte*>(out.data()), positions, normals,
                                               texCoords, 2);
            const float sign = isBack ? -1 : 1;
            EXPECT_EQ(out[size], 4);
            EXPECT_EQ(out[5], sign);
            EXPECT_EQ(std::signbit(out[4]), !isBack);
            EXPECT_EQ(out[size + 4], sign);
            EXPECT_EQ(out[size + 6], static_cast<float>(sets));
            EXPECT_EQ(out[size * 2 - 1], 1 - 2 * static_cast<float>(sets));
            EXPECT_EQ(out.back(), 77);
        }
    EXPECT_EQ(ClothVertexGetWriter(0, false), nullptr);
    EXPECT_EQ(ClothVertexGetWriter(5, true), nullptr);
}

TEST_F(Cloth, StepsAtItsOwnPace) {
    Wear(Cape{}.Create());
    Place({0, 0, 0});
    Step(1, 0);  // the first one runs in any case
    Step(30);
    const auto getMoved = [&](float seconds) {
        const auto before = GetVertices();
        Step(1, seconds);
        float moved = 0;
        for (size_t i = 0; const Vertex& vertex : GetVertices())
            moved = std::max(moved, MathLength(vertex.position - before[i++].position));
        return moved;
    };
    forces.acceleration = {500, 0, 300};
    EXPECT_EQ(getMoved(0), 0);
    // A long step counts as one, after which the next is due. What is drawn is always on the way between two.
    Step(1, 1);
    const float after = getMoved(0.001f);
    EXPECT_GT(after, 0);
    EXPECT_LT(after, 5);
    EXPECT_GT(getMoved(1.0f / 60), 0);
}

TEST_F(Cloth, JumpsWithoutStretching) {
    Wear(Cape{}.Create());
    Place({0, 0, 0});
    Step(100);
    const auto getStretch = [&](float distance) {
        Place(transform.GetTranslation() + Coord3f{distance, 0, 0});
        Step(2);
        float stretch = 0;
        for (const Vertex& vertex : GetVertices())
            stretch = std::max(stretch, std::abs(vertex.position.x - transform.m[0][3]) - 20);
        return stretch;
    };
    EXPECT_LT(getStretch(41), 1);
    EXPECT_GT(getStretch(39), 5);  // that far it flies, and the cloth lags behind
}

// Between two steps, while the model already looks the other way.
TEST_F(Cloth, TurnsAboutInOnePiece) {
    Wear(Cape{}.Create());
    Place({100, 0, 0});
    Step(60);
    for (const float angle : {MATH_PI, MATH_PI / 2}) {
        Place({100, 0, 0}, 1, angle);
        Step(1, 1.0f / 60);
        float farthest = 0;
        for (const Vertex& vertex : GetVertices())
            farthest = std::max(farthest, MathLength(vertex.position - Coord3f{100, 0, 0}));
        EXPECT_GT(farthest, 50) << angle;
        EXPECT_LT(farthest, 90) << angle;
        Step(60);
    }
}

TEST_F(Cloth, TurnsWithAWearerWhoFacesAbout) {
    Wear(Cape{}.Create());
    Place({0, 0, 0});
    Step(200);
    const TArray<Vertex> before = GetVertices();
    Place({0, 0, 0}, 1, MATH_PI);
    Step();
    for (size_t i = 0; const Vertex& vertex : GetVertices()) {
        const Coord3f& start = before[i++].position;
        EXPECT_LT(MathLength(vertex.position - Coord3f{-start.x, -start.y, start.z}), 2);
    }
}

TEST_F(Cloth, GrowsWithItsModel) {
    Wear(Cape{}.Create());
    Place({0, 0, 0}, 2);
    Step(100);
    EXPECT_NEAR(GetHeight(), 120, 6);
    Place({0, 0, 0}, 1e-5f);  // as a model that pops up begins
    Step(5);
    Place({0, 0, 0}, 1);
    Step(150);
    EXPECT_NEAR(GetHeight(), 60, 3);
}

TEST_F(Cloth, ChangesItsLevelOfDetail) {
    Wear(Cape{.columns = 5, .rows = 5, .flags = GR_CLOTH_NORMALIZE}.Create());
    Place({10, 0, 0});
    GrClothSetLod(cloth, 7);
    Step(60);
    const auto simple = GetVertices();
    EXPECT_EQ(simple.Count(), 11u);  // the locked row, and two rows of three
    EXPECT_EQ(Drawn(cloth).indices.Count(), 8u * 3);
    GrClothSetLod(cloth, 0);
    const auto full = GetVertices();
    ASSERT_EQ(full.Count(), 25u);
    for (size_t i = 0; i < simple.Count(); ++i)
        EXPECT_LT(MathLength(full[i].position - simple[i].position), 1e-3f);
    // The new ones lie between them, at rest and lit.
    for (const Vertex& vertex : full) EXPECT_NEAR(MathLength(vertex.normal), 1, 0.05f);
    Step(30);
    EXPECT_NEAR(GetHeight(), 60, 3);
}

TEST_F(Cloth, ShowsItsBackTheOtherWayRound) {
    Wear(Cape{.columns = 3, .rows = 3, .flags = GR_CLOTH_DOUBLE_SIDED}.Create());
    const Drawn drawn(cloth);
    const auto vertices = drawn.Get<Vertex>();
    ASSERT_EQ(vertices.size(), 18u);
    ASSERT_EQ(drawn.indices.Count(), 48u);
    EXPECT_TRUE(drawn.isInWorldSpace);
    for (size_t i = 0; i < 9; ++i) {
        EXPECT_EQ(vertices[i + 9].position, vertices[i].position);
        EXPECT_EQ(vertices[i + 9].normal, -vertices[i].normal);
        EXPECT_EQ(vertices[i + 9].uv, vertices[i].uv);
    }
    for (size_t i = 0; i < 24; i += 3) {
        EXPECT_EQ(drawn.indices[i + 24], drawn.indices[i + 2] + 9);
        EXPECT_EQ(drawn.indices[i + 26], drawn.indices[i] + 9);
    }
    GrClothSetDetail(false);
    EXPECT_EQ(HandleGetObject(HGrGeometry(cloth))->GetDrawnVertexCount(), 0u);
    EXPECT_EQ(HandleGetObject(HGrGeometry(cloth))->GetDrawnTriangleCount(), 0u);
    GrClothSetDetail(true);
}

TEST_F(Cloth, StaysOutsideOfColliders) {
    const GrClothCollider colliders[] = {
        {.type = GR_CLOTH_SPHERE, .point = {0, 10, 35}, .radius = 16},
        {.type = GR_CLOTH_CAPSULE, .point = {-30, 10, 35}, .axis = {3, 0, 0}, .radius = 12},
        {.type = GR_CLOTH_PLANE, .point = {0, 5, 0}, .axis = {0, -1, -0.2f}},
    };
    for (const GrClothCollider& collider : colliders) {
        Wear(Cape{}.Create());
        GrClothAddCollider(cloth, collider);
        Place({5, 5, 5}, 1, 0.5f);
        forces.acceleration = transform.Direction({0, 150, 300});
        Step(100);
        int touching = 0;
        const auto vertices = GetVertices();
        for (size_t i = 9; i < vertices.Count(); ++i) {
            const Coord3f local = GrMatrixInversePoint(transform, vertices[i].position) - collider.point;
            const float distance = collider.type == GR_CLOTH_SPHERE ? MathLength(local) - collider.radius
                                   : collider.type == GR_CLOTH_CAPSULE
                                       ? std::hypot(local.y, local.z) - collider.radius
                                       : MathDot(local, MathNormalize(collider.axis));
            EXPECT_GT(distance, -0.3f) << collider.type << " " << i;
            touching += distance < 0.1f;
        }
        EXPECT_GT(touching, 5) << collider.type;
    }
}

TEST_F(Cloth, SurvivesBrokenData) {
    Wear(Cape{}.Create());
    GrClothAddCollider(cloth, {.type = EGrClothCollider(3), .radius = 10});
    GrClothAddCollider(cloth, {.transformIndex = 9, .radius = 10});
    Place({0, 0, 0});
    const GrClothForces usual = forces;
    const float nothing = 0;
    forces = {.rigidness = 10, .acceleration = {5 / nothing, nothing / nothing, 0}, .mass = nothing};
    Step(10);
    Place({5, 0, 0});
    Step(10);
    forces = usual;
    Step(100);
    EXPECT_NEAR(GetHeight(), 60, 3);

    const Coord3f vertices[5] = {};  // three with their texture coordinates
    const uint16_t indices[] = {0, 1, 2};
    const uint32_t none[] = {0}, many[] = {5}, far[] = {~0u};
    GrClothDesc desc = {.vertices = std::as_bytes(std::span(vertices)), .indices = indices};
    EXPECT_TRUE(GrClothCreate(desc));
    desc.transformIndices = far;
    EXPECT_FALSE(GrClothCreate(desc));
    desc.transformIndices = {};
    for (const std::span<const uint32_t> counts : {std::span(none), std::span(many)}) {
        desc.groupTransformCounts = counts;
        EXPECT_FALSE(GrClothCreate(desc));
    }
    desc.groupTransformCounts = {};
    desc.indices = {};
    EXPECT_FALSE(GrClothCreate(desc));
}

TEST_F(Cloth, SoftLocksFollowTheModel) {
    Wear(Cape{}.Create());
    TArray<float> weights;
    for (int i = 0; i < 9 * 12; ++i) weights.Add(i % 2 ? 1.0f : 0.0f);
    GrClothSetSoftLock(cloth, weights);
    Place({0, 0, 0});
    forces.acceleration = {0, 400, 0};
    Step(50);
    const auto vertices = GetVertices();
    for (size_t i = 1; i < weights.Count(); i += 2) EXPECT_NEAR(vertices[i + 9].position.y, 0, 1e-3f);
    EXPECT_GT(vertices[9].position.y, 1);
}

// The model culls by the bound, wherever it stands and however it is turned.
TEST_F(Cloth, BoundHoldsWhatIsDrawn) {
    Wear(Cape{}.Create());
    for (int i = 0; i < 8; ++i) {
        Place({100, 200, 300}, 1.5f, static_cast<float>(i) * 0.8f);
        Step(10);
        const GrBound bound = Drawn(cloth, 0, transform).bound;
        for (const Vertex& vertex : GetVertices()) {
            const Coord3f offset = GrMatrixInversePoint(transform, vertex.position) - bound.center;
            EXPECT_LE(std::abs(offset.x), bound.extent.x + 1);
            EXPECT_LE(std::abs(offset.y), bound.extent.y + 1);
            EXPECT_LE(std::abs(offset.z), bound.extent.z + 1);
        }
    }
}

TEST_F(Cloth, SurvivesBadModelData) {
    Wear(Cape{}.Create());
    GrClothAddCollider(cloth, {.type = static_cast<EGrClothCollider>(9)});
    GrClothAddCollider(cloth, {.type = GR_CLOTH_SPHERE, .transformIndex = 99, .radius = 1000});
    GrClothSetSoftLock(cloth, std::array{1.0f});
    forces.mass = 0;
    for (int i = 0; i < 100; ++i) {
        Place({static_cast<float>(i), 0, 0});
        Step();
    }
    EXPECT_NEAR(GetHeight(), 60, 15);
    GrClothSetConstraints(cloth, 0, std::array{GrClothConstraint{{0, 60'000}, 1}});
    Step(3);

    const std::byte vertices[60]{};
    const auto tryMaking = [](const GrClothDesc& desc) { return static_cast<bool>(GrClothCreate(desc)); };
    constexpr uint16_t good[] = {0, 1, 2}, bad[] = {0, 1, 3};
    constexpr uint32_t groups[] = {0, 1};
    EXPECT_TRUE(tryMaking({.vertices = vertices, .indices = good, .lockedCount = 3}));
    EXPECT_FALSE(tryMaking({.vertices = vertices, .indices = bad}));
    EXPECT_FALSE(tryMaking({.vertices = vertices, .indices = std::span(good).first(2)}));
    EXPECT_FALSE(tryMaking({.vertices = vertices, .indices = good, .lockedCount = 4}));
    EXPECT_FALSE(tryMaking({.vertices = vertices, .indices = good, .vertexGroups = groups}));
    EXPECT_FALSE(tryMaking({.fvf = GR_FVF_POSITION, .vertices = vertices, .indices = good}));
    EXPECT_FALSE(
        tryMaking({.fvf = GR_FVF_POSITION | GR_FVF_TEXCOORDS(5), .vertices = vertices, .indices = good}));
}

TEST_F(Cloth, HidesWhatIsBehindItFromBothSides) {
    Wear(Cape().Create());
    Place({100, 0, 0});
    const Coord3f before = {100, -50, 30}, behind = {100, 50, 30}, aside = {60, 0, 0};
    EXPECT_FALSE(GrClothIsBetween(model, before, behind));  // nobody has seen it yet
    Step(2);
    EXPECT_TRUE(GrClothIsBetween(model, before, behind));
    EXPECT_TRUE(GrClothIsBetween(model, behind, before));
    EXPECT_FALSE(GrClothIsBetween(model, before, before + Coord3f{0, 20, 0}));
    EXPECT_FALSE(GrClothIsBetween(model, before + aside, behind + aside));
}
