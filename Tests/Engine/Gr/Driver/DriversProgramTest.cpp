#include <cmath>

#include "Engine/Gr/Scene/GrLight.h"
#include "Engine/Gr/Shader/MaterialWriter.h"
#include "Engine/Gr/Shader/ShaderVertex.h"
#include "Tests/Engine/Gr/Driver/DriversTest.h"

namespace {

// Numbers that the programs start from, by version: c4 to c7.
constexpr char NUMBERS[] = R"(
def c4, 0.25, 0.5, 0.75, 1
def c5, 0.5, -0.5, 2, 0.25
def c6, 0, 1, 0.6, 0.8
def c7, 0.75, 0.5, 0, 4
)";

struct ProgramCase {
    const char* text;
    Coord3f expected;  // as it arrives on the screen: from 0 to 1
};

constexpr char PASS_COLOR[] = "ps_1_1\nmov r0, v0";
const std::string PLACE_VERTEX =
    "\nconstant grWorldViewProj c0 4\ndcl_position v0\ndcl_texcoord0 v7\nm4x4 oPos, v0, c0\n";

class DriversProgram : public Drivers {
protected:
    void Expect(const std::string& pixelText, const std::string& vertexText, const Coord3f& expected) {
        MaterialShaders shaders{{{0, {0xE0, 2, 2, 2}}}, {}, {{.passes = {{.textures = {0}, .coords = {0}}}}}};
        MaterialPass& pass = shaders.techniques[0].passes[0];
        pass.transforms = {~0u};
        for (const std::string& text : {pixelText, vertexText}) {
            if (text.empty()) continue;
            const auto program = ShaderAssemble(text);
            ASSERT_TRUE(program) << program.Error();
            shaders.programs.Add(*program);
        }
        if (!vertexText.empty()) pass.vertexProgram = 1;
        const ByteArray file = MaterialWrite({.textureCount = 1, .texArrayRange = 1}, shaders);
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
        DrawRect({0, 0, 8, 4}, GrMaterialCreateFromData(file, {&m_texture, 1}, {}, GR_MATERIAL_PIXEL_EXACT));
        m_models.clear();
        ExpectPixel(expected, vertexText.empty() ? pixelText : vertexText);
    }
    static void ExpectPixel(const Coord3f& expected, const std::string& what) {
        const uint32_t pixel = Pixel(ReadBack(), 4, 2);
        const float channels[] = {expected.x, expected.y, expected.z};
        for (int i = 0; i < 3; ++i)
            EXPECT_NEAR(static_cast<float>(pixel >> (16 - 8 * i) & 0xFF) / 255, channels[i], 0.006f)
                << "channel " << i << " of\n"
                << what;
    }

    // Red on the left and green on the right, and blue where it is small.
    HGrTexture m_texture = [] {
        CImage image(GR_FORMAT_ARGB8888, {4, 4}, 3);
        for (uint32_t level = 0; level < 3; ++level) {
            const auto bits = image.GetBits(level);
            for (size_t i = 0; i < bits.size() / 4; ++i)
                std::memcpy(&bits[i * 4], level ? &BLUE : i % 4 > 1 ? &GREEN : &RED, 4);
        }
        return GrTextureCreate(std::move(image));
    }();
};

}  // namespace

