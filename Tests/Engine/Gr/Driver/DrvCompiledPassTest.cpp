#include "Engine/Gr/Driver/DrvCompiledPass.h"

#include <gtest/gtest.h>

#include <cstring>

#include "Engine/Gr/Ddi/DdiShader.h"
#include "Engine/Gr/Shader/MaterialWriter.h"

namespace {

ByteArray WriteChunk(TArray<MaterialTexture> textures, TArray<ShaderAssembly> programs,
                     TArray<MaterialTechnique> techniques) {
    return MaterialWriteShaders({std::move(textures), std::move(programs), std::move(techniques)});
}

const TArray<ShaderAssembly> PROGRAMS = {
    {{0xFFFF0101, 0x0000FFFF}, {{"grModelColor", 0}, {"waterDepth", 1}}},
    {{0xFFFE0101, 0x0000FFFF}, {{"grWorldViewProj", 0, 4}}},
};
const TArray<MaterialTexture> TEXTURES = {
    {2, {0xE0, 2, 2, 2}},  // smooth
    {0, {0x402, 3, 16}},   // clamped, with point filters
};

TArray<DrvPass> Read(const ByteArray& chunk, DrvCompiledWishes wishes = {}) {
    wishes.registerConstant = [](std::string_view, uint32_t) { return 7; };
    const auto passes = DrvReadCompiledPasses(chunk, wishes);
    EXPECT_TRUE(passes) << passes.Error();
    return *passes;
}

MaterialTechnique MakeTechnique(std::string name, uint32_t mark) {
    return {std::move(name), {{.vertexFlags = mark}}};
}

}  // namespace

TEST(DrvCompiledPass, ReadsWhatAPassHolds) {
    const ByteArray chunk = WriteChunk(TEXTURES, PROGRAMS,
                                       {{"high",
                                         {{.states = {1u << 27, 0, 1},
                                           .textures = {1, 0},
                                           .vertexProgram = 1,
                                           .coords = {0, 0x101},
                                           .transforms = {~0u, 0x101},
                                           .vertexFlags = 1,
                                           .flags = DRV_PASS_CULL_FRONT | DRV_PASS_HAZE_GRAY}}}});
    const uint32_t slots[] = {5, 6};
    const TArray<DrvPass> passes = Read(chunk, {.texTransforms = slots});
    ASSERT_EQ(passes.Count(), 1u);
    const DrvPass& pass = passes[0];
    EXPECT_EQ(pass.states, (DrvPassStates{.cull = DRV_CULL_FRONT, .blend = 1}));
    EXPECT_EQ(pass.textures[0].layer, 0);
    EXPECT_EQ(pass.textures[0].sampler,
              (DrvSamplerStates{.addressU = DRV_ADDRESS_CLAMP, .maxAnisotropy = 16}));
    EXPECT_EQ(pass.textures[1].layer, 2);
    EXPECT_EQ(pass.transforms[0], DRV_TRANSFORM_NONE);
    EXPECT_EQ(pass.transforms[1], 6 | DRV_TRANSFORM_BUMP);
    EXPECT_EQ(pass.pixelCode->constants,
              (TArray<ShaderConstantUse>{{SHADER_CONSTANT_MODEL_COLOR, 0, 1}, {SHADER_CONSTANTS + 7, 1, 1}}));
    EXPECT_EQ(pass.vertexCode->constants,
              (TArray<ShaderConstantUse>{{SHADER_CONSTANT_WORLD_VIEW_PROJ, 0, 4}}));

    // What the material says about culling wins, and the best filter only replaces smooth ones.
    const DrvPass best = Read(chunk, {.shaderFlags = DDI_SHADER_CULL_NONE, .anisotropy = 8})[0];
    EXPECT_EQ(best.states.cull, DRV_CULL_NONE);
    EXPECT_EQ(best.textures[0].sampler.minFilter, DRV_FILTER_POINT);
    EXPECT_EQ(best.textures[1].sampler.minFilter, DRV_FILTER_ANISOTROPIC);
    EXPECT_EQ(best.textures[1].sampler.maxAnisotropy, 8u);
}

