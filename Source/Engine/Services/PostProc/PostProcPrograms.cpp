#include "Engine/Services/PostProc/PostProcPrograms.h"

#include <algorithm>
#include <array>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Shader/MaterialWriter.h"
#include "Engine/Services/PostProc/PostProcSearch.h"

// Every pass draws a quad, or a grid, from (0, 0) at the top left to (1, 1). A pixel gets the coordinate of
// its top left corner, so that half a texel more is a texel's middle.

namespace {

// Packed blocks of states
constexpr uint32_t SOURCE_BLEND = 19, DEST_BLEND = 20, BLEND = 27;
constexpr uint32_t SOURCE_ALPHA = 5, INVERSE_SOURCE_ALPHA = 6;
constexpr uint32_t ADDRESS_U = 1, ADDRESS_V = 2, MAG_FILTER = 5, MIN_FILTER = 6;
constexpr uint32_t CLAMP = 3, POINT = 1, LINEAR = 2;

// c1 holds 2, −2, −1 and 1 in all vertex programs, and r0 becomes the position.
std::string MakeVertex(std::string_view constants, std::string_view coords) {
    return StrPrintf(R"(vs_1_1
        %s
        def c1, 2, -2, -1, 1
        dcl_position v0
        mad r0.xy, v0, c1, c1.zw
        mov r0.zw, c1.w
        sub r0.z, r0.z, r0.w
        mov oPos, r0
        %s)",
                     constants, coords);
}

// One texture at its texels' middles, and perhaps another.
const std::string VERTEX_PLAIN = MakeVertex(R"(constant ScreenDimsInv c0
        def c2, 0.5, 0, 0, 0)",
                                            R"(mov r1, c0
        mad oT0.xy, r1, c2.x, v0)");
const std::string VERTEX_TWO = MakeVertex(R"(constant ScreenDimsInv c0
        constant BloomDimsInv c3
        def c2, 0.5, 0, 0, 0)",
                                          R"(mov r1, c0
        mov r2, c3
        mad oT0.xy, r1, c2.x, v0
        mad oT1.xy, r2, c2.x, v0)");

constexpr char PIXEL_COPY[] = R"(ps_1_1
    tex t0
    mov r0, t0)";

// Sixteen texels by four reads, of which bright ones keep most.
const std::string VERTEX_BRIGHT = MakeVertex(R"(constant ScreenDimsInv c0
        def c2, 1, 3, 0, 0)",
                                             R"(mov r1, c0
        mad oT0.xy, r1, c2.x, v0
        mad oT1.xy, r1, c2.yx, v0
        mad oT2.xy, r1, c2.xy, v0
        mad oT3.xy, r1, c2.y, v0)");
constexpr char PIXEL_BRIGHT[] = R"(ps_1_1
    def c0, 0.25, 0.25, 0.25, 0.25
    def c1, 0.2125, 0.7154, 0.0721, 0
    tex t0
    tex t1
    tex t2
    tex t3
    mul r0, t0, c0
    mad r0, t1, c0, r0
    mad r0, t2, c0, r0
    mad r0, t3, c0, r0
    dp3 r1, r0, c1
    mul r0, r0, r1)";

// Seven texels in a row by four reads. c0: the texel's size, 0 and the width of the blur.
std::string MakeBlur(char axis) {
    return MakeVertex(
        "constant BlurParams c0\n def c2, 0.5, 0, 0, 0\n"
        "def c3, -2.247664, -0.444672, 1.339244, 3",
        StrPrintf(R"(mov r1, c0
        mad r2.xy, r1, c2.x, v0
        mov r1.xy, c2.y
        mul r1.%c, c0.%c, c0.w
        mad oT0.xy, r1, c3.x, r2
        mad oT1.xy, r1, c3.y, r2
        mad oT2.xy, r1, c3.z, r2
        mad oT3.xy, r1, c3.w, r2)",
                  axis, axis));
}
constexpr char PIXEL_BLUR[] = R"(ps_1_1
    def c0, 0.1479136, 0.1479136, 0.1479136, 0.1479136
    def c1, 0.4874275, 0.4874275, 0.4874275, 0.4874275
    def c2, 0.3280261, 0.3280261, 0.3280261, 0.3280261
    def c3, 0.03663285, 0.03663285, 0.03663285, 0.03663285
    tex t0
    tex t1
    tex t2
    tex t3
    mul r0, t0, c0
    mad r0, t1, c1, r0
    mad r0, t2, c2, r0
    mad r0, t3, c3, r0)";

