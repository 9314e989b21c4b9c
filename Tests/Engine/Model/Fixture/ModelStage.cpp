#include "Tests/Engine/Model/Fixture/ModelStage.h"

#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"

namespace {

FileId s_nextId = 0x700000;

TArray<ModelBoneDesc> MakeSpine(uint32_t boneCount) {
    TArray<ModelBoneDesc> bones;
    for (uint32_t i = 0; i < boneCount; ++i)
        bones.Add({i - 1, At(0, 0, 72.0f * float(i) / float(boneCount))});
    return bones;
}

}  // namespace

CModelStage::CModelStage() {
    DdiDriverRegister(GR_INTERFACE_GLES3, &driver);
    m_device = GrDeviceCreate();
    ModelSetKeepUnusedData(true);
    ModelEffectsLoad(MODEL_FILE_EFFECTS);

    constexpr Coord3f eye = {0, 300, 0};
    ModelViewSet(eye, -eye);
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspective(GR_TRANSFORM_PROJECTION, 1, 10000, 1, GR_PERSPECTIVE_VERTICAL);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, eye, {0, 0, 0}, MODEL_UP);
}

CModelStage::~CModelStage() {
    drawn.Clear();
    ModelShutdown();
    m_device.Close();
    DdiDriverRegister(GR_INTERFACE_GLES3, nullptr);
}

FileId CModelStage::GetNextId() { return s_nextId; }

FileId CModelStage::Store(std::span<const std::byte> bytes) {
    ASSERT(FileWrite(s_nextId, bytes));
    return s_nextId++;
}

void CModelStage::Pass(float seconds) {
    m_ms += static_cast<uint32_t>(seconds * 1000);
    ModelUpdate(seconds);
}

uint32_t CModelStage::Frame(const HModel& model, float seconds, uint32_t flags) {
    Pass(seconds);
    drawn.Clear();
    driver.Clear();
    const uint32_t result = ModelAnimate(model, seconds, &drawn, flags);
    GrModelListSetCamera(drawn);
    GrDeviceRenderModels(drawn);
    GrDeviceEndFrame();
    return result;
}

ModelDesc MakeTestArm() {
    return {
        .bones = {{}, {0, {10, 0, 0}}},
        .points = {{TEST_HAND, {{15, 0, 0}, 1}}},
        .sequences = {{.id = 1},
                      {.id = TEST_REACH,
                       .motions = {{.bone = 1, .moves = {{0, {0, 0, 0}}, {1, {0, 100, 0}}}}}},
                      {.id = TEST_SPIN, .motions = {{1, {{0, {}}, {1, TurnBetween(AXIS_X, AXIS_FORWARD)}}}}}},
        .meshes = {{ShapeBall({5, 5, 5}, 24).Mapped().OnBones({1}), LookPainted(TEST_TEXTURE)}},
        .cylinders = {{}},
        .costLimits = {0.15f, 0.6f}};
}

