#include "Engine/Model/Recipe/ModelBuiltIn.h"

#include <array>

#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Shader/MaterialWriter.h"
#include "Engine/Gr/Shader/ShaderVertex.h"
#include "Engine/Model/Recipe/ModelRecipe.h"

namespace {

constexpr uint32_t WHITE = 0xFFFFFFFF;
constexpr uint32_t TEXTURE_COLORS[MODEL_BUILT_IN_TEXTURES] = {0, 0xFF300000, WHITE};

constexpr struct {
    uint32_t color;
    EGrTexOp op = GR_TEXOP_LOAD;
    uint32_t texFlags = 0;
    uint32_t flags = GR_MATERIAL_DISABLE_CULLING;
} MATERIALS[MODEL_BUILT_IN_MATERIALS] = {
    {0xFFFF0000},
    {0xFF00FF00},
    {WHITE},
    {WHITE, GR_TEXOP_LOAD, GR_TEXFLAG_WIREFRAME},
    {WHITE, GR_TEXOP_LOAD, GR_TEXFLAG_WIREFRAME | GR_TEXFLAG_LIT | GR_TEXFLAG_DIFFUSE_ALPHA},
    {0x60FF0000, GR_TEXOP_BLEND},
    {0x6000FF00, GR_TEXOP_BLEND},
    {0x600000FF, GR_TEXOP_BLEND},
    {WHITE, GR_TEXOP_BLEND, GR_TEXFLAG_TINTED, 0},
};

HGrMaterialProgram MakeGlowProgram() {
    const ShaderAssembly program = *ShaderAssemble(R"(ps_1_1
        tex t0
        tex t1
        mov_sat r1, t1_bx2.a
        mul r0, t1, v0
        mad r0.rgb, t0, r1, r0
        mov_x2_sat r1.a, t1.a
        mul r0.a, r1.a, c0.a)");
    const std::string constants[] = {"grConstColor", "mdlGlowExtrude", "grCamera",     "mdlGlowAnim",
                                     "mdlGlowColor", "grZhot",         "grViewProjT0", "grViewProjT1",
                                     "grViewProjT2", "grViewProjT3",   "grOne",        "grHalf"};
    return GrMaterialProgramCreate(GR_PROGRAM_PIXEL, std::as_bytes(std::span(program.tokens)), constants);
}

struct BuiltIns {
    std::array<HGrTexture, MODEL_BUILT_IN_TEXTURES> textures;
    std::array<HGrMaterial, MODEL_BUILT_IN_MATERIALS> materials;
    HGrMaterialProgram glowProgram;
};
// Never destroyed by itself, since the graphics core may be gone by then.
BuiltIns* s_builtIns;

const BuiltIns& GetBuiltIns() {
    if (s_builtIns) return *s_builtIns;
    s_builtIns = new BuiltIns{.textures = {}, .materials = {}, .glowProgram = MakeGlowProgram()};
    std::ranges::transform(TEXTURE_COLORS, s_builtIns->textures.begin(),
                           [](uint32_t color) { return GrBuildColorTexture(color); });
    std::ranges::transform(MATERIALS, s_builtIns->materials.begin(), [](const auto& desc) {
        const GrLayer layer = {GrBuildColorTexture(desc.color), desc.op, desc.texFlags};
        return IModelMtlCreateLayers({&layer, 1}, desc.flags, GR_SORT_DEFAULT);
    });
    return *s_builtIns;
}

ByteArray MakeGlowFile(bool isBlended, bool isDoubled, uint8_t textureCount) {
    const bool hasThird = textureCount > 2;
    std::string text = "ps_1_1\nconstant grModelColor c0\ndef c1, 1, 1, 1, 1\ntex t0\ntex t1\n";
    if (hasThird) text += "tex t2\n";
    text += isDoubled ? "mul_x2 r0, t0, v0\n" : "mul r0, t0, v0\n";
    text += "mov_sat r1, t0_bx2.a\nmad r0.rgb, t1, r1, r0\n";
    if (hasThird) text += "mul_x2 r0.rgb, r0, t2\n";
    text += isBlended ? "mov_x2_sat r1.a, t0.a\nmul r0.a, r1.a, c0.a" : "mov r0.a, c1.a";

    MaterialDesc desc = {.textureCount = textureCount,
                         .texArrayRange = 1,
                         .sortCode = MATERIAL_SORT_OPAQUE,
                         .bits = MATERIAL_BIT_LIT};
    MaterialPass pass = {.vertexFlags = SHADER_VERTEX_DIFFUSE, .flags = MATERIAL_PASS_CULL_BACK};
    if (isBlended) {
        desc.sortCode = MATERIAL_SORT_TRANSLUCENT;
        desc.bits |= MATERIAL_BIT_MODEL_COLOR | MATERIAL_BIT_TRANSLUCENT | MATERIAL_BIT_ORDERED;
        pass.states = MaterialBlendByAlpha();
    }
    MaterialShaders shaders = {.textures = {}, .programs = {*ShaderAssemble(text)}, .techniques = {}};
    for (uint8_t i = 0; i < textureCount; ++i) {
        shaders.textures.Add(MaterialSmoothTexture(i));
        pass.textures.Add(i);
        pass.coords.Add(0);
        pass.transforms.Add(MATERIAL_NO_TRANSFORM);
    }
    shaders.techniques.Add({.passes = {std::move(pass)}});
    return MaterialWrite(desc, shaders);
}

}  // namespace

const HGrTexture& ModelGetBuiltIn(EModelBuiltInTexture texture) { return GetBuiltIns().textures[texture]; }
const HGrMaterial& ModelGetBuiltIn(EModelBuiltInMaterial material) {
    return GetBuiltIns().materials[material];
}
const HGrMaterialProgram& ModelGetGlowProgram() { return GetBuiltIns().glowProgram; }

std::span<const std::byte> ModelGetGlowFile(EModelGlowFile file) {
    static const ByteArray files[MODEL_GLOW_FILES] = {
        MakeGlowFile(false, false, 2), MakeGlowFile(false, true, 2), MakeGlowFile(true, false, 2),
        MakeGlowFile(true, true, 2), MakeGlowFile(true, true, 3)};
    return files[file];
}

void ModelReleaseBuiltIns() { delete std::exchange(s_builtIns, nullptr); }
