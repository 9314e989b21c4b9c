#include <gtest/gtest.h>

#include <random>

#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Gr/Scene/IGrGeoset.h"

namespace {

class Geoset : public testing::Test {
protected:
    // Triangles of a plane at a height, which face what comes from below, where z is larger.
    static HGrGeoset Floor(float z, float size = 10) {
        const Coord3f corners[] = {{-size, -size, z}, {-size, size, z}, {size, size, z}, {size, -size, z}};
        const uint16_t indices[] = {0, 1, 2, 0, 2, 3};
        return GrGeosetCreate(GR_FVF_POSITION, corners, indices);
    }

    PropContext m_context{true};
    CPropScope m_scope{&m_context};
};
using Transform = Geoset;

}  // namespace

TEST_F(Geoset, RaysHitTheNearestFacingTriangle) {
    const HGrGeoset floor = Floor(0);
    float distance = 100;
    // The floor's triangles face only one of the two sides.
    const bool fromBelow = GrGeosetIntersectRay(floor, {1, 2, 5}, {0, 0, -1}, 0, distance);
    const Coord3f origin = {1, 2, fromBelow ? 5.0f : -5.0f}, way = {0, 0, fromBelow ? -1.0f : 1.0f};
    distance = 100;
    EXPECT_TRUE(GrGeosetIntersectRay(floor, origin, way, 0, distance));
    EXPECT_FLOAT_EQ(distance, 5);
    EXPECT_FALSE(GrGeosetIntersectRay(floor, origin, way, 0, distance));  // nothing nearer
    distance = 100;
    EXPECT_FALSE(GrGeosetIntersectRay(floor, origin, -way, 0, distance));             // behind the origin
    EXPECT_FALSE(GrGeosetIntersectRay(floor, {1, 2, -origin.z}, -way, 0, distance));  // the other side
    EXPECT_FALSE(GrGeosetIntersectRay(floor, {11, 2, origin.z}, way, 0, distance));
    EXPECT_EQ(distance, 100);
    EXPECT_TRUE(
        GrGeosetIntersectRayEx(floor, {11, 2, origin.z}, way, 1.5f, distance));  // but a thick one reaches it
    EXPECT_FLOAT_EQ(distance, 5);
    distance = 100;
    EXPECT_TRUE(GrGeosetIntersectRay(floor, {11, 2, origin.z}, way, 0.3f, distance));
    TArray<Coord3f> contacts;
    GrGeosetSweep(floor, origin, way, 0, contacts);
    EXPECT_EQ(contacts.Count(), 3u);

    const CGrTransformScope scope(GR_TRANSFORM_WORLD);
    GrTransformTranslate(GR_TRANSFORM_WORLD, {0, 0, 2 * way.z});
    distance = 100;
    EXPECT_TRUE(GrGeosetIntersectRay(floor, origin, way, 0, distance));
    EXPECT_FLOAT_EQ(distance, 7);
}

// Thick queries against the smallest distance that many thin steps find. Triangles may begin behind the
// start.
TEST_F(Geoset, CylindersAndConesTouchWhereTheyShould) {
    std::mt19937 random(3);
    const auto number = [&](float low, float high) {
        return std::uniform_real_distribution<float>(low, high)(random);
    };
    int hits = 0;
    for (int round = 0; round < 3000; ++round) {
        Coord3f corners[3];
        const float low = round % 3 ? 2.0f : -8.0f;
        for (Coord3f& corner : corners) corner = {number(-4, 4), number(-4, 4), number(low, 12)};
        const uint16_t bothSides[] = {0, 1, 2, 0, 2, 1};
        const HGrGeoset triangle = GrGeosetCreate(GR_FVF_POSITION, corners, bothSides);
        const bool isCone = round % 2;
        const float width = number(0.1f, isCone ? 0.5f : 2.0f);
        float distance = 1000;
        const Coord3f way = {0, 0, 1};
        const bool hit = isCone ? GrGeosetIntersectRay(triangle, {0, 0, 0}, way, width, distance)
                                : GrGeosetIntersectRayEx(triangle, {0, 0, 0}, way, width, distance);
        float nearest = 1000;
        for (int i = 0; i <= 60; ++i)
            for (int k = 0; k + i <= 60; ++k) {
                const float u = static_cast<float>(i) / 60, v = static_cast<float>(k) / 60;
                const Coord3f p = corners[0] * (1 - u - v) + corners[1] * u + corners[2] * v;
                const float reach = isCone ? width * p.z : width;
                if (p.z >= 0 && p.x * p.x + p.y * p.y <= reach * reach) nearest = std::min(nearest, p.z);
            }
        EXPECT_TRUE(hit || nearest == 1000) << round;
        if (!hit) continue;
        ++hits;
        EXPECT_GE(distance, 0) << round;
        EXPECT_LE(distance, nearest + 1e-3f) << round;
        if (nearest < 1000) {
            EXPECT_GE(distance, nearest - 0.6f) << round;
        }
    }
    EXPECT_GT(hits, 1000);
}

