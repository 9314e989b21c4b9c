#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <map>
#include <random>
#include <set>

#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Ddi/DdiRecorder.h"
#include "Engine/Gr/Scene/GrCull.h"
#include "Engine/Gr/Scene/GrLight.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/IGrModel.h"

namespace {

// Renders with a driver that only remembers.
class Scene : public testing::Test {
protected:
    Scene() {
        DdiDriverRegister(GR_INTERFACE_GLES3, &m_recorder);
        m_device = GrDeviceCreate(GR_INTERFACE_GLES3);
        LookNorth();
        m_recorder.Clear();
    }
    ~Scene() override {
        m_device.Close();
        DdiDriverRegister(GR_INTERFACE_GLES3, nullptr);
    }

    static void LookNorth() {
        GrTransformIdentity(GR_TRANSFORM_PROJECTION);
        GrTransformPerspective(GR_TRANSFORM_PROJECTION, 1, 1000, 1, GR_PERSPECTIVE_VERTICAL);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        GrTransformLookAt(GR_TRANSFORM_VIEW, {0, 0, 0}, {0, 100, 0}, {0, 0, -1});
    }
    static HGrMaterial MakeMaterial(EGrTexOp op = GR_TEXOP_LOAD) {
        return GrMaterialCreate({{.texture = GrTextureCreateEmpty(GR_FORMAT_ARGB8888, {4, 4}),
                                  .op = op,
                                  .flags = GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_DIFFUSE_COLOR}});
    }
    // A triangle of which each corner is in a group of its own.
    static HGrGeoset MakeGeoset(TArray<uint32_t> counts, TArray<uint32_t> indices) {
        struct Vertex {
            Coord3f position;
            uint32_t group;
        };
        const auto last = static_cast<uint32_t>(counts.Count() - 1);
        const Vertex vertices[] = {{{0, 0, 0}, 0}, {{1, 0, 0}, std::min(1u, last)}, {{0, 0, 1}, last}};
        return GrGeosetCreate({.fvf = GR_FVF_POSITION | GR_FVF_GROUP,
                               .vertices = ByteArray(std::as_bytes(std::span(vertices))),
                               .indices = {0, 1, 2},
                               .groupTransformCounts = std::move(counts),
                               .transformIndices = std::move(indices)});
    }
    static HGrModel MakeModel(Coord3f position, const HGrMaterial& material = MakeMaterial()) {
        const HGrModel model = GrModelCreate({{.geometry = MakeGeoset({1}, {0}), .material = material}});
        Move(model, 0, position);
        GrModelSetCamera(model);
        return model;
    }
    static void Move(const HGrModel& model, uint32_t index, Coord3f position) {
        GrTransformIdentity(GR_TRANSFORM_WORLD);
        GrTransformTranslate(GR_TRANSFORM_WORLD, position);
        GrModelSetTransform(model, index);
    }
    std::vector<std::vector<const DdiDraw*>> GetBatches() {
        GrDeviceEndSubFrame();
        std::vector<std::vector<const DdiDraw*>> batches;
        for (const DdiCommand& command : m_recorder.GetCommands())
            if (const auto* batch = std::get_if<DdiCmdDrawBatch>(&command))
                batches.emplace_back(batch->draws.begin(), batch->draws.end());
        return batches;
    }
    std::vector<uint32_t> GetTags() {
        std::vector<uint32_t> tags;
        for (const auto& batch : GetBatches())
            for (const DdiDraw* draw : batch) tags.push_back(draw->modelTag);
        return tags;
    }

    PropContext m_context{true};
    CPropScope m_scope{&m_context};
    CDdiRecorder m_recorder;
    HGrDevice m_device;
};

}  // namespace

