// Model effects, and the material files of models, which need a variant for each effect.
#include "Base/Rtl/Math.h"
#include "Engine/Gr/Shader/MaterialWriter.h"
#include "Engine/Gr/Shader/ShaderVertex.h"
#include "Engine/Model/Recipe/ModelEffects.h"
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Model/Heat.h"
#include "Sandbox/Content/Model/HmetWrite.h"
#include "Sandbox/Content/Model/ModelFiles.h"
#include "Sandbox/Content/Model/Sprout.h"
#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/TextureFile.h"

namespace {

constexpr PaintColor AFFLICTED = {0.3f, 0.62f, 0.12f}, SELECTED = {0.85f, 0.72f, 0.42f},
                     HIT = {0.36f, 0.15f, 0.09f};

// Makes a sphere map from a function that returns the colour for each direction of a surface's normal in view
// space.
template <class Function>
ByteArray MakeSphereMap(Function&& colorFacing) {
    CCanvas canvas({64, 64});
    canvas.Fill([&](Coord2f at) { return PaintTexel{colorFacing(at * 2 - Coord2f{1, 1})}; });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_ARGB8888);
}

float Rim(Coord2f facing) { return 0.12f + 0.88f * PaintStep(0.55f, 1.05f, MathLength(facing)); }
// Thin, since players look at their targets all the time.
float GoldenRim(Coord2f facing) { return 0.07f + 0.6f * PaintStep(0.8f, 1.02f, MathLength(facing)); }
// Faint, since a team's colour would otherwise tint skin and hair.
float TeamRim(Coord2f facing) { return 0.4f * PaintStep(0.82f, 1.02f, MathLength(facing)); }

PaintColor PaintHighlight(Coord2f facing) {
    const float sun = PaintStep(0.5f, 0.05f, MathLength(facing - Coord2f{-0.35f, -0.4f}));
    return PAINT_LIGHT * (0.6f * sun * sun) + PAINT_STEEL * (0.25f * PaintStep(0.7f, 1, MathLength(facing)));
}

PaintColor PaintMiasma(Coord2f facing) {
    return AFFLICTED *
           (Rim(facing) * 0.7f + 0.45f * PaintStep(0.45f, 0.75f, NoiseLayered(facing * 0.5f, {5, 5}, 1, 3)));
}

// A material file contains the part of a pixel program that leaves its colour in r0. The inputs are the
// texture coordinates in t0, the normal in view space in r2, half the light in v0, and the constants from c4
// on. The two following files are variants with the same text.
struct MaterialFile {
    FileId fileId;
    const char* name;
    uint8_t textureCount, constantCount;
    const char *declarations, *program;
};
constexpr MaterialFile MATERIAL_FILES[] = {
    {MODEL_FILE_LUSTRE, "Lustre", 2, 1, "constant mdlGlow c4\ndef c5, 0.5, -0.5, 0, 0\n", R"(
        texld r0, t0, s0
        mad r1, r2, c5, c5.x
        texld r1, r1, s1
        add r1, r1, c4
        mul r0.rgb, r0, v0
        add r0.rgb, r0, r0
        mad r0.rgb, r1, r0.a, r0
    )"},
};
enum EVariant : uint32_t { PLAIN, FADING, AFFECTED, VARIANTS };
constexpr const char* VARIANT_NAMES[VARIANTS] = {"", "Fading", "Affected"};

std::string WriteProgram(const MaterialFile& file, EVariant variant) {
    std::string text = "ps_2_0\ndef c0, 1, 0, 0, 0\nconstant grModelColor c1\n";
    if (variant == AFFECTED) text += "constant mdlEffectRim c2\nconstant mdlEffectFill c3\n";
    text += file.declarations + std::string("dcl v0\ndcl t0.xy\ndcl t1.xyz\n");
    for (uint32_t i = 0; i < file.textureCount; ++i) text += StrPrintf("dcl_2d s%u\n", i);
    text += std::string("mov r2, c0\nnrm r2.xyz, t1\n") + file.program;
    // The fourth component of the rim is the weight of the model's colour.
    if (variant == AFFECTED)
        text += R"(
        mad r3.x, -r2.z, r2.z, c0.x
        mul r3.x, r3.x, r3.x
        mov r4, c2
        mad r4.rgb, c1, r4.a, r4
        mad r0.rgb, r4, r3.x, r0
        add r0.rgb, r0, c3
    )";
    return text + (variant == FADING ? "mov r0.a, c1.a\n" : "mov r0.a, c0.x\n") + "mov oC0, r0";
}

ByteArray MakeMaterial(const MaterialFile& file, EVariant variant) {
    MaterialDesc desc = {.textureCount = file.textureCount,
                         .texArrayRange = 1,
                         .sortCode = MATERIAL_SORT_OPAQUE,
                         .bits = MATERIAL_BIT_LIT | MATERIAL_BIT_NORMALS | MATERIAL_BIT_MODEL_COLOR};
    MaterialPass pass = {.coords = {0, SHADER_TEXGEN_NORMAL | SHADER_TEXGEN_VIEW | SHADER_TEXGEN_OUT_XYZ},
                         .transforms = {MATERIAL_NO_TRANSFORM, MATERIAL_NO_TRANSFORM},
                         .vertexFlags = SHADER_VERTEX_DIFFUSE,
                         .flags = MATERIAL_PASS_CULL_BACK};
    if (variant == FADING) {
        desc.sortCode = MATERIAL_SORT_TRANSLUCENT;
        desc.bits |= MATERIAL_BIT_TRANSLUCENT | MATERIAL_BIT_ORDERED;
        pass.states = MaterialBlendByAlpha();
    }
    TArray<MaterialTexture> textures;
    for (uint8_t i = 0; i < file.textureCount; ++i)
        pass.textures.Add(static_cast<uint32_t>(textures.Add(MaterialSmoothTexture(i))));
    return MaterialWrite(desc, {std::move(textures),
                                {*ShaderAssemble(WriteProgram(file, variant))},
                                {{.name = "low", .passes = {std::move(pass)}, .pixelVersion = 0x200}}});
}

