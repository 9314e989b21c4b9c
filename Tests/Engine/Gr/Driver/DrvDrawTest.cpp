#include "Engine/Gr/Driver/DrvDraw.h"

#include <gtest/gtest.h>

#include <map>
#include <numeric>

#include "Engine/Gr/Ddi/DdiPerf.h"
#include "Engine/Gr/Ddi/DdiQueue.h"
#include "Engine/Gr/Ddi/DdiRecorder.h"
#include "Engine/Gr/Ddi/DdiShader.h"
#include "Engine/Gr/Geom/GrFvf.h"
#include "Tests/Engine/Gr/Driver/ServicesStub.h"

namespace {

constexpr uint32_t TEXTURED = GR_FVF_POSITION | GR_FVF_TEXCOORDS(1);
constexpr uint32_t LIT = TEXTURED | GR_FVF_NORMAL;

// The machine: remembers what it was told last, and what it drew with that.
class Machine final : public IDrvPipeline, public IDrvGeometry, public IDrvTextures {
public:
    using Constants = std::map<uint32_t, TArray<Coord4f>>;
    struct Drawn {
        uint32_t tag, texture, instanceCount;
        DrvPassStates states;
        DrvDepthStates depth;
        Constants constants;
    };
    TArray<Drawn> drawn;
    uint32_t constantCalls = 0, programsMade = 0;
    std::map<const DdiDraw*, uint32_t> formats;  // where they aren't LIT

    TArray<uint32_t> GetTags() const {
        TArray<uint32_t> tags;
        for (const Drawn& one : drawn) tags.Add(one.tag);
        return tags;
    }

    std::shared_ptr<CDrvProgram> CreateProgram(const DrvProgramSource& source) override {
        ++programsMade;
        auto program = std::make_shared<Program>();
        TArray<ShaderConstantUse> instanceConstants;
        for (const ShaderConstantUse& use : source.vertexCode.constants) {
            if (source.isInstanced && DrvIsInstanceConstant(use))
                instanceConstants.Add(use);
            else
                program->AddConstant(use.id, use.registerCount, 0);
        }
        program->SetInstanceConstants(instanceConstants, 0);
        return program;
    }
    void SetProgram(CDrvProgram& program) override { m_program = static_cast<Program*>(&program); }
    void SetConstant(const DrvConstant& constant, std::span<const Coord4f> values) override {
        m_program->values[constant.id] = TArray<Coord4f>(values);
        ++constantCalls;
    }
    void SetPassStates(const DrvPassStates& states) override { m_states = states; }
    void SetSamplers(std::span<const DrvTexture>) override {}
    void SetDepthStates(const DrvDepthStates& states) override { m_depth = states; }
    void SetColorWrites(uint32_t) override {}

    DrvGeometry Prepare(const DdiDraw& draw) override {
        if (draw.dynamic) return {.fvf = draw.dynamic->GetFvf(), .count = 3};
        const auto format = formats.find(&draw);
        return {.fvf = format != formats.end() ? format->second : LIT, .binding = draw.modelTag, .count = 3};
    }
    void ShowEdges(bool) override {}
    void Draw(const DrvGeometry& geometry, uint32_t instanceCount) override {
        drawn.Add({geometry.binding, m_texture, instanceCount, m_states, m_depth, m_program->values});
    }
    uint32_t Bind(std::span<const uint32_t> textureIds, float) override {
        m_texture = textureIds[0];
        return 0;
    }
    void UnbindAll() override {}
    void Use(uint32_t) override {}
    void Update(uint32_t, const TRect<uint32_t>&) override {}
    void Destroy(uint32_t) override {}
    void SetDetail(uint32_t) override {}

private:
    struct Program : CDrvProgram {
        Constants values;
    };

