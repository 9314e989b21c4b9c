#include "Engine/Map/Water/WaterMaterials.h"

#include "Engine/Gr/Shader/MaterialWriter.h"
#include "Engine/Gr/Shader/ShaderVertex.h"

namespace {

constexpr uint32_t SORT_ORDER = 5;

constexpr char PROGRAM[] = R"(ps_2_0
    constant waterAbsorption c0
    constant waterPattern c1
    constant waterFresnel c2
    constant waterSpecularColor c3
    constant waterSun c4
    constant waterDistortion c5
    constant grCameraPosition c6
    def c7, 0, 1, 2, 0.5
    def c8, 3, -3, 0.16, 0.55       // the second ripples' scale, the steepest slope, the reach of Fresnel's curve
    def c9, 0.06, 0.8, 0.25, 1.6    // the least bending, the most that is mirrored, the bending along u and v
    def c10, 0, 0, -1, 0.004
    dcl t0.xy                       // ripples
    dcl t1.xyz                      // mirror
    dcl t2.xyz                      // position
    dcl t3.xy                       // pattern
    dcl_2d s0
    dcl_2d s1
    dcl_2d s2
    dcl_2d s3
    dcl_2d s4

    // Two fields of ripples run across each other. r0 is their slope, r1 the normal, r2 the way to the eye.
    texld r0, t0, s0
    mul r1.xy, t3.yxzw, c8
    texld r1, r1, s0
    add r0.x, r0.x, -r1.y
    add r0.y, r0.y, r1.x
    mov r1, c10
    mul r1.xy, r0, c8.z
    nrm r3.xyz, r1
    add r4.xyz, c6, -t2
    nrm r2.xyz, r4
    dp3_sat r3.w, r3, r2

    // r4 is what is mirrored. It wavers less in a flat view, so that far things keep their feet.
    rcp r4.w, t1.z
    mul r4.xy, t1, r4.w
    mad_sat r5.x, -r2.z, c8.x, c9.x
    mul r5.x, r5.x, c5.x
    mul r5.xy, r5.x, c9.zwzw
    mad r4.xy, r0, r5, r4
    texld r4, r4, s1
    mul r5, r3.w, c8.w
    texld r5, r5, s2
    mul r5.x, r5.a, c2.x
    add_sat r5.x, r5.x, r5.x
    mul r5.x, r5.x, c9.y

    // r6 gathers the layers, multiplied by their alpha: the water itself, the mirror, the pattern.
    mul r7.rgb, c0, c0.a
    mov r7.a, c0.a
    mov r4.a, c7.y
    lrp r8, r5.x, r4, r7
    mul r7.xy, r0, c9.x
    mad r7.xy, r7, c9.z, t3
    texld r7, r7, s3
    mul r7, r7, c1
    mov r5.y, r7.a
    mov r7.a, c7.y
    lrp r6, r5.y, r7, r8

    // The sun glitters where a ripple throws the view at it.
    add r5.z, r3.w, r3.w
    mad r7.xyz, r3, r5.z, -r2
    add r7.xyz, r7, -c4
    dp3 r7.x, r7, r7
    add r7.x, r7.x, c10.w
    rsq r7.x, r7.x
    rcp r7.x, r7.x
    mad r7.x, r7.x, c4.w, c7.w
    mov r7.y, c7.w
    texld r7, r7, s4
    mul r7.rgb, r7.x, c3
    add r6.rgb, r6, r7
    add_sat r6.a, r6.a, r7.g

    max r6.a, r6.a, c10.w
    rcp r5.x, r6.a
    mul_sat r6.rgb, r6, r5.x
    mov oC0, r6
)";

ByteArray WriteFile() {
    enum : int32_t { PERTURBATION, REFLECTION, FRESNEL, PATTERN, SPECULAR, TEXTURES };
    constexpr uint32_t position = SHADER_TEXGEN_POSITION | SHADER_TEXGEN_OUT_XYZ;
    constexpr uint32_t transformed = position | SHADER_TEXGEN_VIEW | SHADER_TEXGEN_MATRIX_3D;
    const MaterialPass pass = {
        .states = MaterialBlendByAlpha(),
        .textures = {PERTURBATION, REFLECTION, FRESNEL, PATTERN, SPECULAR},
        .coords = {transformed, transformed, position | SHADER_TEXGEN_WORLD, transformed},
        .transforms = {WATER_SLOT_RIPPLES, WATER_SLOT_REFLECTION, MATERIAL_NO_TRANSFORM, WATER_SLOT_PATTERN},
        .flags = MATERIAL_PASS_CULL_BACK};
    return MaterialWrite({.textureCount = TEXTURES,
                          .texTransformRange = WATER_SLOTS,
                          .sortCode = MATERIAL_SORT_WATER,
                          .bits = MATERIAL_BIT_TRANSLUCENT},
                         {.textures = {MaterialSmoothTexture(PERTURBATION),
                                       MaterialClampedTexture(REFLECTION), MaterialClampedTexture(FRESNEL),
                                       MaterialSmoothTexture(PATTERN), MaterialClampedTexture(SPECULAR)},
                          .programs = {*ShaderAssemble(PROGRAM)},
                          .techniques = {{.name = "low", .passes = {pass}, .pixelVersion = 0x200}}});
}