// The replacement keeps the material's textures and its animated constants.
TArray<HmetReplacement> ReplaceAll(EVariant variant, const TArray<HmetConstant>& constants = {}) {
    TArray<HmetReplacement> replacements;
    for (const MaterialFile& file : MATERIAL_FILES) {
        HmetReplacement replacement = {file.fileId + variant, {}, constants};
        for (uint32_t i = 0; i < file.textureCount; ++i) replacement.textures.Add({HMET_TEXTURE_OWN, i});
        for (uint32_t i = 0; i < file.constantCount; ++i) replacement.animatedConstants.Add(i);
        replacements.Add(std::move(replacement));
    }
    replacements.Add({MODEL_FILE_HEAT, {{HMET_TEXTURE_OWN, 0}}, {}});
    return replacements;
}

enum ETexture : uint32_t { TEXTURE_RIM, TEXTURE_GOLDEN_RIM, TEXTURE_MIASMA };

HmetLayer Sheen(ETexture texture, uint32_t flags = 0) {
    return {{HMET_TEXTURE_FILE, texture},
            GR_TEXOP_ADD,
            flags | GR_TEXFLAG_TRANSFORM | GR_TEXFLAG_CLAMP,
            GR_TEXARRAY_NORMAL};
}

// The effects by themselves, the largest first. A combination adds them up.
HmetEffect Combine(uint32_t choice) {
    const struct {
        EModelEffect id;
        uint32_t flags;
        HmetLayer layer;
        PaintColor rim, fill;
    } effects[] = {
        {MODEL_EFFECT_COLORED,
         HMET_EFFECT_COLOR | HMET_EFFECT_PROJECTION,
         Sheen(TEXTURE_RIM, GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_CONSTANT_COLOR),
         {},
         {}},
        {MODEL_EFFECT_HIT, 0, {{HMET_TEXTURE_COLOR, 0}, GR_TEXOP_ADD, 0, 0}, {}, HIT},
        {MODEL_EFFECT_SELECTED, HMET_EFFECT_PROJECTION, Sheen(TEXTURE_GOLDEN_RIM), SELECTED * 0.8f,
         SELECTED * 0.12f},
        {MODEL_EFFECT_AFFLICTED, HMET_EFFECT_PROJECTION, Sheen(TEXTURE_MIASMA), AFFLICTED * 0.7f,
         AFFLICTED * 0.25f},
    };
    HmetEffect all = {};
    PaintColor rim{}, fill{};
    for (size_t i = 0; i < std::size(effects); ++i) {
        if (!(choice >> i & 1)) continue;
        all.key |= effects[i].id << 8 * all.layers.Add(effects[i].layer);
        all.flags |= effects[i].flags;
        rim += effects[i].rim;
        fill += effects[i].fill;
    }
    const float takesColor = all.flags & HMET_EFFECT_COLOR ? 1 : 0;
    all.replacements = ReplaceAll(AFFECTED, {{"mdlEffectRim", {rim.x, rim.y, rim.z, takesColor}},
                                             {"mdlEffectFill", {fill.x, fill.y, fill.z, 0}}});
    return all;
}

ByteArray MakeEffects() {
    constexpr uint32_t COMBINATIONS = 1 << 4;
    HmetFile file = {.effects = {{MODEL_EFFECT_KEY_FADE, 0, {}, ReplaceAll(FADING)},
                                 {MODEL_EFFECT_KEY_ALPHA_PASS, 0, {}, ReplaceAll(PLAIN)}},
                     .textures = {MODEL_FILE_RIM, MODEL_FILE_GOLDEN_RIM, MODEL_FILE_MIASMA},
                     .colors = {PaintPackColor(HIT)}};
    for (const MaterialFile& material : MATERIAL_FILES) file.materials.Add(material.fileId);
    file.materials.Add(MODEL_FILE_HEAT);
    for (uint32_t choice = 1; choice < COMBINATIONS; ++choice) file.effects.Add(Combine(choice));
    std::ranges::sort(file.effects, {}, &HmetEffect::key);
    return HmetWrite(file);
}

}  // namespace

void ModelListFiles(CCatalog& catalog) {
    catalog.Add(MODEL_FILE_EFFECTS, "Model/Effects", MakeEffects, CATALOG_AT_START);
    catalog.Add(MODEL_FILE_HIGHLIGHT, "Model/Highlight", [] { return MakeSphereMap(PaintHighlight); });
    catalog.Add(MODEL_FILE_RIM, "Model/Rim",
                [] { return MakeSphereMap([](Coord2f at) { return PAINT_WHITE * TeamRim(at); }); });
    catalog.Add(MODEL_FILE_GOLDEN_RIM, "Model/GoldenRim",
                [] { return MakeSphereMap([](Coord2f at) { return SELECTED * GoldenRim(at); }); });
    catalog.Add(MODEL_FILE_MIASMA, "Model/Miasma", [] { return MakeSphereMap(PaintMiasma); });
    for (const MaterialFile& file : MATERIAL_FILES)
        for (const EVariant variant : {PLAIN, FADING, AFFECTED})
            catalog.Add(file.fileId + variant, StrPrintf("Model/%s%s", file.name, VARIANT_NAMES[variant]),
                        [=] { return MakeMaterial(file, variant); });
    catalog.Add(MODEL_FILE_HEAT, "Model/Heat", HeatMakeMaterial);
    SproutListFiles(catalog);
}