    Program* m_program = nullptr;
    DrvPassStates m_states;
    DrvDepthStates m_depth;
    uint32_t m_texture = 0;
};

class DrvDraw : public testing::Test {
protected:
    DrvDraw() { camera.viewMatrix = camera.projectionMatrix = IDENTITY; }
    DdiDraw& Add(uint32_t shaderId, uint32_t materialFlags = 0) {
        DdiDraw& draw = *m_draws.Emplace(std::make_unique<DdiDraw>());
        draw.camera = &camera;
        draw.transforms = {&GR_MATRIX_IDENTITY, 1};
        draw.shaderId = shaderId;
        draw.shaderFlags = materials.GetShader(shaderId).flags;
        draw.materialFlags = materialFlags;
        draw.color = 0xFFFFFFFF;
        draw.modelTag = static_cast<uint32_t>(m_draws.Count());
        draw.drawGroup = 1;
        return draw;
    }
    void Draw() {
        TArray<const DdiDraw*> batch;
        for (const auto& draw : m_draws) batch.Add(draw.get());
        machine.drawn.Clear();
        drawing.DrawBatch({.ambientColor = 0, .draws = batch});
    }

    static constexpr GrMatrix4 IDENTITY = {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};

    ServicesStub core;
    MaterialsStub& materials = core.materials;
    Machine machine;
    GrFrustum camera{};
    DrvDevice device{.deviceId = 0, .services = core.services};
    CDdiRecorder recorder;
    CDdiQueue queue{0, recorder};
    CDrvDraw drawing{device, machine, machine, machine};
    TArray<std::unique_ptr<DdiDraw>> m_draws;
};

}  // namespace

TEST_F(DrvDraw, EachPassGoesOverTheWholeRun) {
    const uint32_t twoPasses = materials.Add(0, {GR_TEXOP_LOAD, GR_TEXOP_ADD});
    Add(twoPasses), Add(twoPasses), Add(materials.Add(0, {GR_TEXOP_LOAD}));
    Draw();
    EXPECT_EQ(machine.GetTags(), (TArray<uint32_t>{1, 2, 1, 2, 3}));
    EXPECT_EQ(machine.drawn[1].states.blend, 0u);
    EXPECT_EQ(machine.drawn[2].states.blend, 1u);
}

TEST_F(DrvDraw, DrawsOfAGroupStandTogetherByFormat) {
    const uint32_t shader = materials.Add(0, {GR_TEXOP_LOAD});
    for (const uint32_t texCoords : {1, 2, 1, 3, 4, 5, 4})
        machine.formats[&Add(shader)] = GR_FVF_POSITION | GR_FVF_TEXCOORDS(texCoords);
    // The next group keeps to itself.
    DdiDraw& other = Add(shader);
    machine.formats[&other] = GR_FVF_POSITION | GR_FVF_TEXCOORDS(1);
    other.drawGroup = 2;
    Draw();
    EXPECT_EQ(machine.GetTags(), (TArray<uint32_t>{1, 3, 2, 4, 5, 6, 7, 8}));
}

TEST_F(DrvDraw, DepthFollowsMaterialPassAndTarget) {
    struct {
        const char* what;
        uint32_t shaderFlags, materialFlags;
        bool hasDepth;
        DrvDepthStates first, second;
    } const cases[] = {
        {"opaque", 0, 0, true, {}, {.compare = SHADER_COMPARE_EQUAL}},
        {"translucent", DDI_SHADER_TRANSLUCENT, 0, true, {.writes = false}, {.writes = false}},
        {"ordered, and so written like opaque ones",
         DDI_SHADER_TRANSLUCENT | DDI_SHADER_ORDERED,
         0,
         true,
         {},
         {}},
        {"ordered with sorted triangles",
         DDI_SHADER_TRANSLUCENT | DDI_SHADER_ORDERED,
         GR_MATERIAL_SORT_CENTER,
         true,
         {.writes = false},
         {.writes = false}},
        {"decal",
         DDI_SHADER_NO_DEPTH_WRITE,
         GR_MATERIAL_NO_DEPTH_WRITE | GR_MATERIAL_DEPTH_EQUAL,
         true,
         {.writes = false, .compare = SHADER_COMPARE_EQUAL},
         {.writes = false, .compare = SHADER_COMPARE_EQUAL}},
        {"target without depth",
         0,
         0,
         false,
         {.writes = false, .compare = SHADER_COMPARE_ALWAYS},
         {.writes = false, .compare = SHADER_COMPARE_ALWAYS}},
        // Lines over a surface must come nearer, not go behind it.
        {"wireframe", DDI_SHADER_WIREFRAME, 0, true, {}, {.bias = -1.0f / 65535}},
    };
    for (const auto& c : cases)
        Add(materials.Add(c.shaderFlags, {GR_TEXOP_LOAD, GR_TEXOP_ADD}), c.materialFlags);
    for (size_t i = 0; i < std::size(cases); ++i) {
        device.hasDepth = cases[i].hasDepth;
        Draw();
        EXPECT_EQ(machine.drawn[2 * i].depth, cases[i].first) << cases[i].what;
        EXPECT_EQ(machine.drawn[2 * i + 1].depth, cases[i].second) << cases[i].what;
    }
}

