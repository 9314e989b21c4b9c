// Byte code of material files, as both kinds of programs.
#include "Engine/Gr/Shader/Glsl.h"

#include "Engine/Gr/Geom/GrFvf.h"
#include "Engine/Gr/Shader/ShaderAssembler.h"
#include "Fuzz/Fuzz.h"

void FuzzInput(std::span<const std::byte> input) {
    TArray<uint32_t> tokens;
    tokens.SetCount(input.size() / 4);
    if (!tokens.IsEmpty()) std::memcpy(tokens.data(), input.data(), tokens.Count() * 4);
    const ShaderConstantUse worlds[] = {{SHADER_CONSTANT_WORLD, 4, 3}};
    (void)GlslTranslateVertex(tokens, GR_FVF_POSITION | GR_FVF_TANGENT_FRAME, ~0u, worlds);
    (void)GlslTranslatePixel(tokens, {.projectedMask = 1, .cubeMask = 2});
}

std::vector<ByteArray> FuzzSeeds() {
    std::vector<ByteArray> seeds;
    for (const char* text : {
             "vs_1_1\ndef c9, 1, 2, 3, 4\ndcl_position v0\nmov a0.x, v0.x\nm4x3 r0, v0, c[a0.x + 53]\n"
             "mov oPos, r0",
             "vs_3_0\ndcl_normal v2\ndcl_position o0\nmova a0.y, v2\nmad o0, c[a0.y + 4], -v2, c4",
             "ps_1_1\ntex t0\ntexbem t1, t0\nmul_x2_sat r0, t1, 1-v0",
             "ps_1_4\ntexcrd r0.rgb, t0\nphase\ntexld r0, r0_dw\ncnd r0, r0, c0, c1",
             "ps_3_0\ndefi i0, 3, 0, 0, 0\ndcl_cube s1\ndcl_texcoord1 v0\ntexldl r0, v0, s1\nrep i0\n"
             "if_gt r0.x, c0.x\nadd r0, r0, c1\nelse\nsincos r0.xy, r0.x\nendif\nendrep\nmov oC0, r0",
         })
        seeds.push_back(ByteArray(std::as_bytes(std::span(ShaderAssemble(text)->tokens))));
    return seeds;
}
