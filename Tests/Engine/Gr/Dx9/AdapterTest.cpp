#include "Engine/Gr/Dx9/Dx9Adapter.h"
#include "Engine/Gr/Dx9/Dx9Buffers.h"
#include "Engine/Gr/Shader/MaterialWriter.h"
#include "Tests/Engine/Gr/Dx9/Dx9Test.h"

namespace {

class Dx9Adapters : public Dx9Test {
protected:
    // The material's best technique draws red, its lesser one green, and its texture is yellow.
    static HGrMaterial MakeCompiled() {
        const MaterialPass pass = {.textures = {0}, .coords = {0}, .transforms = {MATERIAL_NO_TRANSFORM}};
        MaterialShaders shaders = {
            {MaterialSmoothTexture(0)},
            {*ShaderAssemble("ps_2_0\ndef c0, 1, 0, 0, 1\nmov oC0, c0"),
             *ShaderAssemble("ps_1_1\ndef c0, 0, 1, 0, 1\nmov r0, c0"),
             *ShaderAssemble("vs_1_1\nconstant grWorldViewProj c0 4\ndcl_position v0\nm4x4 oPos, v0, c0")},
            {{"high", {pass}, 0x200}, {"low", {pass}}}};
        shaders.techniques[0].passes[0].vertexProgram = 2;
        shaders.techniques[1].passes[0].pixelProgram = 1;
        const HGrTexture texture = GrBuildColorTexture(RED | GREEN);
        return GrMaterialCreateFromData(MaterialWrite({.textureCount = 1, .texArrayRange = 1}, shaders),
                                        {&texture, 1});
    }
};

constexpr uint32_t SAMPLE_CAPS =
    GR_CAPS_SAMPLES_2 | GR_CAPS_SAMPLES_3 | GR_CAPS_SAMPLES_4 | GR_CAPS_SAMPLES_8;

}  // namespace

TEST(Dx9Compat, KnowsChipsAndTheirDrivers) {
    const struct {
        uint32_t vendor, device;
        uint64_t version;
        uint32_t system, flags, levelA, levelB;
        std::string_view name;
    } cases[] = {
        {0x10DE, 0x0041, Dx9Version(6, 14, 10, 9147), 0, 0x1000001, 2, 2, "NVIDIA"},
        {0x10DE, 0x0041, Dx9Version(6, 13, 10, 4000), 0, 0x1800001, 2, 2, "NVIDIA"},
        {0x10DE, 0x0041, Dx9Version(6, 13, 10, 4072), 6, 0x1002001, 2, 2, "NVIDIA"},
        {0x10DE, 0x0174, Dx9Version(7, 0, 0, 0), 0, 0x1000001, 0, 1, "NVIDIA"},
        {0x10DE, 0xFFFF, Dx9Version(7, 0, 0, 0), 0, 0x1000001, 2, 2, "NVIDIA"},
        {0x1002, 0x4237, Dx9Version(6, 14, 10, 6100), 0, 0x400051, 1, 0, "AMD"},
        {0x8086, 0x2582, 0, 0, 0x140000C1, 1, 1, "Intel"},
        {0x1234, 0x0041, 0, 0, 0x1, 2, 2, ""},
        {0x1234, 0x0041, 0, 2, 0x10801, 2, 2, ""},
    };
    for (const auto& c : cases) {
        const Dx9Compat compat = Dx9CompatFind({"", c.vendor, c.device, c.version}, c.system);
        EXPECT_EQ(compat.flags, c.flags) << &c - cases;
        EXPECT_EQ(compat.familyLevels, (std::array{c.levelA, c.levelB})) << &c - cases;
        EXPECT_EQ(compat.vendorName, c.name);
    }
}

TEST(Dx9Vertices, AreDeclaredInTheOrderInWhichTheyAreStored) {
    const auto describe = [](uint32_t fvf) {
        std::string text;
        for (const D3dVertexElement& e : Dx9GetVertexElements(fvf))
            text +=
                StrPrintf("%u:%u.%u%s ", e.offset, e.usage, e.index, e.type == D3D_ELEMENT_COLOR ? "c" : "");
        return text;
    };
    EXPECT_EQ(describe(0x307), "0:0.0 12:2.0c 16:3.0 28:5.0 36:5.1 ");
    EXPECT_EQ(describe(0x13D), "0:0.0 12:3.0 24:10.0c 28:6.0 40:7.0 52:5.0 ");
    EXPECT_EQ(describe(0x49), "0:0.0 12:10.0c 16:3.0c 20:6.0c 24:7.0c ");
}