TEST_F(Geoset, BadDataIsRefused) {
    const Coord3f corners[] = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}};
    const uint16_t good[] = {0, 1, 2}, bad[] = {0, 1, 3};
    EXPECT_TRUE(GrGeosetCreate(GR_FVF_POSITION, corners, good));
    EXPECT_FALSE(GrGeosetCreate(GR_FVF_POSITION, corners, bad));
    const auto isTaken = [&](std::array<uint32_t, 3> groups, TArray<uint32_t> counts,
                             TArray<uint32_t> transforms) {
        struct {
            Coord3f position;
            uint32_t group;
        } vertices[3];
        for (size_t i = 0; i < 3; ++i) vertices[i] = {corners[i], groups[i]};
        const HGrGeoset geoset =
            GrGeosetCreate({GR_FVF_POSITION | GR_FVF_GROUP, ByteArray(std::as_bytes(std::span(vertices))),
                            TArray<uint16_t>(good), std::move(counts), std::move(transforms)});
        return geoset != nullptr;
    };
    EXPECT_TRUE(isTaken({0, 1, 2}, {1, 1, 1}, {0, 1, 2}));
    EXPECT_TRUE(isTaken({0, 1, 2}, {}, {0, 1, 2}));
    EXPECT_FALSE(isTaken({0, 2, 1}, {1, 1, 1}, {0, 1, 2}));
    EXPECT_FALSE(isTaken({0, 1, 3}, {1, 1, 1}, {0, 1, 2}));
    EXPECT_FALSE(isTaken({0, 1, 2}, {1, 0, 1}, {0, 1, 2}));
    EXPECT_FALSE(isTaken({0, 1, 2}, {1, 1, 1}, {0, 1, 0xFFFFFFFF}));
}

TEST_F(Geoset, NewIndicesUseTheLeadingGroups) {
    struct Vertex {
        Coord3f position;
        uint32_t group;
    } const vertices[] = {{{0, 0, 0}, 0}, {{1, 0, 0}, 0}, {{0, 1, 0}, 0}, {{9, 9, 9}, 1}};
    const HGrGeoset geoset = GrGeosetCreate({GR_FVF_POSITION | GR_FVF_GROUP,
                                             ByteArray(std::as_bytes(std::span(vertices))),
                                             {0, 1, 3},
                                             {1, 1},
                                             {0, 1}});
    const CGrGeoset* object = HandleGetObject(geoset);
    GrGeosetSetIndices(geoset, {0, 1, 2}, 2 + 1);
    EXPECT_EQ(object->GetUsedGroupCount(), 2u);
    GrGeosetSetIndices(geoset, {0, 1, 1}, 2);
    EXPECT_EQ(object->GetUsedGroupCount(), 1u);
    EXPECT_EQ(object->GetData().indices.size(), 3u);
}

TEST_F(Transform, StacksKeepWhatOuterLevelsHold) {
    const CGrTransformScope outer(GR_TRANSFORM_WORLD);
    GrTransformIdentity(GR_TRANSFORM_WORLD);
    GrTransformTranslate(GR_TRANSFORM_WORLD, {1, 2, 3});
    const GrMatrix& seen = GrTransformGet(GR_TRANSFORM_WORLD);
    const GrMatrix before = seen;
    {
        const CGrTransformScope inner(GR_TRANSFORM_WORLD);
        GrTransformScaleUniform(GR_TRANSFORM_WORLD, 2);
        GrTransformRotate(GR_TRANSFORM_WORLD, 1, {0, 0, 1});
        EXPECT_EQ(seen, before);
        GrTransformPopKeep(GR_TRANSFORM_WORLD, 1);
        EXPECT_EQ(GrTransformGet(GR_TRANSFORM_WORLD), before);
    }
    EXPECT_EQ(GrTransformGet(GR_TRANSFORM_WORLD), before);
    GrTransformPush(GR_TRANSFORM_WORLD);
    GrTransformPopInverse(GR_TRANSFORM_WORLD);
    EXPECT_EQ(GrTransformGet(GR_TRANSFORM_WORLD).GetTranslation(), (Coord3f{0, 0, 0}));
}