// The part of the source that holds the level: c0 is its left, top, right and bottom.
const std::string VERTEX_REGION = MakeVertex(R"(constant ScreenViewport c0)", R"(mov r1, c0
        sub r1.zw, r1, r1.xxxy
        mad oT0.xy, v0, r1.zw, r1.xy)");
// Nine reads about the place, clamped to the region.
std::string MakeBloom(float start, float axis, float diagonal, float inset, bool isFirst) {
    std::string text = StrPrintf(R"(ps_2_0
        constant ScreenViewport c0
        constant ScreenDimsInv c1
        def c2, %f, %f, %f, %f
        def c3, 0.25, 0.125, 0.0625, 0
        def c4, 0.299, 0.587, 0.114, 0
        dcl t0.xy
        dcl_2d s0
        mov r1, c1
        mad r3.xy, r1, c2.w, c0
        mad r4.xy, r1, -c2.w, c0.zw
        mad r0.xy, r1, c2.x, t0
        )",
                                 start, axis, diagonal, inset);
    const auto read = [&text](const char* offset, const char* weight, bool isSum) {
        text += StrPrintf("%s\nmax r2.xy, r2, r3\nmin r2.xy, r2, r4\ntexld r2, r2, s0\n", offset);
        text +=
            isSum ? StrPrintf("mad r5, r2, c3.%s, r5\n", weight) : StrPrintf("mul r5, r2, c3.%s\n", weight);
    };
    read("mov r2.xy, r0", "x", false);
    for (const char* axisName : {"x", "y"})
        for (const char* sign : {"", "-"})
            read(StrPrintf("mov r2.xy, r0\nmad r2.%s, r1, %sc2.y, r0", axisName, sign).c_str(), "y", true);
    for (const char* signX : {"", "-"})
        for (const char* signY : {"", "-"})
            read(StrPrintf("mad r2.x, r1, %sc2.z, r0\nmad r2.y, r1, %sc2.z, r0", signX, signY).c_str(), "z",
                 true);
    if (isFirst) text += "dp3 r6, r5, c4\nmul r5, r5, r6\n";
    return text + "mov oC0, r5";
}

// Bloom over the scene: t0 is the scene, t1 the bloom, c0 its amount.
constexpr char PIXEL_COMPOSITE[] = R"(ps_1_1
    constant BloomAmount c0
    tex t0
    tex t1
    mul_x2 r0, t1, c0
    add r0, r0, t0)";
constexpr char PIXEL_COMPOSITE_SCREEN[] = R"(ps_1_1
    constant BloomAmount c0
    tex t0
    tex t1
    mul_x2_sat r0, t1, c0
    mad r0, t0, 1-r0, r0)";
constexpr char PIXEL_COMPOSITE_SATURATION[] = R"(ps_1_1
    constant BloomAmount c0
    constant PostProcSaturation c1
    def c2, 0.2125, 0.7154, 0.0721, 0
    tex t0
    tex t1
    dp3 r1, t0, c2
    mov_sat r0, c1
    lrp r1, r0, t0, r1
    mul_x2 r0, t1, c0
    add r0, r0, r1)";
// Dark parts take the tint by multiplying, bright ones as light that is added.
constexpr char PIXEL_COMPOSITE_TINT[] = R"(ps_2_0
    constant BloomAmount c0
    constant PostProcSaturation c1
    constant PostProcTintColor c2
    constant PostProcTintColorComp c3
    def c4, 0.2125, 0.7154, 0.0721, 1
    dcl t0.xy
    dcl t1.xy
    dcl_2d s0
    dcl_2d s1
    texld r0, t0, s0
    texld r1, t1, s1
    dp3 r2, r0, c4
    mov r3, c1
    lrp r4, r3, r0, r2
    mul r5, r4, c2
    sub r6, c4.w, r4
    mul r6, r6, c3
    sub r6, c4.w, r6
    mul r2, r2, r2
    lrp r7, r2, r6, r5
    mov r3, c2.w
    lrp r4, r3, r7, r4
    add r1, r1, r1
    mad r4, r1, c0, r4
    mov oC0, r4)";

