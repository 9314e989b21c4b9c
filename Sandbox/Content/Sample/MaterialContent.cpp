#include "Sandbox/Content/Sample/MaterialContent.h"

#include "Engine/Gr/Shader/MaterialWriter.h"
#include "Engine/Gr/Shader/ShaderVertex.h"

namespace {

constexpr char SHINY[] = R"(ps_2_0
    def c0, 0.35, 0, 0, 0
    dcl v0
    dcl t0.xy
    dcl t1.xyz
    dcl_2d s0
    dcl_cube s1
    texld r0, t0, s0
    texld r1, t1, s1
    mul r0, r0, v0
    mad r0.rgb, r1, c0.x, r0
    mov oC0, r0)";

// t1 is the direction to the light in tangent space, and t2 the half vector between it and the direction to
// the eye.
constexpr char BUMPY[] = R"(ps_2_0
    constant grLightAmbient c0
    constant grLightDirDiffuse0 c1
    def c2, 2, -1, 0, 24
    dcl t0.xy
    dcl t1.xyz
    dcl t2.xyz
    dcl_2d s0
    dcl_2d s1
    texld r0, t0, s0
    texld r1, t0, s1
    mad r1.xyz, r1, c2.x, c2.y
    nrm r1.xyz, r1
    nrm r2.xyz, t1
    nrm r3.xyz, t2
    dp3_sat r4.x, r1, r2
    dp3_sat r4.y, r1, r3
    pow r4.y, r4.y, c2.w
    mov r5, c0
    mad r5.rgb, c1, r4.x, r5
    mul r0.rgb, r0, r5
    mad r0.rgb, c1, r4.y, r0
    mov oC0, r0)";

constexpr char WATER[] = R"(ps_2_0
    constant grTime c0
    def c1, 0.03, -0.05, 0.6, 0
    dcl v0
    dcl t0.xy
    dcl_2d s0
    mov r1, c0
    mad r0.xy, r1, c1, t0
    mad r1.xy, r1, -c1.yx, t0
    texld r0, r0, s0
    texld r1, r1, s0
    add r0, r0, r1
    mul r0, r0, v0
    mov r0.a, c1.z
    mov oC0, r0)";

ShaderAssembly Assemble(const char* text) {
    auto assembly = ShaderAssemble(text);
    ASSERT(assembly);
    return std::move(*assembly);
}

}  // namespace

ByteArray MaterialContentBuildFile(EMaterialContent which) {
    MaterialDesc desc{
        .textureCount = 2, .texArrayRange = 1, .sortCode = MATERIAL_SORT_OPAQUE, .bits = MATERIAL_BIT_LIT};
    MaterialPass pass{.textures = {0, 1}, .flags = MATERIAL_PASS_CULL_BACK};
    const char* program = nullptr;
    switch (which) {
        case MATERIAL_CONTENT_SHINY:
            program = SHINY;
            desc.cubeMask = 2;
            pass.vertexFlags = SHADER_VERTEX_DIFFUSE;
            pass.coords = {
                0, SHADER_TEXGEN_EYE | SHADER_TEXGEN_WORLD | SHADER_TEXGEN_REFLECT | SHADER_TEXGEN_OUT_XYZ};
            break;
        case MATERIAL_CONTENT_BUMPY:
            program = BUMPY;
            desc.bits |= MATERIAL_BIT_TANGENT_FRAMES;
            pass.coords = {0, SHADER_TEXGEN_LIGHT | SHADER_TEXGEN_TANGENT,
                           SHADER_TEXGEN_HALF_ANGLE | SHADER_TEXGEN_TANGENT};
            break;
        case MATERIAL_CONTENT_WATER:
            program = WATER;
            desc.textureCount = 1;
            desc.sortCode = MATERIAL_SORT_TRANSLUCENT;
            desc.bits |= MATERIAL_BIT_TRANSLUCENT | MATERIAL_BIT_ORDERED;
            pass.textures = {0};
            pass.vertexFlags = SHADER_VERTEX_DIFFUSE;
            pass.coords = {0};
            pass.states = MaterialBlendByAlpha();
            break;
        case MATERIAL_CONTENTS: ASSERT_NO_CASE(which);
    }
    pass.transforms.SetCount(pass.coords.Count());
    for (uint32_t& transform : pass.transforms) transform = MATERIAL_NO_TRANSFORM;
    return MaterialWrite(
        desc, {.textures = {MaterialSmoothTexture(0), MaterialSmoothTexture(1)},
               .programs = {Assemble(program)},
               .techniques = {{.name = "low", .passes = {std::move(pass)}, .pixelVersion = 0x200}}});
}