TEST_F(Transform, KeepingTheBaseLevelReturnsToTheIdentity) {
    GrTransformTranslate(GR_TRANSFORM_WORLD, {1, 2, 3});
    GrTransformPush(GR_TRANSFORM_WORLD);
    GrTransformPopKeep(GR_TRANSFORM_WORLD, 2);
    EXPECT_EQ(GrTransformGet(GR_TRANSFORM_WORLD), GR_MATRIX_IDENTITY);
}

// A root with an arm of two bones, and two more bones on the root.
TEST_F(Transform, SkeletonsTakeOneCallForEachBone) {
    const CGrTransformScope scope(GR_TRANSFORM_WORLD);
    GrTransformIdentity(GR_TRANSFORM_WORLD);
    GrTransformTranslate(GR_TRANSFORM_WORLD, {100, 0, 0});
    constexpr struct {
        uint32_t popCount;
        float x;
    } bones[] = {{0, 101}, {0, 102}, {0, 103}, {2, 102}, {1, 102}};
    for (const auto& [popCount, x] : bones) {
        GrTransformPopKeep(GR_TRANSFORM_WORLD, popCount);
        GrTransformTranslate(GR_TRANSFORM_WORLD, {1, 0, 0});
        EXPECT_EQ(GrTransformGet(GR_TRANSFORM_WORLD).GetTranslation().x, x);
    }
    GrTransformPop(GR_TRANSFORM_WORLD, 2);
    EXPECT_EQ(GrTransformGet(GR_TRANSFORM_WORLD).GetTranslation().x, 100);
    // An effect there, as seen from a bone at 30
    GrTransformPush(GR_TRANSFORM_WORLD);
    GrTransformSet(GR_TRANSFORM_WORLD, GrMatrixFromRows({0, 2, 0, 30}, {-2, 0, 0, 0}, {0, 0, 2, 0}));
    GrTransformPopInverse(GR_TRANSFORM_WORLD);
    EXPECT_EQ(GrTransformGet(GR_TRANSFORM_WORLD).GetTranslation(), (Coord3f{0, 35, 0}));
}

// The other way round than most books have it: the x axis turns towards −y.
TEST_F(Transform, RotatesTheWorldsWay) {
    const CGrTransformScope scope(GR_TRANSFORM_WORLD);
    GrTransformIdentity(GR_TRANSFORM_WORLD);
    GrTransformRotate(GR_TRANSFORM_WORLD, MATH_PI / 2, {0, 0, 1});
    const Coord3f turned = GrTransformGet(GR_TRANSFORM_WORLD).Direction({1, 0, 0});
    EXPECT_NEAR(turned.x, 0, 1e-6f);
    EXPECT_NEAR(turned.y, -1, 1e-6f);
}

TEST_F(Transform, ScreenAndWorldMapBothWays) {
    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW);
    for (const bool isOrthographic : {false, true}) {
        GrTransformIdentity(GR_TRANSFORM_PROJECTION);
        if (isOrthographic)
            GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {-20, -10, 30, 10}, 1000);
        else
            GrTransformPerspective(GR_TRANSFORM_PROJECTION, 1.2f, 1000, 2, GR_PERSPECTIVE_DIAGONAL);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        GrTransformLookAt(GR_TRANSFORM_VIEW, {10, 20, -30}, {50, 10, 0}, {0, 0, -1});
        const HGrCamera camera = GrCameraGet();
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        for (const bool onFarPlane : {false, true}) {
            const Coord3f point = GrTransformUnproject(camera, 0.3f, -0.7f, onFarPlane);
            const Coord2f screen = GrTransformPointToScreen(camera, point);
            EXPECT_NEAR(screen.x, 0.3f, 1e-3f);
            EXPECT_NEAR(screen.y, -0.7f, 1e-3f);
        }
        const Coord3f near = GrTransformUnproject(camera, 0.3f, -0.7f, false),
                      far = GrTransformUnproject(camera, 0.3f, -0.7f, true);
        const Coord3f ray = GrTransformGetPickRay(camera, 0.3f, -0.7f), way = MathNormalize(far - near);
        EXPECT_NEAR(MathDot(ray, way), 1, 1e-5f);
        Coord4f clip[] = {{0, 0, 1000, 1}, {0, 0, 1000.0f / 1024, 1}};
        GrTransformProjectPoints(clip);
        EXPECT_NEAR(clip[0].z / clip[0].w, 1, 1e-5f);
        EXPECT_NEAR(clip[1].z / clip[1].w, isOrthographic ? 1.0f / 1024 : 0, 1e-5f);
    }
}