// Three waves shift the grid, and none its rim. c4: amplitude, scale, phase.
std::string MakeDistortionVertex() {
    const auto wave = [](const char* target, const char* way) {
        return StrPrintf(R"(mad r3.x, %s, c4.y, c4.z
            mad r3.x, r3.x, c5.x, c5.y
            frc r3.x, r3.x
            mad r3.x, r3.x, c5.z, c5.w
            sincos r4.xy, r3.x, c5, c5
            mul %s, r4.y, c4.x
            )",
                         way, target);
    };
    return R"(vs_2_0
        constant ScreenDimsInv c0
        constant BloomDimsInv c3
        constant DistortAFT c4
        def c1, 2, -2, -1, 1
        def c2, 0.5, 1.41421356, 10, 0.33333333
        def c5, 0.15915494, 0.5, 6.28318531, -3.14159265
        def c6, 0.001, 0, 0, 0
        dcl_position v0
        sub r0.xy, v0, c2.x
        mov r0.zw, c6.y
        dp3 r1.w, r0, r0
        rsq r1.w, r1.w
        mul r1.xy, r0, r1.w
        mov r1.z, c6.y
        dp3 r2.x, r0, r1
        add r2.y, r0.x, r0.y
        sub r2.z, r0.y, r0.x
        mul r2.yz, r2, c2.y
        )" +
           wave("r5.x", "r2.x") + wave("r5.y", "r2.y") + wave("r5.z", "r2.z") +
           R"(mul r5.yz, r5, c2.y
        mul r6.xy, r1, r5.x
        add r6.xy, r6, r5.y
        sub r6.x, r6.x, r5.z
        add r6.y, r6.y, r5.z
        sub r7.xy, c1.w, v0
        min r7.xy, r7, v0
        mul r7.xy, r7, c2.z
        min r7.xy, r7, c1.w
        mul r7.x, r7.x, r7.y
        sge r7.y, r7.x, c6.x
        mul r7.x, r7.x, r7.y
        mul r7.x, r7.x, c2.w
        mad r6.xy, r6, r7.x, v0
        mad r0.xy, r6, c1, c1.zw
        mov r0.z, c6.y
        mov r0.w, c1.w
        mov oPos, r0
        mov r1, c0
        mov r2, c3
        mad oT0.xy, r1, c2.x, v0
        mad oT1.xy, r2, c2.x, v0)";
}

// The last picture, larger or smaller about the screen's middle. c3: where it begins, its size, and amount.
const std::string VERTEX_MOTION_BLUR = MakeVertex(R"(constant ScreenDimsInv c0
        constant MotionBlur c3
        def c2, 0.5, 0, 0, 0)",
                                                  R"(mov r1, c0
        mad r1.xy, r1, c2.x, v0
        mad oT0.xy, r1, c3.y, c3.x)");
constexpr char PIXEL_MOTION_BLUR[] = R"(ps_1_1
    constant MotionBlur c0
    tex t0
    mov r0, t0
    mov r0.a, c0)";

// Darkens what is there by the mask.
constexpr char PIXEL_TRANSFER[] = R"(ps_2_0
    constant TransferAmount c0
    def c1, 0, 1, 0, 0
    dcl t0.xy
    dcl_2d s0
    texld r0, t0, s0
    mov r1, c1.x
    mad r1.w, r0.x, -c0.x, c1.y
    mov oC0, r1)";

struct Program {
    std::string vertex, pixel;
    uint32_t layers = 1;   // textures of the material
    uint32_t samples = 1;  // that the pixel program reads, layer after layer
    bool isBlended = false;
    bool isSmooth = true;
};