HGrMaterial MakeWithProgram(const WaterTextures& textures) {
    static const ByteArray s_file = WriteFile();
    return GrMaterialCreateFromData(
        s_file,
        std::array{textures.perturbation, textures.reflection, textures.fresnel, textures.pattern,
                   textures.specular},
        std::array<uint32_t, WATER_SLOTS>{WATER_SLOT_PATTERN, WATER_SLOT_REFLECTION, WATER_SLOT_RIPPLES});
}

// Stages. The constant colour is the pattern's.

constexpr uint32_t TEXTURE = DDI_ARG_TEXTURE_COLOR | DDI_ARG_TEXTURE_ALPHA;
constexpr uint32_t FADED = DDI_ARG_TEXTURE_COLOR | DDI_ARG_CONSTANT_ALPHA;

GrPassStage Stage(const HGrTexture& texture, uint32_t args, EGrTexOp colorOp, EGrTexOp alphaOp,
                  EWaterSlot slot) {
    const uint32_t flags = slot == WATER_SLOT_REFLECTION ? GR_TEXFLAG_PROJECTED | GR_TEXFLAG_CLAMP : 0;
    return {texture, args, colorOp, alphaOp, GR_TEXFLAG_TRANSFORM | flags, GR_TEXARRAY_POSITION, slot};
}

GrPass MirrorPass(const WaterTextures& textures) {
    return {GR_TEXOP_BLEND,
            {Stage(textures.reflection, FADED, GR_TEXOP_LOAD, GR_TEXOP_LOAD, WATER_SLOT_REFLECTION),
             {textures.absorption, TEXTURE, GR_TEXOP_MODULATE, GR_TEXOP_LOAD, 0, GR_TEXARRAY_NORMAL}}};
}

HGrMaterial MakeMirror(const WaterTextures& textures, const HGrTexture& noise) {
    const GrPass pattern = {GR_TEXOP_BLEND,
                            {Stage(textures.pattern, FADED | DDI_ARG_BELOW_CONSTANT_COLOR, GR_TEXOP_MODULATE,
                                   GR_TEXOP_LOAD, WATER_SLOT_PATTERN),
                             Stage(noise, FADED, GR_TEXOP_MODULATE_2X, GR_TEXOP_LOAD, WATER_SLOT_RIPPLES)}};
    return GrMaterialCreatePasses(std::array{MirrorPass(textures), pattern}, 0, SORT_ORDER);
}

HGrMaterial MakeRippled(const WaterTextures& textures) {
    constexpr uint32_t tinted = TEXTURE | DDI_ARG_BELOW_CONSTANT_COLOR | DDI_ARG_BELOW_CONSTANT_ALPHA;
    std::array passes = {
        MirrorPass(textures),
        GrPass{GR_TEXOP_BLEND,
               {Stage(textures.pattern, tinted, GR_TEXOP_MODULATE, GR_TEXOP_MODULATE, WATER_SLOT_PATTERN)}}};
    for (GrPass& pass : passes)
        pass.stages.Insert(0, Stage(textures.perturbation, DDI_ARG_TEXTURE_COLOR, GR_TEXOP_BUMP,
                                    GR_TEXOP_KEEP, WATER_SLOT_RIPPLES));
    return GrMaterialCreatePasses(passes, 0, SORT_ORDER);
}

}  // namespace

TArray<HGrMaterial> WaterMakeMaterials(EWaterTechnique technique, const WaterTextures& textures) {
    switch (technique) {
        case WATER_FLAT:
            return {GrMaterialCreate(
                {{textures.pattern, GR_TEXOP_BLEND_INVERSE, GR_TEXFLAG_FADED | GR_TEXFLAG_TRANSFORM,
                  GR_TEXARRAY_POSITION, WATER_SLOT_PATTERN}},
                0, SORT_ORDER)};
        case WATER_MIRROR: {
            TArray<HGrMaterial> materials;
            for (const HGrTexture& noise : textures.noise) materials.Add(MakeMirror(textures, noise));
            return materials;
        }
        case WATER_RIPPLED: return {MakeRippled(textures)};
        default: return {MakeWithProgram(textures)};
    }
}