TEST(DrvCompiledPass, ChoosesTheTechniqueForTheLevelOfDetail) {
    struct {
        TArray<MaterialTechnique> techniques;
        uint32_t detail;
        uint32_t chosen;  // 0: none
    } const cases[] = {
        {{MakeTechnique("high", 1), MakeTechnique("medium", 2), MakeTechnique("low", 3)}, 3, 1},
        {{MakeTechnique("high", 1), MakeTechnique("medium", 2), MakeTechnique("low", 3)}, 2, 2},
        {{MakeTechnique("high", 1), MakeTechnique("medium", 2), MakeTechnique("low", 3)}, 1, 3},
        {{MakeTechnique("high", 1), MakeTechnique("medium", 2), MakeTechnique("low", 3)}, 0, 0},
        {{MakeTechnique("high", 1), MakeTechnique("high", 2)}, 1, 2},
        {{MakeTechnique("other", 1), MakeTechnique("low", 2)}, 1, 1},
    };
    for (const auto& c : cases) {
        const TArray<DrvPass> passes = Read(WriteChunk({}, PROGRAMS, c.techniques), {.detail = c.detail});
        EXPECT_EQ(passes.IsEmpty() ? 0 : passes[0].vertexFlags, c.chosen) << "detail " << c.detail;
    }
    // Versions that the machine lacks don't count.
    const ByteArray chunk =
        WriteChunk({}, PROGRAMS, {{"high", {{.vertexFlags = 1}}, 0x300, 0x300}, MakeTechnique("low", 2)});
    EXPECT_EQ(Read(chunk, {.pixelVersion = 0x200, .vertexVersion = 0x200})[0].vertexFlags, 2u);
}

TEST(DrvCompiledPass, RefusesDamagedChunks) {
    const ByteArray good = WriteChunk(
        TEXTURES, PROGRAMS,
        {{"high", {{.states = {0, 0}, .textures = {0, 1}, .coords = {0, 1}, .transforms = {~0u, ~0u}}}}});
    const DrvCompiledWishes wishes{.registerConstant = [](std::string_view, uint32_t) { return 0; }};

    for (size_t size = 0; size < good.Count(); ++size) {
        EXPECT_FALSE(DrvReadCompiledPasses(std::span(good).first(size), wishes)) << size;
    }
    // Nothing may happen beyond a failure, whatever a word says.
    for (size_t at = 0; at + 4 <= good.Count(); at += 4) {
        for (const uint32_t word : {0u, 8u, 0x7FFFFFFFu, 0x80000000u, 0xFFFFFFFFu}) {
            ByteArray bad = good;
            std::memcpy(bad.data() + at, &word, sizeof(word));
            (void)DrvReadCompiledPasses(bad, wishes);
        }
    }
    // Registers that no program has, and one constant in many places.
    const TArray<TArray<ShaderConstantName>> badConstants = {
        {{"a", 255, 2}}, {{"a", 0, 0xFFFF}}, {{"grWorld", 0, 4}, {"grWorld", 4, 4}}};
    for (const auto& constants : badConstants)
        EXPECT_FALSE(DrvReadCompiledPasses(
            WriteChunk({}, {{{0xFFFF0101, 0xFFFF}, constants}}, {{"high", {{}}}}), wishes));
    // A pixel program where a vertex program must be, and a state that doesn't exist.
    EXPECT_FALSE(DrvReadCompiledPasses(WriteChunk({}, PROGRAMS, {{"high", {{.vertexProgram = 0}}}}), wishes));
    EXPECT_FALSE(
        DrvReadCompiledPasses(WriteChunk({}, PROGRAMS, {{"high", {{.states = {1, 0, 0}}}}}), wishes));
}