TEST_F(DrvDraw, LightsInHighSlotsComeFirst) {
    for (uint32_t slot = 0; slot < 9; ++slot)
        device.lights[slot] = {GR_LIGHT_DIRECTIONAL, {static_cast<float>(slot), 0, 0, 0}, {}, {1, 0, 0}};
    const uint32_t shader = materials.Add(DDI_SHADER_LIT, {GR_TEXOP_LOAD});
    Add(shader).lightMask = 0x1FF;
    Add(shader, GR_MATERIAL_NO_DIRECTIONAL_LIGHTS).lightMask = 0x1FF;
    Draw();
    const auto& constants = machine.drawn[0].constants;
    EXPECT_EQ(constants.at(SHADER_CONSTANT_LIGHT_DIR_DIFFUSE)[0].x, 8);
    EXPECT_EQ(constants.at(SHADER_CONSTANT_LIGHT_DIR_DIFFUSE + 6)[0].x, 2);
    EXPECT_FALSE(constants.contains(SHADER_CONSTANT_LIGHT_DIR_DIFFUSE + 7));
    // Lights that found no place, or are ignored, still brighten the scene.
    EXPECT_EQ(constants.at(SHADER_CONSTANT_LIGHT_AMBIENT)[0].x, 9);
    EXPECT_EQ(machine.drawn[1].constants.at(SHADER_CONSTANT_LIGHT_AMBIENT)[0].x, 9);
    EXPECT_FALSE(machine.drawn[1].constants.contains(SHADER_CONSTANT_LIGHT_DIR_DIFFUSE));
}

TEST_F(DrvDraw, SendsOnlyWhatHasChanged) {
    const GrMatrix moved = {{{1, 0, 0, 5}, {0, 1, 0, 6}, {0, 0, 1, 7}}, 0};
    const uint32_t shader = materials.Add(0, {GR_TEXOP_LOAD});
    Add(shader), Add(shader);
    Add(shader).transforms = {&moved, 1};
    for (const auto& draw : m_draws) machine.formats[draw.get()] = TEXTURED;
    Draw();
    const TArray<Coord4f> expected = {{1, 0, 0, 5}, {0, 1, 0, 6}, {0, 0, 1, 7}, {0, 0, 0, 1}};
    EXPECT_EQ(machine.drawn[2].constants.at(SHADER_CONSTANT_WORLD_VIEW_PROJ), expected);

    machine.constantCalls = 0;
    Draw();
    // To the second model's place and back again.
    EXPECT_EQ(machine.constantCalls, 2u);
}