TEST_P(DriversProgram, PixelInstructionsComputeWhatTheyShould) {
    const ProgramCase cases[] = {
        {"mov r0, c4", {0.25f, 0.5f, 0.75f}},
        {"mov r0, c4.zyx", {0.75f, 0.5f, 0.25f}},
        {"add r0, c4, c5", {0.75f, 0, 1}},
        {"sub r0, c4, c5", {0, 1, 0}},
        {"mul r0, c4, c5.x", {0.125f, 0.25f, 0.375f}},
        {"mad r0, c4, c5.x, c4.x", {0.375f, 0.5f, 0.625f}},
        {"rcp r0, c5.z", {0.5f, 0.5f, 0.5f}},
        {"rsq r0, c7.w", {0.5f, 0.5f, 0.5f}},
        {"dp3 r0, c4, c6", {0.95f, 0.95f, 0.95f}},
        {"dp4 r0, c4, c7", {1, 1, 1}},
        {"min r0, c4, c5", {0.25f, 0, 0.75f}},
        {"max r0, c4, c5", {0.5f, 0.5f, 1}},
        {"exp r0, -c4.w", {0.5f, 0.5f, 0.5f}},
        {"log r0, c5.z\nmul r0, r0, c4", {0.25f, 0.5f, 0.75f}},
        {"lrp r0, c4.x, c4, c6", {0.0625f, 0.875f, 0.6375f}},
        {"frc r0, -c4", {0.75f, 0.5f, 0.25f}},
        {"mov r1, c4\nmov r2, c6\nmov r3, c7\nmov r4, c4\nm3x3 r0.xyz, r4, r1", {0.875f, 0.95f, 0.4375f}},
        {"pow r0, c4.y, c5.z", {0.25f, 0.25f, 0.25f}},
        {"crs r0.xyz, c6, c7", {0, 0.45f, 0}},
        {"abs r0, c5", {0.5f, 0.5f, 1}},
        {"nrm r0.xyz, c6", {0, 0.857f, 0.514f}},
        {"sincos r0.xy, c4.y, c4, c4", {0.878f, 0.479f, 0}},
        {"cmp r0, c5, c4, c6", {0.25f, 1, 0.75f}},
        {"dp2add r0, c4, c4, c4.x", {0.5625f, 0.5625f, 0.5625f}},
        {"mov r0, -c5", {0, 0.5f, 0}},
        {"mov r0, c5_abs", {0.5f, 0.5f, 1}},
        {"mov_sat r0, c5\nmul r0, r0, c4.y", {0.25f, 0, 0.5f}},
        {"mov_pp r0, c4", {0.25f, 0.5f, 0.75f}},
        {"defi i0, 3, 0, 0, 0\nmov r0, c6.x\nrep i0\nadd r0, r0, c4.x\nendrep", {0.75f, 0.75f, 0.75f}},
        {"defb b1, 1\nmov r0, c6.x\nif b1\nmov r0.x, c4\nendif\nif !b1\nmov r0.y, c4\nelse\nmov r0.z, c4\n"
         "endif",
         {0.25f, 0, 0.75f}},
        {"mov r0, c6.x\nif b0\nmov r0, c4\nendif", {0, 0, 0}},
        {"if_lt c4.x, c4.y\nmov r0, c4\nelse\nmov r0, c6\nendif", {0.25f, 0.5f, 0.75f}},
        {"dcl_2d s0\nmov r1, c7\ntexld r0, r1, s0", {0, 1, 0}},
        {"dcl_2d s0\nmov r1, c7\ntexldp r0, r1, s0", {1, 0, 0}},
        {"dcl t0\ndcl_2d s0\nmov r1, t0\nmov r1.w, c7\ntexldb r0, r1, s0", {0, 0, 1}},
        {"mov r0, c4\ntexkill r0", {0.25f, 0.5f, 0.75f}},
        {"mov r0, c4\nmov r1, c5\ntexkill r1", {0, 0, 0}},
        {"mov r0, c4\nmov oDepth, c6.x", {0.25f, 0.5f, 0.75f}},
    };
    for (const auto& c : cases)
        Expect("ps_2_0" + std::string(NUMBERS) + c.text + "\nmov oC0, r0", {}, c.expected);

    const ProgramCase newCases[] = {
        {"dcl_2d s0\nmov r0, c7\ntexldl oC0, r0, s0", {0, 0, 1}},
        {"mov r0, c4.x\nmul r0.xy, vPos, c7.y\nmov oC0, r0", {1, 1, 0.25f}},
        {"dsy r0, vPos\nmul oC0, r0, c4.y", {0, 0.5f, 0}},
        {"cmp oC0, vFace, c4, c6", {0.25f, 0.5f, 0.75f}},
    };
    for (const auto& c : newCases) Expect("ps_3_0" + std::string(NUMBERS) + c.text, {}, c.expected);

    const ProgramCase oldCases[] = {
        {"ps_1_1 mov r0, c4_bias", {0, 0, 0.25f}},
        {"ps_1_1 mov r0, -c4_bias", {0.25f, 0, 0}},
        {"ps_1_1 mov r0, c4_bx2", {0, 0, 0.5f}},
        {"ps_1_1 mov r0, 1-c4", {0.75f, 0.5f, 0.25f}},
        {"ps_1_4 mov r0, c4_x2", {0.5f, 1, 1}},
        {"ps_1_1 mov_x2 r0, c4", {0.5f, 1, 1}},
        {"ps_1_1 mov_d4 r0, c4.a", {0.25f, 0.25f, 0.25f}},
        {"ps_1_1 mov r0, c5\ncnd r0, r0.a, c4, c6", {0, 1, 0.6f}},
        {"ps_1_4 cnd r0, c4, c4, c6", {0, 1, 0.75f}},
        {"ps_1_1 tex t0\nmov r0, t0", {0.25f, 0.75f, 0}},
        {"ps_1_1 texcoord t0\nmov r0, t0", {0.5625f, 0.625f, 0}},
        {"ps_1_4 texcrd r0.rgb, t0", {0.5625f, 0.625f, 0}},
        {"ps_1_4 mov r0, c7\nphase\ntexld r0, r0", {0, 1, 0}},
        {"ps_1_4 mov r1, c7\nphase\ntexld r0, r1_dw.xyw", {1, 0, 0}},
    };
    for (const auto& c : oldCases) Expect(std::string(c.text, 6) + NUMBERS + (c.text + 7), {}, c.expected);
}

