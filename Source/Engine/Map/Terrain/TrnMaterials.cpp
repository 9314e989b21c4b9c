#include "Engine/Map/Terrain/TrnMaterials.h"

#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Engine/Gr/Shader/MaterialWriter.h"
#include "Engine/Gr/Shader/ShaderVertex.h"

namespace {

// The programs are put together from pieces, which leave the colour in r0. In them # stands for the number of
// the light map's sampler and coordinates, which come after the colour's, and #1 to #3 for the ones after it.

constexpr char CONSTANTS[] = R"(ps_2_0
    constant lightAmbient c0
    constant lightDiffusePlusAmbient c1
    def c2, 0, 1, 2, 0.6
    dcl t0.xy
    dcl_2d s0
    dcl t#.xy
    dcl_2d s#
)";
constexpr char LAYER_INPUTS[] = R"(
    dcl t1.xy
    dcl t2.xy
    dcl_2d s1
    dcl_2d s2
)";
// The position, the normal and the way to the eye.
constexpr char SHINE_INPUTS[] = R"(
    constant trnShinyScale c3
    constant trnShinyStrength c4
    constant trnShinyHeight c5
    constant trnNScale c6
    constant trnShinyStep c7
    def c8, 0.06, 0.8, -0.45, -1
    def c9, -3, 1.6, 0, 0
    dcl t#1.xyz
    dcl t#2.xyz
    dcl t#3.xyz
    dcl_cube s#1
)";
constexpr char RIPPLE_INPUTS[] = "dcl_2d s#2\n";

constexpr char BASE[] = R"(
    texld r0, t0, s0
    texld r1, t#, s#
)";
constexpr char LAYERS[] = R"(
    texld r2, t1, s1
    texld r3, t2, s2
    lrp r4.rgb, r2.a, r2, r0
    lrp r0.rgb, r3.a, r3, r4
)";
constexpr char GREY[] = "mov r0.rgb, c2.w\n";
// The light map's colour tints the shade.
constexpr char LIGHT[] = R"(
    add r2.rgb, r1, c0
    lrp r3.rgb, r1.a, r2, c1
    mul r0.rgb, r0, r3
)";
constexpr char DOUBLE[] = "add r0.rgb, r0, r0\n";
constexpr char OVERLAY[] = "mad r0.rgb, r0, c2.w, r1\n";

constexpr char NORMAL[] = "mov r2.xyz, t#2\n";
constexpr char RIPPLES[] = R"(
    mul r3.xy, t#1, c3
    texld r3, r3, s#2
    mad r3.xy, r3, c2.z, c8.w
    mad r2.xy, r3, c6.x, r2
)";
// Below the shine's height the ground is darker, and mirrors: the more, the flatter the view. It dries
// toward that height.
constexpr char SHINE[] = R"(
    nrm r3.xyz, r2
    nrm r4.xyz, t#3
    dp3_sat r5.x, r3, r4
    add r5.y, r5.x, r5.x
    mad r3.xyz, r3, r5.y, -r4
    texld r3, r3, s#1
    mul r6.x, t#1.z, c5.x
    mad_sat r6.z, r6.x, c9.x, c9.y
    add r6.x, r6.x, c7.x
    mul_sat r6.x, r6.x, c7.y
    mad r6.y, r6.x, c7.z, c7.w
    mul r6.x, r6.x, r6.x
    mad r6.x, -r6.x, r6.y, c2.y
    mul r6.x, r6.x, r6.z
    mul r6.x, r6.x, c4.x
    mul r6.y, r6.x, c8.z
    mad r0.rgb, r0, r6.y, r0
    add r5.x, c2.y, -r5.x
    mul r5.x, r5.x, r5.x
    mul r5.x, r5.x, r5.x
    mad r5.x, r5.x, c8.y, c8.x
    mul_sat r5.x, r5.x, r6.x
    lrp r2.rgb, r5.x, r3, r0
    mov r0.rgb, r2
)";
constexpr char OUTPUT[] = R"(
    mov r0.a, c2.y
    mov oC0, r0
)";
constexpr char BLACK[] = R"(ps_2_0
    def c0, 0, 0, 0, 1
    mov oC0, c0
)";

constexpr uint32_t ANISOTROPY = 8;

