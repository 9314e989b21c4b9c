#include "Sandbox/Content/Model/Heat.h"

#include "Engine/Gr/Shader/ShaderVertex.h"

namespace {

// t0 is the position in the world, and t1 the normal in view space. The scene is read at the pixel's position
// on the screen, shifted by two rising waves. The shift comes before the division by depth, so the shimmer
// gets smaller with the distance.
constexpr char PROGRAM[] = R"(ps_2_0
    constant grViewProj c0 4
    constant grTime c9
    def c4, 0.5, -0.5, 1, 2
    def c5, 0.021, 0.017, 0.07, 0
    def c6, -0.043, 0.037, 0.045, 0
    def c7, 2.3, 1.7, 0, 0
    def c8, 11, 8, 0, 0
    dcl t0.xyz
    dcl t1.xyz
    dcl_2d s0
    mov r0, c4.z
    mov r0.xyz, t0
    m4x4 r1, r0, c0

    mov r2, c4.z
    dp3 r2.x, r0, c5
    dp3 r2.y, r0, c6
    mov r3, c9
    mad r2.xy, r3.x, c7, r2
    frc r2, r2
    mad r2, r2, c4.w, -c4.z
    abs r3, r2
    mad r2, r2, -r3, r2
    mad r2.x, r2.y, c4.x, r2.x

    nrm r3.xyz, t1
    mul r4.x, r3.z, r3.z
    mul r2, r2, r4.x
    mad r1.xy, r2, c8, r1
    rcp r1.w, r1.w
    mul r1.xy, r1, r1.w
    mad r1.xy, r1, c4, c4.x
    texld r0, r1, s0
    mul_sat r0.a, r4.x, c4.w
    mov oC0, r0)";

}  // namespace

ByteArray HeatMakeMaterial() {
    const MaterialPass pass = {
        .states = MaterialBlendByAlpha(),
        .textures = {0},
        .coords = {SHADER_TEXGEN_POSITION | SHADER_TEXGEN_WORLD | SHADER_TEXGEN_OUT_XYZ,
                   SHADER_TEXGEN_NORMAL | SHADER_TEXGEN_VIEW | SHADER_TEXGEN_OUT_XYZ},
        .transforms = {MATERIAL_NO_TRANSFORM, MATERIAL_NO_TRANSFORM},
        .flags = MATERIAL_PASS_CULL_BACK};
    const auto program = ShaderAssemble(PROGRAM);
    ASSERT(program);
    return MaterialWrite({.textureCount = 1,
                          .sortCode = MATERIAL_SORT_OVERLAY,
                          .bits = MATERIAL_BIT_NORMALS | MATERIAL_BIT_TRANSLUCENT | MATERIAL_BIT_ORDERED},
                         {{MaterialClampedTexture(0)},
                          {*program},
                          {{.name = "low", .passes = {pass}, .pixelVersion = 0x200}}});
}