TEST_P(DriversProgram, VertexInstructionsComputeWhatTheyShould) {
    const ProgramCase cases[] = {
        {"vs_1_1 slt oD0, c4, c4.z", {1, 1, 0}},
        {"vs_1_1 sge oD0, c4, c4.y", {0, 1, 1}},
        {"vs_1_1 expp oD0, -c4.w", {0.5f, 0.5f, 0.5f}},
        {"vs_2_0 sgn oD0, c5, r0, r1", {1, 0, 1}},
        {"vs_1_1 mov oD0, v5", {0, 0, 0}},  // what the vertices lack
        {"vs_1_1 mov oPts, c4.w\nmov oD0, c4", {0.25f, 0.5f, 0.75f}},
        {"vs_1_1 mov a0.x, c5.z\nmov oD0, c[a0.x + 4]", {0, 1, 0.6f}},
        {"vs_1_1 constant testRamp c255\nmov oD0, c255", {0.2f, 0.4f, 0.6f}},
        // Addresses are rounded down by mov, and to the nearest by mova.
        {"vs_1_1 constant testRamp c10\nmov a0.x, c4.z\nmov oD0, c[a0.x + 10]", {0.2f, 0.4f, 0.6f}},
        {"vs_2_0 constant testRamp c10\nmova a0.w, -c4.x\nmad oD0, c[a0.w + 10], c4.y, c4.x",
         {0.35f, 0.45f, 0.55f}},
    };
    GrDeviceSetConstant(GrMaterialConstantGetId("testRamp"), {0.2f, 0.4f, 0.6f, 0.8f});
    for (const auto& c : cases)
        Expect(PASS_COLOR, std::string(c.text, 6) + PLACE_VERTEX + NUMBERS + (c.text + 7), c.expected);

    // From version 3.0 on programs name what they hand over, and colours may leave 0 to 1.
    Expect("ps_3_0\ndcl_color0 v3\ndcl_normal v1\ndcl_texcoord2 v0\nmul r0, v3, v1\nadd oC0, r0, v0",
           "vs_3_0\nconstant grWorldViewProj c0 4" + std::string(NUMBERS) +
               "dcl_position v0\ndcl_position o0\ndcl_color0 o1\ndcl_normal o2\ndcl_texcoord2 o3\n"
               "m4x4 o0, v0, c0\nmov o1, c5.z\nmov o2, c4.x\nmov o3, c4.x",
           {0.75f, 0.75f, 0.75f});
}

TEST_P(DriversProgram, VerticesMayLackWhatAMaterialReads) {
    for (const int32_t texArray : {GR_TEXARRAY_NORMAL, GR_TEXARRAY_REFLECTION}) {
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
        DrawRect({0, 0, 8, 4},
                 GrMaterialCreate({{.texture = GrTextureCreate(Filled(GREEN)), .texArray = texArray}}));
        EXPECT_EQ(Pixel(ReadBack(), 4, 2), GREEN) << texArray;
    }
}