bool IsShiny(ETrnLook look) { return look == TRN_LOOK_SHINY || look == TRN_LOOK_RIPPLED; }
uint32_t GetLightStage(const TrnMaterialKey& key) { return key.isHighDetail ? 3 : 1; }

ShaderAssembly Assemble(const TrnMaterialKey& key) {
    const bool isLit = key.look != TRN_LOOK_OVERLAY && key.look != TRN_LOOK_WIREFRAME;
    const bool isShiny = IsShiny(key.look), isRippled = key.look == TRN_LOOK_RIPPLED;
    const std::pair<bool, const char*> pieces[] = {
        {true, CONSTANTS},
        {key.isHighDetail, LAYER_INPUTS},
        {isShiny, SHINE_INPUTS},
        {isRippled, RIPPLE_INPUTS},
        {true, BASE},
        {key.isHighDetail, LAYERS},
        {key.look == TRN_LOOK_LIGHT, GREY},
        {isLit, LIGHT},
        {isLit && key.isDoubled, DOUBLE},
        {key.look == TRN_LOOK_OVERLAY, OVERLAY},
        {isShiny, NORMAL},
        {isRippled, RIPPLES},
        {isShiny, SHINE},
        {true, OUTPUT},
    };
    std::string text;
    for (const auto& [isUsed, piece] : pieces)
        if (isUsed) text += piece;
    for (size_t at; (at = text.find('#')) != text.npos;) {
        const uint32_t offset = std::isdigit(text[at + 1]) ? text[at + 1] - '0' : 0;
        text.replace(at, offset ? 2 : 1, std::to_string(GetLightStage(key) + offset));
    }
    return *ShaderAssemble(text);
}

ByteArray WriteFile(const TrnMaterialKey& key) {
    enum { COLOR, LIGHT_MAP, CUBE, NORMALS };
    const uint32_t anisotropy = key.isAnisotropic ? ANISOTROPY : 1;
    MaterialDesc desc = {.textureCount = 2, .texArrayRange = 1, .sortCode = MATERIAL_SORT_OPAQUE};
    MaterialShaders shaders = {.textures = {MaterialClampedTexture(COLOR, anisotropy),
                                            MaterialClampedTexture(LIGHT_MAP, anisotropy)},
                               .programs = {Assemble(key)},
                               .techniques = {}};
    MaterialPass pass = {.textures = {COLOR, LIGHT_MAP}, .coords = {0, 0}, .flags = MATERIAL_PASS_CULL_BACK};
    if (key.isHighDetail) {
        desc.texArrayRange = 4;
        pass.textures = {COLOR, COLOR, COLOR, LIGHT_MAP};
        pass.coords = {0, 1, 2, 3};
    }
    if (IsShiny(key.look)) {
        desc.bits |= MATERIAL_BIT_NORMALS;
        desc.cubeMask = 1 << CUBE;
        shaders.textures.Add(MaterialClampedTexture(CUBE, anisotropy));
        pass.textures.Add(desc.textureCount++);
        for (const uint32_t vector : {SHADER_TEXGEN_POSITION, SHADER_TEXGEN_NORMAL, SHADER_TEXGEN_EYE})
            pass.coords.Add(vector | SHADER_TEXGEN_WORLD | SHADER_TEXGEN_OUT_XYZ);
    }
    if (key.look == TRN_LOOK_RIPPLED) {
        shaders.textures.Add(MaterialSmoothTexture(NORMALS, anisotropy));
        pass.textures.Add(desc.textureCount++);
    }
    while (pass.transforms.Count() < pass.coords.Count()) pass.transforms.Add(MATERIAL_NO_TRANSFORM);
    if (key.look == TRN_LOOK_OVERLAY) {
        desc.texTransformRange = 1;
        pass.coords.Top() |= SHADER_TEXGEN_MATRIX_2D;
        pass.transforms.Top() = 0;
    }

    MaterialTechnique technique = {.name = "low", .passes = {pass}, .pixelVersion = 0x200};
    if (key.look == TRN_LOOK_WIREFRAME) {
        desc.bits |= MATERIAL_BIT_WIREFRAME;
        technique.passes.Add(
            {.states = MaterialWireframe(),
             .pixelProgram = static_cast<uint32_t>(shaders.programs.Add(*ShaderAssemble(BLACK))),
             .flags = MATERIAL_PASS_CULL_BACK | MATERIAL_PASS_DEPTH_LESS_EQUAL});
    }
    shaders.techniques = {technique};
    return MaterialWrite(desc, shaders);
}