TEST_F(Scene, GroupsBlendTheirTransforms) {
    const HGrModel model =
        GrModelCreate({{.geometry = MakeGeoset({1, 2, 1}, {0, 0, 1, 1}), .material = MakeMaterial()}});
    // Twice, since blending must not change what it blends.
    for (int i = 0; i < 2; ++i) {
        Move(model, 1, {10.0f * (i + 1), 0, 0});
        const auto matrices = IGrModelGetSubmodelTransforms(model, 0);
        ASSERT_EQ(matrices.size(), 3u);
        EXPECT_EQ(matrices[0].GetTranslation(), (Coord3f{0, 0, 0}));
        EXPECT_EQ(matrices[1].GetTranslation(), (Coord3f{5.0f * (i + 1), 0, 0}));
        EXPECT_EQ(matrices[2].GetTranslation(), (Coord3f{10.0f * (i + 1), 0, 0}));
    }
    // New geometry keeps them.
    GrModelSetSubmodelGeometry(model, 0, MakeGeoset({1}, {1}));
    EXPECT_EQ(IGrModelGetSubmodelTransforms(model, 0)[0].GetTranslation(), (Coord3f{20, 0, 0}));
    Move(model, 1, {1'000'000, 0, 0});  // farther than anything can be
    EXPECT_EQ(IGrModelGetSubmodelTransforms(model, 0)[0], GR_MATRIX_IDENTITY);
}

// A bone that moves no vertex still has a place, which attached things read.
TEST_F(Scene, GeometryMayNameTransformsThatNoGroupUses) {
    const HGrMaterial material = MakeMaterial();
    const HGrModel model = GrModelCreate({{.geometry = MakeGeoset({1}, {0, 3}), .material = material},
                                          {.geometry = MakeGeoset({1}, {1}), .material = material}});
    Move(model, 1, {10, 0, 0});
    Move(model, 3, {30, 0, 0});
    EXPECT_EQ(IGrModelGetSubmodelTransforms(model, 1)[0].GetTranslation(), (Coord3f{10, 0, 0}));
    EXPECT_EQ(IGrModelGetWorldTransform(model, 3).GetTranslation(), (Coord3f{30, 0, 0}));
}

TEST_F(Scene, DrawsWhatTheCameraSeesAsItWasWhenQueued) {
    const HGrModel seen = MakeModel({0, 50, 0}), behind = MakeModel({0, -50, 0}),
                   hidden = MakeModel({0, 60, 0});
    GrModelSetTag(seen, 1);
    GrModelSetColor(seen, 0xFF123456);
    GrModelSetSubmodelConstant(seen, 0, 9, {9, 0, 0, 0});
    GrModelSetSubmodelConstant(seen, 0, 3, {3, 0, 0, 0});
    GrModelSetSubmodelConstant(seen, 0, 9, {10, 0, 0, 0});
    GrModelSetVisible(hidden, false);
    GrDeviceRenderModels(std::array{seen, behind, hidden});
    Move(seen, 0, {0, 55, 0});
    GrModelSetColor(seen, 0);
    GrModelSetSubmodelConstant(seen, 0, 3, {4, 0, 0, 0});
    const auto batches = GetBatches();
    ASSERT_EQ(batches.size(), 1u);
    ASSERT_EQ(batches[0].size(), 1u);
    const DdiDraw& draw = *batches[0][0];
    EXPECT_EQ(draw.color, 0xFF123456);
    EXPECT_EQ(draw.transforms[0].GetTranslation(), (Coord3f{0, 50, 0}));
    EXPECT_NEAR(draw.depth, 0.05f, 0.002f);
    ASSERT_EQ(draw.constants.size(), 2u);
    EXPECT_EQ(draw.constants[0].value.x, 3);
    EXPECT_EQ(draw.constants[1].value.x, 10);
    // A duplicate looks the same but has its own place and tag.
    const HGrModel copy = GrModelDuplicate(seen);
    EXPECT_EQ(IGrModelGetTag(copy), 0u);
    Move(copy, 0, {});
    EXPECT_EQ(IGrModelGetWorldTransform(seen, 0).GetTranslation(), (Coord3f{0, 55, 0}));
}

