#include <gtest/gtest.h>

#include "Engine/Gr/Geom/GrFvf.h"
#include "Engine/Gr/Shader/Glsl.h"
#include "Engine/Gr/Shader/ShaderAssembler.h"
#include "Engine/Gr/Shader/ShaderVertex.h"

namespace {

ShaderAssembly Assemble(std::string_view text) {
    auto assembly = ShaderAssemble(text);
    EXPECT_TRUE(assembly) << assembly.Error();
    return assembly ? *assembly : ShaderAssembly();
}

}  // namespace

TEST(ShaderVertex, WritesTheProgramThatTheKeyAsksFor) {
    const auto lit = ShaderGenerateVertex({.flags = SHADER_VERTEX_DIFFUSE,
                                           .fvf = GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TEXCOORDS(1),
                                           .directionalLights = 1,
                                           .omniLights = 0,
                                           .haze = SHADER_HAZE_NONE,
                                           .texGenCount = 1,
                                           .texGen = {}},
                                          SHADER_BONES_MAX);
    ASSERT_TRUE(lit);
    EXPECT_EQ(lit->tokens, Assemble(R"(vs_1_1
        def c10, 0, 1, 0, 0
        dcl_position v0
        dcl_normal v2
        dcl_texcoord0 v7
        m4x4 oPos, v0, c0
        mov r0, c4
        m3x3 r1.xyz, v2, c5
        dp3 r1.w, r1, r1
        rsq r1.w, r1.w
        mul r1.xyz, r1, r1.w
        dp3 r2.x, r1, -c8
        max r2.x, r2.x, c10.x
        mad r0, r2.x, c9, r0
        mov oD0.xyz, r0
        mov oD0.w, c10.y
        mov oT0.xy, v7)")
                               .tokens);
    EXPECT_EQ(lit->constants, (TArray<ShaderConstantUse>{{SHADER_CONSTANT_WORLD_VIEW_PROJ, 0, 4},
                                                         {SHADER_CONSTANT_LIGHT_AMBIENT, 4, 1},
                                                         {SHADER_CONSTANT_WORLD, 5, 3},
                                                         {SHADER_CONSTANT_LIGHT_DIR_DIR, 8, 1},
                                                         {SHADER_CONSTANT_LIGHT_DIR_DIFFUSE, 9, 1}}));
}

TEST(ShaderVertex, ReadsBonesBehindEverythingElse) {
    ShaderVertexKey key = {.flags = 0,
                           .fvf = GR_FVF_POSITION | GR_FVF_GROUP,
                           .directionalLights = 0,
                           .omniLights = 0,
                           .haze = SHADER_HAZE_NONE,
                           .texGenCount = 0,
                           .texGen = {}};
    const auto skinned = ShaderGenerateVertex(key, SHADER_BONES_MAX);
    ASSERT_TRUE(skinned);
    EXPECT_EQ(skinned->tokens, Assemble(R"(vs_1_1
        def c4, 768, 1, 0, 0
        dcl_position v0
        dcl_blendindices v1
        mul r0.x, v1.z, c4.x
        mov a0.x, r0.x
        m4x3 r0.xyz, v0, c[a0.x + 53]
        mov r0.w, c4.y
        m4x4 oPos, r0, c0)")
                                   .tokens);
    // With every light and texture transform at once the registers would run into the bones.
    key.fvf |= GR_FVF_NORMAL | GR_FVF_TEXCOORDS(7);
    key.flags = SHADER_VERTEX_DIFFUSE;
    key.directionalLights = key.omniLights = 7;
    key.texGenCount = 7;
    for (uint32_t i = 0; i < 7; ++i) key.texGen[i] = i | SHADER_TEXGEN_MATRIX_2D;
    EXPECT_FALSE(ShaderGenerateVertex(key, SHADER_BONES_MAX));
    key.omniLights = 0;
    EXPECT_TRUE(ShaderGenerateVertex(key, SHADER_BONES_MAX));
}

TEST(ShaderAssembler, SaysWhichLineIsWrong) {
    const auto named = Assemble(
        "ps_1_1\nconstant waterFresnel c3 2\ntex t0 // the surface\nmul_x2_sat r0.rgb, t0, -v0_bias.a");
    EXPECT_EQ(named.constants, (TArray<ShaderConstantName>{{"waterFresnel", 3, 2}}));
    EXPECT_EQ(named.tokens,
              (TArray<uint32_t>{0xFFFF0101, 66, 0xB00F0000, 5, 0x81170000, 0xB0E40000, 0x93FF0000, 0xFFFF}));
    const struct {
        const char* text;
        const char* error;
    } cases[] = {
        {"", "The program is empty"},
        {"vs_1_1\nmov r0", "Line 2 can't be read: mov r0"},
        {"vs_1_1\n\nmov r0, q1", "Line 3 can't be read: mov r0, q1"},
        {"vs_1_1\ntex t0", "Line 2 can't be read: tex t0"},
        {"ps_1_1\nmov r0, c0, c1", "Line 2 can't be read: mov r0, c0, c1"},
    };
    for (const auto& test : cases) EXPECT_EQ(ShaderAssemble(test.text).Error(), test.error);
}

TEST(Glsl, RefusesCodeThatItCantTranslate) {
    const struct {
        TArray<uint32_t> tokens;
        const char* error;
    } cases[] = {
        {{}, "it is a vertex program"},
        {{0xFFFF0101}, "the program has no end"},
        {{0xFFFF0101, 0x12345, 0xFFFF}, "there is no instruction 9029 in version 0xffff0101"},
        {{0xFFFF0101, 1, 0x800F0000}, "the program has no end"},
        {{0xFFFF0200, 0x01000001, 0x800F0000, 0xFFFF}, "mov lacks parameters"},
        {Assemble("ps_2_0\nendif").tokens, "a block ends that hasn't begun"},
        {Assemble("ps_2_0\ntexld r0, t0, s9").tokens, "there is no texture 9"},
        {Assemble("ps_2_0\nmov r0, c900").tokens, "the constant register 900 has neither a name nor a value"},
    };
    for (const auto& test : cases) EXPECT_EQ(GlslTranslatePixel({test.tokens, {}}, {}).Error(), test.error);
}

TEST(Glsl, KeepsNumbersExactly) {
    const auto text =
        GlslTranslatePixel({Assemble("ps_2_0\ndef c0, 1e-7, 0.1, -3, 16777217\nmov oC0, c0").tokens, {}}, {});
    ASSERT_TRUE(text);
    EXPECT_NE(text->find("vec4(1e-07, 0.1, -3.0, 16777216.0)"), std::string::npos) << *text;
}