TEST_F(Dx9Adapters, ListsOnlyHardwareAndLooksAgainAfterTheLastDevice) {
    m_machine.Fail(D3D_CALL_CREATE, D3D_NOT_AVAILABLE);
    EXPECT_FALSE(m_driver.GetAdapter(0));
    m_machine.adapters.Add(m_machine.adapters[0]);
    m_machine.adapters[0].caps.hasHardwareRasterization = false;
    m_machine.adapters[1].identifier.description = "Second";
    EXPECT_EQ(m_driver.GetAdapter(0)->name, "Second");
    EXPECT_EQ(m_driver.GetAdapter(0)->videoMemory, 64u << 20)
        << "it has no vendor, so it is our own renderer";
    EXPECT_FALSE(m_driver.GetAdapter(1));
    EXPECT_EQ(m_driver.GetDisplayMode(0, 0), (GrDisplayMode{{640, 480}, 24, 60}));
    EXPECT_FALSE(m_driver.GetDisplayMode(0, 1));

    ASSERT_TRUE(Start());
    m_machine.adapters[1].identifier.description = "Another";
    EXPECT_EQ(m_driver.GetAdapter(0)->name, "Second");
    m_device.Close();
    EXPECT_EQ(m_driver.GetAdapter(0)->name, "Another");
}

TEST_F(Dx9Adapters, WhatIsKnownOfAChipReachesTheCoreAndTheDevice) {
    m_adapter.identifier = {"Old", 0x8086, 0x2582};
    m_adapter.caps.vertexShaderVersion = 0;
    m_adapter.caps.hasHardwareTransform = false;
    ASSERT_TRUE(Start());
    EXPECT_EQ(TakeCalls(D3D_CALL_CREATE_DEVICE)[0].arguments[4],
              D3D_CREATE_SOFTWARE_VERTICES | D3D_CREATE_PURE);
    EXPECT_EQ(GrDeviceGetMetric(GR_METRIC_ADAPTER_VENDOR), 0x8086u);
    EXPECT_EQ(GrDeviceGetMetric(GR_METRIC_ADAPTER_DEVICE), 0x2582u);
    EXPECT_EQ(GrDeviceGetMetric(GR_METRIC_ADAPTER_FAMILY_B), 1u);
    EXPECT_EQ(GrDeviceGetMetric(GR_METRIC_VIDEO_MEMORY), 64u << 20);
    EXPECT_EQ(GrDeviceGetMetric(GR_METRIC_CAPS), 0xBF7C1FFu);
    EXPECT_EQ(Show(Plain(GREEN)), GREEN);

    // What was switched off stays so.
    GrDeviceDisableCaps(GR_CAPS_RENDER_TARGETS);
    GrDeviceReset();
    EXPECT_FALSE(GrDeviceGetMetric(GR_METRIC_CAPS) & GR_CAPS_RENDER_TARGETS);
}

TEST_F(Dx9Adapters, TriesLesserDevicesUntilOneCanBeMade) {
    m_machine.Fail(D3D_CALL_CREATE_DEVICE, D3D_NOT_AVAILABLE, 4);
    ASSERT_TRUE(Start());
    std::string tried;
    for (const D3dCall& call : TakeCalls(D3D_CALL_CREATE_DEVICE))
        tried += StrPrintf("%s %x, ", call.arguments[2] == D3D_FORMAT_D16 ? "16" : "24", call.arguments[4]);
    EXPECT_EQ(tried, "24 50, 24 40, 24 20, 16 50, 16 40, ");
    EXPECT_FALSE(GrDeviceGetMetric(GR_METRIC_CAPS) & GR_CAPS_STENCIL);
    GrDeviceClear(GR_CLEAR_STENCIL);
    EXPECT_EQ(Show(Plain(GREEN)), GREEN);
}