TEST_F(Scene, TranslucentModelsComeLast) {
    const HGrMaterial opaque = MakeMaterial(), glass = MakeMaterial(GR_TEXOP_BLEND);
    std::vector<HGrModel> models;
    uint32_t tag = 0;
    for (const auto& [distance, material] : {std::pair(10.0f, glass), std::pair(40.0f, opaque),
                                             std::pair(30.0f, glass), std::pair(20.0f, opaque)}) {
        models.push_back(MakeModel({0, distance, 0}, material));
        GrModelSetTag(models.back(), ++tag);
    }
    GrDeviceRenderModels(models);
    EXPECT_EQ(GetTags(), (std::vector<uint32_t>{2, 4, 1, 3}));
    m_recorder.Clear();
    GrDeviceRenderModels(models, GR_RENDER_OPAQUE);
    EXPECT_EQ(GetTags(), (std::vector<uint32_t>{2, 4}));
}

TEST_F(Scene, LightsTakeSlotsOfTheDriver) {
    struct Vertex {
        Coord3f position, normal;
    };
    const Vertex vertices[] = {{{0, 0, 0}, {0, -1, 0}}, {{1, 0, 0}, {0, -1, 0}}, {{0, 0, 1}, {0, -1, 0}}};
    constexpr uint16_t indices[] = {0, 1, 2};
    const HGrGeoset geoset = GrGeosetCreate(GR_FVF_POSITION | GR_FVF_NORMAL, vertices, indices);
    const auto make = [&](Coord3f position) {
        const HGrModel model = GrModelCreate({{.geometry = geoset, .material = MakeMaterial()}});
        Move(model, 0, position);
        GrModelSetCamera(model);
        return model;
    };
    const HGrModel near = make({0, 50, 0}), far = make({0, 500, 0}), alone = make({0, 50, 0});
    const HGrLight sun = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0xFFFFFFFF, 1);
    const HGrLight lamp = GrLightCreate(GR_LIGHT_OMNI, 0xFF204080, 2);
    GrLightSetPosition(lamp, {0, 60, 0});
    GrLightSetRange(lamp, 10, 50);
    // Keeps it, also where the map ends before it.
    for (const float start : {3072.0f, -3072.0f})
        GrLightZoneSetExtent({}, {start, start, start + 6144, start + 6144}, 16);
    const HGrLightZone zone = GrLightZoneCreate(true);
    const HGrLight own = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0xFF0000FF, 1, zone);
    GrModelSetLightZone({&alone, 1}, zone);

    GrDeviceRenderModels(std::array{near, far, alone});
    const auto batches = GetBatches();
    std::vector<DdiCmdSetLight> lights;
    for (const DdiCommand& command : m_recorder.GetCommands())
        if (const auto* light = std::get_if<DdiCmdSetLight>(&command)) lights.push_back(*light);
    ASSERT_EQ(lights.size(), 3u);
    ASSERT_EQ(batches.size(), 1u);
    std::map<float, std::set<uint32_t>> masks;
    for (const DdiDraw* draw : batches[0]) masks[draw->transforms[0].m[1][3]].insert(draw->lightMask);
    const auto bit = [&](const Coord3f& color) {
        for (const DdiCmdSetLight& light : lights)
            if (light.light.color == color) return 1u << light.slot;
        return 0u;
    };
    const uint32_t sunBit = bit({1, 1, 1}), ownBit = bit({0, 0, 1});
    const uint32_t lampBit = bit({32 * 2 / 255.0f, 64 * 2 / 255.0f, 128 * 2 / 255.0f});
    EXPECT_EQ(masks[500], std::set<uint32_t>{sunBit});
    EXPECT_EQ(masks[50], (std::set<uint32_t>{sunBit | lampBit, ownBit}));
    EXPECT_EQ(std::popcount(sunBit | lampBit | ownBit), 3);

    // The next sub-frame gets the same lights again, in the same slots.
    m_recorder.Clear();
    GrDeviceRenderModels(std::array{far});
    EXPECT_EQ(GetBatches()[0][0]->lightMask, sunBit);
}

