#include "Engine/Map/Zones/ZnTufts.h"

#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Engine/Gr/Shader/MaterialWriter.h"
#include "Engine/Map/Zones/Data/ZnFormat.h"
#include "Engine/Map/Zones/ZnPack.h"
#include "Engine/Model/Model.h"

namespace {

// A vertex has its place on the sheet, in y how far it sways, and where its tuft stands.
constexpr EGrModelTexCoords TEX_COORDS[] = {GR_MODEL_TEXCOORDS_KEEP, GR_MODEL_TEXCOORDS_ZERO,
                                            GR_MODEL_TEXCOORDS_POSITION};
constexpr uint32_t BAKED_FVF = GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TEXCOORDS(std::size(TEX_COORDS));
constexpr float SWAY_DISTANCE = 16, SWAY_RADIANS_PER_UNIT = 0.2f;

constexpr char VERTEX_PROGRAM[] = R"(vs_1_1
    constant grWorldViewProj c0 4
    constant grWorldView c4 3
    constant grWorld c7 3
    constant grHazeParams c10
    constant grHazeHeight c11
    constant znAfs c12
    def c13, 0.000325520833, -0.000325520833, 0, 1
    def c14, 0.159154943, 0.25, 6.28318531, -3.14159265
    def c15, -2.5239851e-7, 2.4760900e-5, -1.3888397e-3, 4.1666642e-2
    def c16, -0.5, 1, 0, 0
    dcl_position v0
    dcl_texcoord0 v1
    dcl_texcoord1 v2
    dcl_texcoord2 v3
    mov r0, v0
    %s
    m4x4 oPos, r0, c0
    mul oT0.xy, v0, c13
    mov oT1.xy, v1
    dp4 r1.x, v0, c6
    dp4 r1.y, v0, c9
    mad r2.x, -r1.x, c10.z, c10.w
    mad r2.y, -r1.y, c11.z, c11.w
    mul r2.z, r1.x, c11.y
    add r2.z, c13.w, -r2.z
    min r2.x, r2.x, r2.y
    max oFog, r2.x, r2.z
)";
// A cosine series, for x and y at once.
constexpr char SWAY[] = R"(
    mad r1, v3, c12.y, c12.w
    mad r1, r1, c14.x, c14.y
    frc r2.xy, r1
    mad r1.xy, r2, c14.z, c14.w
    mul r1.xy, r1, r1
    mad r2.xy, r1, c15.x, c15.y
    mad r2.xy, r2, r1, c15.z
    mad r2.xy, r2, r1, c15.w
    mad r2.xy, r2, r1, c16.x
    mad r2.xy, r2, r1, c16.y
    mul r2.xy, r2, c12.x
    mad r0.xy, r2, v2.y, r0
)";
// The light is the terrain's, tint and all. Tufts aren't sorted, so they write their depth; the alpha is
// sharpened and its faint part cut off, or the soft rim of a near blade would hide those behind it.
constexpr char PIXEL_PROGRAM[] = R"(ps_2_0
    constant lightAmbient c0
    constant lightDiffusePlusAmbient c1
    constant grModelColor c2
    def c3, 2.5, -0.6, -0.1, %d
    dcl t0.xy
    dcl t1.xy
    dcl_2d s0
    dcl_2d s1
    texld r0, t1, s1
    texld r1, t0, s0
    mad_sat r0.a, r0.a, c3.x, c3.y
    add r2, r0.a, c3.z
    texkill r2
    add r2.rgb, r1, c0
    lrp r3.rgb, r1.a, r2, c1
    mul r0.rgb, r0, r3
    mul r0.rgb, r0, c3.w
    mul r0, r0, c2
    mov oC0, r0
)";

ByteArray WriteMaterial(bool sways, bool isDoubled) {
    enum { LIGHT_MAP, SHEET, TEXTURES };
    enum { PIXEL, VERTEX };
    return MaterialWrite({.textureCount = TEXTURES,
                          .texArrayRange = std::size(TEX_COORDS),
                          .sortCode = MATERIAL_SORT_TRANSLUCENT,
                          .bits = MATERIAL_BIT_MODEL_COLOR | MATERIAL_BIT_TRANSLUCENT | MATERIAL_BIT_ORDERED},
                         {.textures = {MaterialClampedTexture(LIGHT_MAP), MaterialClampedTexture(SHEET)},
                          .programs = {*ShaderAssemble(StrPrintf(PIXEL_PROGRAM, isDoubled ? 2 : 1)),
                                       *ShaderAssemble(StrPrintf(VERTEX_PROGRAM, sways ? SWAY : ""))},
                          .techniques = {{.name = "low",
                                          .passes = {{.states = MaterialBlendByAlpha(),
                                                      .textures = {LIGHT_MAP, SHEET},
                                                      .pixelProgram = PIXEL,
                                                      .vertexProgram = VERTEX}},
                                          .pixelVersion = 0x200}}});
}

// What stands for a model that can't be a tuft is a white square.