// When no program runs, the lights shine on the colour, and nothing on the ground lies in shade.
HGrMaterial CreateWithoutPrograms(const TrnMaterialKey& key, const HGrTexture& color) {
    const uint32_t flags = GR_TEXFLAG_CLAMP | GR_TEXFLAG_DIFFUSE_COLOR |
                           (key.isDoubled ? GR_TEXFLAG_MODULATE_2X_ARG : GR_TEXFLAG_MODULATE_ARG) |
                           (key.isAnisotropic ? GR_TEXFLAG_ANISOTROPIC : 0u);
    TArray<GrLayer> layers = {{color, GR_TEXOP_LOAD, flags | GR_TEXFLAG_OPAQUE}};
    const int32_t colorLayers = GetLightStage(key);
    for (int32_t layer = 1; layer < colorLayers; ++layer) layers.Add({color, GR_TEXOP_BLEND, flags, layer});
    return GrMaterialCreate(layers);
}

HGrTexture CreateBlank(EGrFormat format) {
    CImage image(format, {8, 8}, 1);
    std::ranges::fill(image.GetBits(), std::byte{0});
    return GrTextureCreate(std::move(image), GR_TEXTURE_FULL_DETAIL);
}

}  // namespace

CTrnMaterials::Entry& CTrnMaterials::GetEntry(const TrnMaterialKey& key) {
    Entry& entry = m_entries[key];
    if (entry.file.IsEmpty()) entry.file = WriteFile(key);
    return entry;
}

HGrMaterial CTrnMaterials::Create(const TrnMaterialKey& key, const TrnMaterialTextures& textures) {
    if (!TrnCanRunPrograms()) return CreateWithoutPrograms(key, textures.color);
    const HGrTexture all[] = {textures.color, textures.light, textures.cube, textures.normals};
    const size_t count = 2 + IsShiny(key.look) + (key.look == TRN_LOOK_RIPPLED);
    const uint32_t texTransforms[] = {0};
    return GrMaterialCreateFromData(GetEntry(key).file, std::span(all, count),
                                    std::span(texTransforms, key.look == TRN_LOOK_OVERLAY));
}

HGrModel CTrnMaterials::Prepare(const TrnMaterialKey& key) {
    const HGrMaterial material = GetEntry(key).sample =
        Create(key, {CreateBlank(key.isHighDetail ? GR_FORMAT_DXT3 : GR_FORMAT_DXT1),
                     CreateBlank(GR_FORMAT_DXT5), GrBuildColorCubeTexture(0), CreateBlank(GR_FORMAT_DXT1)});
    if (GrDeviceIsCreated()) GrDeviceValidateMaterial(material);

    return GrBuildBlankModel(TrnGetFvf(key.isHighDetail), material);
}

HGrModel TrnCreateModel(std::span<const GrSubmodelDesc> submodels) {
    const HGrModel model = GrModelCreate(submodels);
    GrModelPlace(model, {});
    return model;
}

bool TrnCanRunPrograms() { return !GrDeviceIsCreated() || GrDeviceRunsPrograms(); }

void TrnTexSetShineConstants(const TrnShine& shine) {
    if (!GrDeviceIsCreated()) return;
    const auto set = [](const char* name, const Coord4f& value) {
        GrDeviceSetConstant(GrMaterialConstantGetId(name), value);
    };
    const auto all = [](float value) { return Coord4f{value, value, value, value}; };
    constexpr float tiny = 1e-3f;
    set("trnShinyScale", all(std::abs(shine.shineScale) < tiny ? 0 : 1 / shine.shineScale));
    set("trnShinyStrength", all(shine.shineStrength));
    set("trnShinyHeight",
        {-1 / (2 * (std::abs(shine.shineHeight) < tiny ? tiny : shine.shineHeight)), 0, 0, 0});
    set("trnNScale", {shine.normalScale, 0, 0, 0});
    set("trnConst0", {1, 0, 0, 0});
    set("trnShinyStep", {-0.472f, 17.857141f, -2, 3});
}