TEST_F(Scene, MoreLightsThanSlotsBeginNewBatches) {
    struct Vertex {
        Coord3f position, normal;
    };
    const Vertex vertices[] = {{{0, 0, 0}, {0, -1, 0}}, {{1, 0, 0}, {0, -1, 0}}, {{0, 0, 1}, {0, -1, 0}}};
    constexpr uint16_t indices[] = {0, 1, 2};
    const HGrGeoset geoset = GrGeosetCreate(GR_FVF_POSITION | GR_FVF_NORMAL, vertices, indices);
    std::vector<HGrModel> models;
    std::vector<HGrLight> lights;
    const HGrMaterial material = MakeMaterial();
    for (int i = 0; i < 3; ++i) {
        models.push_back(GrModelCreate({{.geometry = geoset, .material = material}}));
        Move(models.back(), 0, {0, 100.0f * (i + 1), 0});
        GrModelSetCamera(models.back());
        for (int k = 0; k < (i == 2 ? 40 : 20); ++k) {
            lights.push_back(GrLightCreate(GR_LIGHT_OMNI, 0xFFFFFFFF, 1));
            GrLightSetPosition(lights.back(), {0, 100.0f * (i + 1), 0});
            GrLightSetRange(lights.back(), 1, 10);
        }
    }
    GrDeviceRenderModels(models);
    const auto batches = GetBatches();
    ASSERT_EQ(batches.size(), 3u);
    EXPECT_EQ(std::popcount(batches[0][0]->lightMask), 20);
    EXPECT_EQ(std::popcount(batches[1][0]->lightMask), 20);
    EXPECT_EQ(std::popcount(batches[2][0]->lightMask), 32);  // the most that there are
}

TEST_F(Scene, ManyPlacedGeosetsBecomeOne) {
    struct Vertex {
        Coord3f position;
        Coord2f uv;
    };
    std::vector<Vertex> vertices(3000);
    std::vector<uint16_t> indices(3000);
    for (uint16_t i = 0; i < 3000; ++i) indices[i] = i;
    vertices[1].position = {1, 0, 0};
    const HGrGeoset geoset = GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), vertices, indices);
    std::vector<GrModelInstance> instances(30, {geoset, GR_MATRIX_IDENTITY, GR_MATRIX_IDENTITY});
    for (size_t i = 0; i < instances.size(); ++i) instances[i].world.m[1][3] = static_cast<float>(i);
    const HGrModel model = GrModelCreateTransformed(
        instances, MakeMaterial(), std::array{GR_MODEL_TEXCOORDS_KEEP, GR_MODEL_TEXCOORDS_POSITION});
    // 90,000 vertices are too many for one.
    const HGrGeometry second = IGrModelGetSubmodelGeometry(model, 1);
    EXPECT_EQ(HandleGetObject(second)->GetDrawnVertexCount(), 27'000u);
    const auto spheres = IGrModelGetTransformedBounds(model);
    ASSERT_EQ(spheres.size(), 2u);
    EXPECT_FLOAT_EQ(spheres[1].center.y, (21 + 29) / 2.0f);
}

TEST_F(Scene, GridRowsHoldWhatTheCameraSees) {
    std::mt19937 random(7);
    std::uniform_real_distribution<float> angle(-3, 3), unit(0, 1);
    for (int round = 0; round < 200; ++round) {
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        const float yaw = angle(random), pitch = angle(random) / 2.2f;
        const Coord3f eye = {unit(random) * 500, unit(random) * 500, -50};
        GrTransformLookAt(
            GR_TRANSFORM_VIEW, eye,
            eye + Coord3f{std::cos(yaw) * std::cos(pitch), std::sin(yaw) * std::cos(pitch), std::sin(pitch)},
            {0, 0, -1});
        constexpr int32_t firstRow = -20;
        GrCullSpan rows[60];
        GrCullGrid({96, 96}, firstRow, rows);
        // Every point inside is in a cell of the spans.
        const HGrCamera camera = GrCameraGet();
        const auto& points = GrCameraGetFrustum(camera).points;
        for (int i = 0; i < 50; ++i) {
            const float u = unit(random), v = unit(random), depth = unit(random);
            const Coord3f low = points[1] + (points[2] - points[1]) * u,
                          high = points[4] + (points[3] - points[4]) * u;
            const Coord3f p = points[0] + (low + (high - low) * v - points[0]) * depth;
            const auto column = static_cast<int32_t>(std::floor(p.x / 96));
            const GrCullSpan span = rows[static_cast<int32_t>(std::floor(p.y / 96)) - firstRow];
            ASSERT_LE(span.first, column) << round;
            ASSERT_GT(span.end, column) << round;
        }
    }
}