TEST_P(DriversProgram, LightsGiveWhatTheirRulesSay) {
    struct Vertex {
        Coord3f position, normal;
        Coord2f uv;
    };
    struct PackedVertex {
        Coord3f position;
        uint32_t normal, tangent, bitangent;
        Coord2f uv;
    };
    TArray<Vertex> vertices;
    TArray<PackedVertex> packed;
    for (const Coord3f& corner : {Coord3f{0, 0, 0.5f}, {0, 4, 0.5f}, {8, 4, 0.5f}, {8, 0, 0.5f}}) {
        vertices.Add({corner, {0, 0, 1}, {}});
        packed.Add({corner, 0x8080FF, 0xFF8080, 0x80FF80, {}});
    }
    constexpr uint16_t indices[] = {0, 1, 2, 0, 2, 3};
    const HGrGeoset quads[] = {
        GrGeosetCreate(GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TEXCOORDS(1), vertices, indices),
        GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TANGENT_FRAME | GR_FVF_TEXCOORDS(1), packed, indices)};

    const HGrLight sun = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0xFFFF0000, 1);
    GrLightSetDirection(sun, {0, 0.6f, -0.8f});
    GrLightSetAmbientColor(sun, 0xFF000033, 1);
    const HGrLight lamp = GrLightCreate(GR_LIGHT_OMNI, 0xFF00FF00, 1);
    GrLightSetPosition(lamp, {4, 2, 3.5f});
    GrLightSetRange(lamp, 0, 64);
    // All corners are equally far from the lamp.
    const float distance = std::sqrt(29.0f), lampLight = 3 / distance * (64 / 32) / distance;
    const auto makeLayer = [&](uint32_t flags) {
        return GrMaterialCreate({{.texture = GrTextureCreate(Filled(0xFFFFFFFF)), .flags = GR_TEXFLAG_LIT}},
                                flags);
    };
    // Files may ask for two colours: the first light's, and that of all others.
    const auto makeFile = [](const char* pixelText, uint32_t vertexFlags) {
        const MaterialPass pass = {.vertexFlags = vertexFlags};
        return GrMaterialCreateFromData(
            MaterialWrite({.bits = 2}, {{}, {*ShaderAssemble(pixelText)}, {{.passes = {pass}}}}), {});
    };
    constexpr uint32_t dual = SHADER_VERTEX_DIFFUSE | SHADER_VERTEX_DUAL_LIGHTING;
    const struct {
        const char* name;
        HGrGeoset quad;
        HGrMaterial material;
        Coord3f expected;
    } cases[] = {
        {"plain", quads[0], makeLayer(0), {0.8f, lampLight, 0.2f}},
        {"packed", quads[1], makeLayer(0), {0.8f, lampLight, 0.2f}},
        {"wrapped", quads[0], makeLayer(GR_MATERIAL_WRAP_LIGHTING), {0.81f, lampLight, 0.2f}},
        {"lamp", quads[0], makeLayer(GR_MATERIAL_NO_DIRECTIONAL_LIGHTS), {0, lampLight, 0.2f}},
        {"first", quads[0], makeFile("ps_1_1\nmov r0, v0", dual), {0.8f, 0, 0}},
        {"first's alpha", quads[0], makeFile("ps_1_1\nmov r0, v0.a", dual), {0, 0, 0}},
        {"others", quads[0], makeFile("ps_1_1\nmov r0, v1", dual), {0, lampLight, 0.2f}},
        {"others alone",
         quads[0],
         makeFile("ps_1_1\nmov r0, v1", SHADER_VERTEX_DUAL_LIGHTING),
         {0, lampLight, 0.2f}},
        {"half",
         quads[0],
         makeFile("ps_1_1\nmov r0, v0", SHADER_VERTEX_DIFFUSE | SHADER_VERTEX_HALF_COLOR),
         {0.4f, lampLight / 2, 0.1f}},
    };
    for (const auto& c : cases) {
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
        const HGrModel model = GrModelCreate({{.geometry = c.quad, .material = c.material}});
        DrawModel(model);
        ExpectPixel(c.expected, c.name);
    }
}

INSTANTIATE_FOR_DRIVERS(DriversProgram);