TEST_F(Dx9Adapters, AsksOnlyForTheSamplesThatItHas) {
    const struct {
        uint32_t vendor, sampleCounts, qualities;
        uint32_t caps;
        std::array<uint32_t, 5> types;  // by level
    } cases[] = {
        {0, 0, 0, 0, {0, 0, 0, 0, 0}},
        {0, 1 << 4, 3, GR_CAPS_SAMPLES_4, {0, 0, 0, 4, 4}},
        {0, 0, 1, GR_CAPS_SAMPLES_2 | GR_CAPS_SAMPLES_4, {0, 1, 1, 1, 1}},
        {0x10DE, 0, 3, GR_CAPS_SAMPLES_2 | GR_CAPS_SAMPLES_3 | GR_CAPS_SAMPLES_4, {0, 1, 1, 1, 1}},
    };
    for (const auto& c : cases) {
        m_adapter.identifier.vendorId = c.vendor;
        m_adapter.sampleCounts = c.sampleCounts;
        m_adapter.nonmaskableQualities = c.qualities;
        ASSERT_TRUE(Start());
        EXPECT_EQ(GrDeviceGetMetric(GR_METRIC_CAPS) & SAMPLE_CAPS, c.caps);
        for (uint32_t level = 1; level < c.types.size(); ++level) {
            GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_ANTIALIAS, level);
            EXPECT_EQ(Show(Plain(GREEN)), GREEN) << &c - cases << " " << level;
            EXPECT_EQ(TakeCalls(D3D_CALL_RESET).Top().arguments[3], c.types[level])
                << &c - cases << " " << level;
        }
    }
    // Several samples can't be read as they are.
    m_machine.Fail(D3D_CALL_CREATE_SURFACE, D3D_OUT_OF_VIDEO_MEMORY, 1);
    EXPECT_EQ(Show(Plain(GREEN)), GREEN);
    m_machine.Fail(D3D_CALL_CREATE_SURFACE, D3D_OUT_OF_VIDEO_MEMORY, 2);
    EXPECT_EQ(Show(Plain(GREEN)), 0u);
    EXPECT_TRUE(TakeLog("Unable to create temp resolving surface"));
}

TEST_F(Dx9Adapters, WithOldShadersAndFewStagesMaterialsStillDraw) {
    const auto layer = [](uint32_t color, EGrTexOp op) {
        return GrLayer{GrTextureCreate(Filled(color)), op};
    };
    const HGrMaterial layered =
        GrMaterialCreate({layer(0xFF100000, GR_TEXOP_LOAD), layer(0xFF002000, GR_TEXOP_ADD),
                          layer(0xFF000030, GR_TEXOP_ADD), layer(0xFF400000, GR_TEXOP_ADD)});
    const struct {
        uint32_t version, stages;
        uint32_t compiledColor, draws;
    } cases[] = {{0x300, 8, RED, 1}, {0x101, 2, GREEN, 2}, {0, 1, 0, 4}};
    for (const auto& c : cases) {
        D3dCaps& caps = m_adapter.caps;
        caps.pixelShaderVersion = caps.vertexShaderVersion = c.version;
        caps.maxSimultaneousTextures = c.stages;
        caps.maxVertexConstants = 96;
        ASSERT_TRUE(Start());
        m_machine.calls.Clear();
        EXPECT_EQ(Show(layered), 0xFF502030) << c.stages;
        EXPECT_EQ(TakeCalls(D3D_CALL_DRAW).Count(), c.draws);
        if (c.version) {
            EXPECT_EQ(Show(MakeCompiled()), c.compiledColor);
        }
    }
}

TEST_F(Dx9Adapters, RefusedShadersEndNothing) {
    ASSERT_TRUE(Start());
    const HGrMaterial material = MakeCompiled();
    m_machine.Fail(D3D_CALL_CREATE_VERTEX_SHADER, D3D_INVALID_CALL);
    m_machine.Fail(D3D_CALL_CREATE_PIXEL_SHADER, D3D_INVALID_CALL, CD3dMachine::ALWAYS);
    EXPECT_EQ(Show(material), RED | GREEN);
    EXPECT_TRUE(TakeLog("Failed to transpile vertex shader"));
    m_machine.Fail(D3D_CALL_CREATE_PIXEL_SHADER, D3D_OK, 0);
    EXPECT_EQ(Show(material), RED);
}

TEST_F(Dx9Adapters, TakesNoPassesOfLooseProgramsAndSaysSo) {
    ASSERT_TRUE(Start());
    EXPECT_FALSE(GrDeviceGetMetric(GR_METRIC_CAPS) & GR_CAPS_PROGRAMS);
    const auto code = ShaderAssemble("ps_1_1\ntex t0\nmov r0, t0");
    const GrProgramPass pass = {
        .pixelProgram = GrMaterialProgramCreate(GR_PROGRAM_PIXEL, std::as_bytes(std::span(code->tokens)), {}),
        .textures = {{GrBuildColorTexture(RED)}}};
    EXPECT_FALSE(GrDeviceValidateMaterial(GrMaterialCreateProgram({&pass, 1})));
}