HGrGeoset CreateSquare() {
    constexpr float HALF = 16;
    struct Vertex {
        Coord3f position, normal;
        Coord2f uv;
    };
    const Vertex vertices[] = {{{-HALF, 0, 0}, MODEL_UP, {0, 1}},
                               {{-HALF, 0, -2 * HALF}, MODEL_UP, {0, 0}},
                               {{HALF, 0, -2 * HALF}, MODEL_UP, {1, 0}},
                               {{HALF, 0, 0}, MODEL_UP, {1, 1}}};
    return GrGeosetCreate(GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TEXCOORDS(1), vertices,
                          std::array<uint16_t, 6>{0, 1, 2, 0, 2, 3});
}

HGrTexture CreateWhite(Coord2u dims) {
    constexpr std::array<uint32_t, 4> BLOCK = {~0u, ~0u, 0xFFFF, 0};
    CImage image(GR_FORMAT_DXT3, dims);
    for (size_t i = 0; std::byte & byte : image.GetBits())
        byte = std::as_bytes(std::span(BLOCK))[i++ % sizeof(BLOCK)];
    return GrTextureCreate(std::move(image), GR_TEXTURE_BLIT_SOURCE);
}

HGrTexture CreateSheet(const ZnPacking& packing, std::span<const HGrTexture> textures) {
    const HGrTexture sheet =
        GrTextureCreateEmpty(GR_FORMAT_DXT3, packing.dims, 0, GR_TEXTURE_ENABLE_MODIFICATION);
    for (size_t i = 0; i < textures.size(); ++i) {
        // A file may be larger than the chunk says.
        const TRect<uint32_t>& place = packing.places[i];
        GrTextureBlt(sheet, {place.x0, place.y0}, textures[i] ? textures[i] : CreateWhite(place.Size()),
                     {0, 0, place.Width(), place.Height()});
    }
    return sheet;
}

GrMatrix GetSheetMatrix(const TRect<uint32_t>& place, Coord2u sheet) {
    const float width = float(sheet.x), height = float(sheet.y);
    return GrMatrixFromTexRows({place.Width() / width, 0, place.x0 / width},
                               {0, place.Height() / height, place.y0 / height});
}

}  // namespace

CZnTufts::CZnTufts(const ZnData& data, uint32_t mapFlags) {
    m_tufts.SetCount(data.models.Count());
    TArray<uint32_t> models = data.CollectModels(ZONE_LEVEL_TUFTS, ZONE_LEVEL_TUFTS + 1);
    models.RemoveIf([&](uint32_t model) { return !data.models[model].textureClass; });
    if (models.IsEmpty()) return;

    TArray<FilePath> files;
    for (const uint32_t model : models) files.Add(data.models[model].file);
    ModelClusterInfo info = ModelGetClusterInfo(files);
    for (ModelClusterInfo::Entry& entry : info.entries)
        if (!entry.geoset) entry = {CreateSquare(), uint32_t(info.textures.Add({}))};

    std::vector<uint32_t> sizeClasses(info.textures.Count());
    for (size_t i = 0; i < models.Count(); ++i)
        sizeClasses[info.entries[i].textureIndex] = *data.models[models[i]].textureClass;
    const ZnPacking packing = ZnPack(sizeClasses);
    m_sheet = CreateSheet(packing, info.textures);
    for (size_t i = 0; i < models.Count(); ++i) {
        const auto& [geoset, texture, sways] = info.entries[i];
        m_tufts[models[i]] = {geoset, GetSheetMatrix(packing.places[texture], packing.dims), sways};
    }
    for (const bool sways : {false, true})
        m_materialFiles[sways] = WriteMaterial(sways, mapFlags & MAP_FLAG_MODULATE_2X);
}

HGrMaterial CZnTufts::CreateMaterial(const HGrTexture& lightMap, bool sways) const {
    if (lightMap && GrDeviceRunsPrograms())
        return GrMaterialCreateFromData(m_materialFiles[sways], std::array{lightMap, m_sheet}, {},
                                        GR_MATERIAL_DISABLE_CULLING);
    return GrMaterialCreate({{m_sheet, GR_TEXOP_BLEND, GR_TEXFLAG_FADED}}, GR_MATERIAL_DISABLE_CULLING);
}

HGrModel CZnTufts::Bake(std::span<const GrModelInstance> instances, const HGrMaterial& material) {
    return GrModelCreateTransformed(instances, material, TEX_COORDS);
}

TArray<HGrModel> CZnTufts::CreatePrimers() const {
    if (!m_sheet) return {};
    const HGrTexture light = GrBuildColorTexture(0);
    return {GrBuildBlankModel(BAKED_FVF, CreateMaterial(light, false)),
            GrBuildBlankModel(BAKED_FVF, CreateMaterial(light, true))};
}

void CZnTufts::SetSwayPhase(float radians) {
    static const uint32_t s_id = GrMaterialConstantGetId("znAfs");
    if (GrDeviceIsCreated()) GrDeviceSetConstant(s_id, {SWAY_DISTANCE, SWAY_RADIANS_PER_UNIT, 0, radians});
}