TEST_F(Transform, CamerasStayAsTheyWereTaken) {
    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW);
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspective(GR_TRANSFORM_PROJECTION, 1, 1000, 1, GR_PERSPECTIVE_VERTICAL);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, {0, 0, 0}, {1, 0, 0}, {0, 0, -1});
    const HGrCamera camera = GrCameraGet();
    EXPECT_EQ(GrCameraGet(), camera);
    const GrFrustum& frustum = GrCameraGetFrustum(camera);
    const auto depthOf = [&](const Coord3f& center) {
        return GrBoundTestFrustum({center, 5, {5, 5, 5}}, frustum);
    };
    EXPECT_NEAR(*depthOf({1005, 0, 0}), 1, 1e-4f);  // its front touches the far plane
    EXPECT_FALSE(depthOf({1006, 0, 0}));
    EXPECT_FALSE(depthOf({-20, 0, 0}));
    EXPECT_FALSE(depthOf({100, 70, 0}));
    EXPECT_TRUE(depthOf({100, 50, 0}));

    const Coord3f wall[] = {{50, -20, -20}, {50, 20, -20}, {50, 20, 20}, {50, -20, 20}};
    GrCameraSetOccluders(wall);
    EXPECT_FALSE(depthOf({100, 0, 0}));
    EXPECT_TRUE(depthOf({30, 0, 0}));
    EXPECT_TRUE(depthOf({100, 45, 0}));
    const Coord3f backwards[] = {wall[3], wall[2], wall[1], wall[0]};
    GrCameraSetOccluders(backwards);
    EXPECT_FALSE(depthOf({100, 0, 0}));

    GrTransformTranslate(GR_TRANSFORM_VIEW, {5, 0, 0});
    EXPECT_FALSE(GrCameraGet() == camera);
    EXPECT_EQ(frustum.eye, (Coord3f{0, 0, 0}));
}

TEST_F(Transform, CamerasSeeWhatReachesIntoTheirView) {
    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW);
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspective(GR_TRANSFORM_PROJECTION, 1, 1000, 1.5f, GR_PERSPECTIVE_VERTICAL);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, {50, -20, -30}, {400, 300, 0}, {0, 0, -1});
    const Coord3f wall[] = {{140, 20, -60}, {100, 60, -60}, {100, 60, 60}, {140, 20, 60}};
    GrCameraSetOccluders(wall);
    const HGrCamera camera = GrCameraGet();
    const GrFrustum& frustum = GrCameraGetFrustum(camera);

    std::mt19937 random(5);
    const auto number = [&](float low, float high) {
        return std::uniform_real_distribution<float>(low, high)(random);
    };
    TArray<GrBound> bounds;
    for (int i = 0; i < 20'003; ++i) {
        const Coord3f low = {number(-300, 1000), number(-300, 1000), number(-400, 400)};
        bounds.Add(GrBoundFromBox(low, low + Coord3f{number(0, 200), number(0, 200), number(0, 200)}));
    }
    TArray<float> depths;
    depths.SetCount(bounds.Count());
    GrBoundTestFrustum(bounds, frustum, depths);
    size_t seenCount = 0;
    for (size_t i = 0; i < bounds.Count(); ++i) {
        const auto& [center, radius, extent] = bounds[i];
        // All at once as one by one
        const std::optional<float> depth = GrBoundTestFrustum(bounds[i], frustum);
        EXPECT_EQ(depths[i], depth.value_or(std::numeric_limits<float>::infinity()));
        seenCount += depth.has_value();
        const Coord3f p =
            center + Coord3f{extent.x * number(-1, 1), extent.y * number(-1, 1), extent.z * number(-1, 1)};
        const auto isBehind = [&](const Plane& plane) { return plane.Distance(p) <= 0; };
        if (std::ranges::all_of(frustum.planes, isBehind) &&
            !std::ranges::all_of(frustum.occluderPlanes, isBehind)) {
            ASSERT_TRUE(depth) << i;
        }
    }
    EXPECT_GT(seenCount, 1000u);
    EXPECT_LT(seenCount, 10'000u);
}