Program MakeProgram(EPostProgram program) {
    switch (program) {
        case POST_PROGRAM_COPY: return {VERTEX_PLAIN, PIXEL_COPY};
        case POST_PROGRAM_BRIGHT: return {VERTEX_BRIGHT, PIXEL_BRIGHT, 1, 4};
        case POST_PROGRAM_BLUR_H: return {MakeBlur('x'), PIXEL_BLUR, 1, 4};
        case POST_PROGRAM_BLUR_V: return {MakeBlur('y'), PIXEL_BLUR, 1, 4};
        case POST_PROGRAM_BLOOM_FIRST: return {VERTEX_REGION, MakeBloom(1, 1.5f, 1.589754f, 1, true)};
        case POST_PROGRAM_BLOOM_DOWN: return {VERTEX_REGION, MakeBloom(1, 1.5f, 1.589754f, 1, false)};
        case POST_PROGRAM_BLOOM_UP: return {VERTEX_REGION, MakeBloom(0.25f, 1, 1, 0.5f, false)};
        case POST_PROGRAM_COMPOSITE: return {VERTEX_TWO, PIXEL_COMPOSITE, 2, 2};
        case POST_PROGRAM_COMPOSITE_SCREEN: return {VERTEX_TWO, PIXEL_COMPOSITE_SCREEN, 2, 2};
        case POST_PROGRAM_COMPOSITE_SATURATION: return {VERTEX_TWO, PIXEL_COMPOSITE_SATURATION, 2, 2};
        case POST_PROGRAM_COMPOSITE_TINT: return {VERTEX_TWO, PIXEL_COMPOSITE_TINT, 2, 2};
        case POST_PROGRAM_COMPOSITE_DISTORTION: return {MakeDistortionVertex(), PIXEL_COMPOSITE_TINT, 2, 2};
        case POST_PROGRAM_MOTION_BLUR: return {VERTEX_MOTION_BLUR, PIXEL_MOTION_BLUR, 1, 1, true};
        case POST_PROGRAM_TRANSFER: return {VERTEX_PLAIN, PIXEL_TRANSFER, 1, 1, true};
        case POST_PROGRAM_SSAO: return {POST_SEARCH_VERTEX, PostProcWriteSsao(), 1, 1, false, false};
        case POST_PROGRAM_FXAA: return {POST_SEARCH_VERTEX, PostProcWriteFxaa()};
        case POST_PROGRAMS: break;
    }
    ASSERT_NO_CASE(program);
}

ShaderAssembly Assemble(const std::string& text) {
    auto assembly = ShaderAssemble(text);
    if (!assembly) LogPrintf(LOG_FATAL, "%s", assembly.Error());
    ASSERT(assembly);
    return std::move(*assembly);
}

void AddTechnique(const Program& program, MaterialShaders& shaders) {
    const auto add = [&shaders](const std::string& text) {
        return static_cast<uint32_t>(shaders.programs.Add(Assemble(text)));
    };
    const uint32_t vertex = add(program.vertex), pixel = add(program.pixel);
    MaterialPass pass{.pixelProgram = pixel, .vertexProgram = vertex};
    for (uint32_t i = 0; i < program.samples; ++i) pass.textures.Add(std::min(i, program.layers - 1));
    if (program.isBlended)
        pass.states = {1u << SOURCE_BLEND | 1u << DEST_BLEND | 1u << BLEND, 0, SOURCE_ALPHA,
                       INVERSE_SOURCE_ALPHA, 1};
    shaders.techniques.Add({.name = "low",
                            .passes = {std::move(pass)},
                            .pixelVersion = static_cast<uint16_t>(shaders.programs[pixel].tokens[0]),
                            .vertexVersion = static_cast<uint16_t>(shaders.programs[vertex].tokens[0])});
}

ByteArray MakeMaterial(EPostProgram id) {
    const Program program = MakeProgram(id);
    MaterialShaders shaders;
    const uint32_t filter = program.isSmooth ? LINEAR : POINT;
    for (uint32_t layer = 0; layer < program.layers; ++layer)
        shaders.textures.Add({static_cast<int32_t>(layer),
                              {1u << ADDRESS_U | 1u << ADDRESS_V | 1u << MAG_FILTER | 1u << MIN_FILTER, CLAMP,
                               CLAMP, filter, filter}});
    AddTechnique(program, shaders);
    // A device with old shaders shows the scene without the tint or the waves.
    if (id == POST_PROGRAM_COMPOSITE_TINT || id == POST_PROGRAM_COMPOSITE_DISTORTION)
        AddTechnique(MakeProgram(POST_PROGRAM_COMPOSITE_SATURATION), shaders);
    return MaterialWrite({.textureCount = static_cast<uint8_t>(program.layers)}, shaders);
}

}  // namespace

std::span<const std::byte> PostProcGetProgram(EPostProgram program) {
    static std::array<ByteArray, POST_PROGRAMS> materials;
    ByteArray& material = materials[program];
    if (material.IsEmpty()) material = MakeMaterial(program);
    return material;
}
