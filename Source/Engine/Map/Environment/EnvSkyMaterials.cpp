#include "Engine/Map/Environment/EnvSkyMaterials.h"

#include "Engine/Gr/Shader/MaterialWriter.h"

namespace {

constexpr uint32_t FLAGS = GR_MATERIAL_NO_HAZE | GR_MATERIAL_DISABLE_CULLING | GR_MATERIAL_NO_DEPTH_WRITE;
constexpr uint32_t DOME_SORT_ORDER = 3;  // after all else that is opaque, which hides much of it
constexpr uint32_t SUN_SORT_ORDER = 4;

// Both programs leave in r5.x how clear of haze the sky is here.
constexpr char COMMON[] = R"(ps_2_0
    constant skyHazeScale c0
    constant skyBlendWeights0 c1
    constant skyBlendWeights1 c2
    constant grHazeColor c3
    def c4, 1, 2, 0, 0.004
    dcl t0.xy
    dcl_2d s0
    dcl_2d s1
    add r5.x, c4.x, -t0.y
    add_sat r5.x, r5.x, c0.y
    mul r5.x, r5.x, r5.x
    mul_sat r5.x, r5.x, c0.x
    add r5.y, c4.y, -r5.x
    mul r5.x, r5.x, r5.y
)";

// Where there is no ramp, the sky has the fog's colour.
constexpr char DOME[] = R"(
    constant skyCloudScroll1 c5
    dcl_2d s2
    dcl_2d s3
    add r4.xy, t0, c5
    texld r0, t0, s0
    texld r1, r4, s1
    lrp r2.rgb, r0.a, r0, c3
    lrp r3.rgb, r1.a, r1, r2
    mul r6.rgb, r3, c1.a
    texld r0, t0, s2
    texld r1, r4, s3
    lrp r2.rgb, r0.a, r0, c3
    lrp r3.rgb, r1.a, r1, r2
    mad r6.rgb, r3, c2.a, r6
    lrp r0.rgb, r5.x, r6, c3
    mov r0.a, c4.x
    mov oC0, r0
)";

constexpr char WISPS[] = R"(
    constant skyCloudScroll2 c5
    add r4.xy, t0, c5
    texld r0, r4, s0
    texld r1, r4, s1
    mul r0.a, r0.a, c1.a
    mul r1.a, r1.a, c2.a
    add r2.a, r0.a, r1.a
    max r3.x, r2.a, c4.w
    rcp r3.x, r3.x
    mul r3.x, r3.x, r1.a
    lrp r2.rgb, r3.x, r1, r0
    mul r2.a, r2.a, r5.x
    mov oC0, r2
)";

ByteArray WriteFile(const char* program, const MaterialDesc& desc, TArray<uint32_t> states) {
    MaterialShaders shaders = {
        .textures = {}, .programs = {*ShaderAssemble(std::string(COMMON) + program)}, .techniques = {}};
    MaterialPass pass = {.states = std::move(states), .coords = {0}, .transforms = {MATERIAL_NO_TRANSFORM}};
    for (uint32_t i = 0; i < desc.textureCount; ++i) {
        shaders.textures.Add(MaterialBandTexture(i));
        pass.textures.Add(i);
    }
    shaders.techniques = {{.name = "low", .passes = {pass}, .pixelVersion = 0x200}};
    return MaterialWrite(desc, shaders);
}

}  // namespace

HGrMaterial EnvSkyMakeDomeMaterial(const EnvSkyLayers& layers) {
    static const ByteArray s_file =
        WriteFile(DOME, {.textureCount = 4, .texArrayRange = 1, .sortCode = MATERIAL_SORT_BACKGROUND}, {});
    return GrMaterialCreateFromData(
        s_file, std::array{layers[0].ramp, layers[0].panorama, layers[1].ramp, layers[1].panorama}, {},
        FLAGS);
}

HGrMaterial EnvSkyMakeWispsMaterial(const EnvSkyLayers& layers) {
    // With the water, so that they pass before the sun.
    static const ByteArray s_file = WriteFile(WISPS,
                                              {.textureCount = 2,
                                               .texArrayRange = 1,
                                               .sortCode = MATERIAL_SORT_WATER,
                                               .bits = MATERIAL_BIT_TRANSLUCENT},
                                              MaterialBlendByAlpha());
    return GrMaterialCreateFromData(s_file, std::array{layers[0].wisps, layers[1].wisps}, {}, FLAGS);
}

HGrMaterial EnvSkyMakePlainMaterial(const EnvSkyLayers& layers) {
    constexpr uint32_t still = GR_TEXFLAG_CLAMP_V, turning = still | GR_TEXFLAG_TRANSFORM;
    return GrMaterialCreate({{layers[0].ramp, GR_TEXOP_LOAD, still},
                             {layers[0].panorama, GR_TEXOP_BLEND, turning},
                             {layers[1].ramp, GR_TEXOP_BLEND, still | GR_TEXFLAG_FADED},
                             {layers[1].panorama, GR_TEXOP_BLEND, turning | GR_TEXFLAG_FADED}},
                            FLAGS, DOME_SORT_ORDER);
}

HGrMaterial EnvSkyMakeSunMaterial(const HGrTexture& texture) {
    return GrMaterialCreate({{texture, GR_TEXOP_BLEND, GR_TEXFLAG_CLAMP}}, FLAGS, SUN_SORT_ORDER);
}