TEST_F(DrvDraw, BoundShadersNeedNoNewProgramsInPlay) {
    device.lights[0].color = {1, 1, 1, 0};
    DdiDraw& draw = Add(materials.Add(DDI_SHADER_LIT, {GR_TEXOP_LOAD}));
    draw.lightMask = 1;
    machine.formats[&draw] = LIT | GR_FVF_TEXCOORDS(2);
    Draw();

    const uint32_t shader = materials.Add(DDI_SHADER_LIT, {GR_TEXOP_LOAD, GR_TEXOP_ADD});
    draw.shaderId = shader;
    draw.materialId = 7;
    EXPECT_TRUE(drawing.BindShader({shader, draw.shaderFlags, draw.materialId, draw.materialFlags}));
    const Machine::Drawn tried = machine.drawn.Top();
    const uint32_t made = machine.programsMade;
    Draw();
    EXPECT_EQ(machine.drawn.Count(), 2u);
    EXPECT_EQ(machine.programsMade, made);
    // The machine has seen a draw like this one.
    const Machine::Drawn& real = machine.drawn.Top();
    EXPECT_TRUE(tried.texture == real.texture && tried.states == real.states && tried.depth == real.depth);

    // Another material of the shader needs none either, whatever has been drawn meanwhile.
    machine.formats[&Add(materials.Add(DDI_SHADER_LIT, {GR_TEXOP_LOAD}))] = LIT | GR_FVF_TEXCOORDS(3);
    Draw();
    const uint32_t madeSince = machine.programsMade;
    EXPECT_TRUE(drawing.BindShader({shader, draw.shaderFlags, 8, draw.materialFlags}));
    EXPECT_EQ(machine.programsMade, madeSince);

    // Nor does a lamp that comes near.
    device.lights[1] = {GR_LIGHT_OMNI, {1, 1, 1, 9}, {1, 0, 0, 1}, {}};
    draw.lightMask |= 2;
    Draw();
    EXPECT_EQ(machine.programsMade, madeSince);

    // Nor vertices of a format that nothing else has, if it has been named.
    constexpr uint32_t fvf = LIT | GR_FVF_TANGENT | GR_FVF_TEXCOORDS(1);
    DdiDraw& relief = Add(materials.Add(DDI_SHADER_LIT, {GR_TEXOP_LOAD}));
    relief.lightMask = draw.lightMask;
    machine.formats[&relief] = fvf;
    EXPECT_TRUE(drawing.BindShader(
        {relief.shaderId, relief.shaderFlags, relief.materialId, relief.materialFlags, fvf}));
    const uint32_t madeForRelief = machine.programsMade;
    Draw();
    EXPECT_EQ(machine.programsMade, madeForRelief);
}

TEST_F(DrvDraw, LightsGiveWayWhereRegistersEnd) {
    uint32_t lightMask = 0;
    for (uint32_t slot = 0; slot < 14; ++slot, lightMask = lightMask << 1 | 1)
        device.lights[slot] = {
            slot < 7 ? GR_LIGHT_DIRECTIONAL : GR_LIGHT_OMNI, {1, 1, 1, 9}, {1, 0, 0, 1}, {}};
    const GrMatrix transforms[8] = {};
    constexpr uint32_t coordSets = 6;
    DdiStage stages[coordSets + 1];
    for (uint32_t i = 0; i < coordSets; ++i)
        stages[i] = {.args = DDI_ARG_TEXTURE_COLOR | DDI_ARG_BELOW_DIFFUSE_COLOR,
                     .colorOp = GR_TEXOP_MODULATE,
                     .alphaOp = GR_TEXOP_KEEP,
                     .texFlags = GR_TEXFLAG_TRANSFORM,
                     .texLayer = 0,
                     .texArray = static_cast<int32_t>(i),
                     .texTransform = static_cast<int32_t>(i)};
    DdiDraw& draw = Add(materials.Add(DDI_SHADER_LIT, stages));
    draw.lightMask = lightMask;
    draw.texTransforms = transforms;
    machine.formats[&draw] = GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TEXCOORDS(coordSets);
    Draw();
    ASSERT_EQ(machine.drawn.Count(), 1u);
    const auto& constants = machine.drawn[0].constants;
    EXPECT_TRUE(constants.contains(SHADER_CONSTANT_LIGHT_DIR_DIR));
    EXPECT_FALSE(constants.contains(SHADER_CONSTANT_LIGHT_PT_POS + 6));
}