ModelDesc MakeTestWonder() {
    constexpr uint32_t scroll = 3;
    ModelDesc desc = MakeTestArm();
    const Mesh ball = ShapeBall({3, 3, 3}, 4).Mapped();
    const ModelLook sparks = LookSparks(TEST_TEXTURE, {{0, 0xFFFFFFFF}, {1, 0x00FF0000}});
    const ModelLayerDesc scrolling = {
        .texture = TEST_TEXTURE, .flags = GR_TEXFLAG_TRANSFORM, .texAnimationId = scroll};
    desc.bones.Add({0, {0, 0, -20}, MODEL_BONE_BILLBOARD});
    desc.texAnimations = {{scroll, {{0, {0, 0, 0}}, {2, {1, 0, 0}}}}};
    desc.meshes = {
        {ball.OnBones({0, 1}), LookLustre(TEST_TEXTURE, {{0, {0, 0, 0, 0}}, {2, {1, 0.5f, 0, 0}}})},
        {ball.OnBones({2}), LookGlow(TEST_TEXTURE, {{0, 0xFF000000}, {2, 0xFFFF8000}}), 0, 1},
        {ball,
         {{scrolling,
           {.texture = TEST_TEXTURE, .op = GR_TEXOP_ADD, .texArray = GR_TEXARRAY_NORMAL, .blitSlot = 1}}},
         MDLEXP_GEOSET_FINE_DETAIL}};
    desc.cloths = {
        {ShapeSurface({2, 3}, [](Coord2f at) { return At(at.x * 10, 0, 40 - at.y * 20); }).Mapped(),
         LookPainted(TEST_TEXTURE),
         [](const MeshVertex& vertex) { return vertex.position.z < -39 ? 1.0f : 0.1f; },
         {{GR_CLOTH_SPHERE, 1, {}, {}, 5}}}};
    desc.clouds = {
        {sparks, {.lifetime = {0.5f, 0.5f}}, {{{{20, 0, 0}, 1}, {.period = 0.01f}}}, {{0, 1}, {1, 2}}}};
    desc.lightning = {{sparks, {}, {{{{0, 0, -30}, 0}}}, {{{{30, 0, 0}, 1}}}}};
    desc.streaks = {{sparks, {0.3f, 0.02f}, {{10, 0, 0}, 1}, {{25, 0, 0}, 1}}};
    desc.lights = {{{{0, 0, -10}, 1}, 0xFF0000, 1, 10, 100, {{0, 1}, {1, 0.5f}}, 1}};
    desc.cameras = {{5, {{0, {{0, 0, 0}, {0, 1, 0}, 0.5f}}, {1, {{-10, -20, -30}, {-10, 0, -30}, 1.5f}}}}};
    desc.sequences[1].hidden = {{1, 0.5f}};
    desc.sequences[2].isLayer = true;
    desc.floors = {ShapeBox({100, 100, 10}), ShapeBox({20, 20, 50})};
    desc.AddOutline({{-9, -9}, {9, -9}, {9, 9}});
    desc.AddSolid({{-9, -9}, {9, -9}, {9, 9}, {-9, 9}}, 0, 30);
    return desc;
}

ModelDesc MakeTestSkeleton(uint32_t boneCount) {
    ModelDesc desc = {.kind = MODEL_KIND_COMPOSITED, .bones = MakeSpine(boneCount)};
    for (uint32_t key = TEST_HAND; key < TEST_HAND + 12; ++key)
        desc.points.Add({key, {At(5, 0, 70), boneCount - 1}});
    for (uint32_t id = 1; id <= TEST_SPIN; ++id) {
        desc.sequences.Add({.id = id});
        for (uint32_t bone = 0; bone < boneCount; ++bone)
            desc.sequences.Top().motions.Add(
                {bone, ModelKeysOf(1, 24, [&](float phase) {
                     return TurnAbout({1, float(id), 0}, 0.1f * std::sin(6 * phase + float(bone)));
                 })});
    }
    return desc;
}

ModelDesc MakeTestPart(uint32_t boneCount, uint32_t part, uint32_t partCount) {
    constexpr uint32_t sides = 25, allRings = 80;
    const uint32_t rings = allRings / partCount, first = part * rings;
    Mesh mesh = ShapeSurface({sides, rings}, [&](Coord2f at) {
        const float angle = 2 * MATH_PI * at.x, height = (float(first) + at.y * float(rings)) * 72 / allRings;
        return At(8 * std::sin(angle), 8 * std::cos(angle), height);
    });
    mesh = mesh.Mapped().Changed([&](MeshVertex& vertex) {
        const auto ring = static_cast<uint32_t>(std::lround(-vertex.position.z * allRings / 72));
        const auto side = static_cast<uint32_t>(
            std::lround(std::atan2(vertex.position.x, vertex.position.y) * sides / 2 / MATH_PI + sides));
        const uint32_t bone = std::min(ring * boneCount / allRings, boneCount - 1);
        vertex.bones = ring % 2 && bone + 1 < boneCount ? MeshBones{bone, bone + 1} : MeshBones{bone};
        if (ring % rings == 0) vertex.seam = 1 + ring * sides + side % sides;
    });
    const FileId texture = part % 2 ? TEST_TEXTURE : MODEL_FILE_MIASMA + 0u;
    return {.kind = MODEL_KIND_PART,
            .bones = MakeSpine(boneCount),
            .meshes = {{mesh, LookPainted(texture)}},
            .costLimits = {0.2f, 0.8f},
            .geometryClass = 1u << part};
}