TEST_F(DrvDraw, AlikeThingsAreDrawnWithOneCall) {
    const uint32_t shader = materials.Add(0, {GR_TEXOP_LOAD});
    std::array<GrMatrix, 100> places;
    for (uint32_t i = 0; i < places.size(); ++i) {
        places[i] = GR_MATRIX_IDENTITY;
        places[i].m[0][3] = static_cast<float>(i);
        DdiDraw& draw = Add(shader);
        draw.transforms = {&places[i], 1};
        draw.modelTag = 1;
        if (i == 60) draw.color = 0xFF000000;  // it isn't like the others
        machine.formats[&draw] = TEXTURED;
    }
    const uint32_t drawCalls = s_grCounters[GR_COUNTER_DRAW_CALLS];
    Draw();
    EXPECT_EQ(s_grCounters[GR_COUNTER_DRAW_CALLS] - drawCalls, machine.drawn.Count());
    TArray<uint32_t> counts;
    for (const Machine::Drawn& drawn : machine.drawn) counts.Add(drawn.instanceCount);
    EXPECT_EQ(counts, (TArray<uint32_t>{48, 12, 1, 39}));
    const TArray<Coord4f>& last = machine.drawn[3].constants.at(DRV_CONSTANT_INSTANCES);
    EXPECT_EQ(last.Count(), 39u * 4);
    EXPECT_EQ(last[0], (Coord4f{1, 0, 0, 61}));
    EXPECT_EQ(last[38 * 4], (Coord4f{1, 0, 0, 99}));
}

TEST_F(DrvDraw, AlikeThingsNeedntBeNeighbours) {
    const uint32_t shader = materials.Add(0, {GR_TEXOP_LOAD});
    for (uint32_t i = 0; i < 40; ++i) {
        DdiDraw& draw = Add(shader);
        draw.modelTag = 1 + i % 2;
        machine.formats[&draw] = TEXTURED;
    }
    Draw();
    ASSERT_EQ(machine.drawn.Count(), 2u);
    EXPECT_EQ(machine.drawn[0].instanceCount, 20u);
    EXPECT_EQ(machine.drawn[1].instanceCount, 20u);

    // Unless they come from back to front.
    for (const auto& draw : m_draws) draw->isDepthSorted = true;
    Draw();
    EXPECT_EQ(machine.drawn.Count(), 40u);
}

TEST_F(DrvDraw, TextureTransformsComeFromTheModelsSlots) {
    const GrMatrix transforms[] = {GR_MATRIX_IDENTITY, {{{2, 3, 0, 4}, {5, 6, 0, 7}, {0, 0, 1, 0}}, 0}};
    const DdiStage stage{.texFlags = GR_TEXFLAG_TRANSFORM, .texTransform = 1};
    Add(materials.Add(0, {GR_TEXOP_LOAD}, stage)).texTransforms = transforms;
    Draw();
    const TArray<Coord4f>& rows = machine.drawn[0].constants.at(SHADER_CONSTANT_TEX_TRANS);
    EXPECT_EQ(rows[0], (Coord4f{2, 3, 4, 0}));
    EXPECT_EQ(rows[1], (Coord4f{5, 6, 7, 0}));
}

TEST_F(DrvDraw, TheClipPlaneBecomesTheNearPlane) {
    // A camera at the origin that looks along z, up to 1000 away.
    camera.projectionMatrix = {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1.001f, 1}, {0, 0, -1, 0}}};
    device.clipPlanes = {{{0, 1, 0}, 10}};  // keeps what has y above −10
    Add(materials.Add(0, {GR_TEXOP_LOAD}));
    Draw();
    const TArray<Coord4f>& rows = machine.drawn[0].constants.at(SHADER_CONSTANT_WORLD_VIEW_PROJ);
    const auto getDepth = [&rows](const Coord3f& p) {
        const auto dot = [&p](const Coord4f& row) { return row.x * p.x + row.y * p.y + row.z * p.z + row.w; };
        return dot(rows[2]) / dot(rows[3]);
    };
    EXPECT_NEAR(getDepth({3, -10, 20}), 0, 1e-6);
    EXPECT_LT(getDepth({3, -11, 20}), 0);
    EXPECT_GT(getDepth({3, -9, 20}), 0);
    // What the camera saw stays within its range.
    EXPECT_LE(getDepth({0, 900, 990}), 1);
}
