#include "Engine/Map/Water/MapWater.h"

#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Math.h"
#include "Engine/Gr/Device/GrOffscreen.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Map/Water/WaterMaterials.h"
#include "Engine/Map/Water/WaterTextures.h"

struct MapWater {
    struct Technique {
        bool isExpected = false;
        bool isRefused = false;  // for good
        bool isStale = true;     // a texture of its materials was replaced
        TArray<HGrMaterial> materials;
    };

    FilePath patternName, perturbName;
    EWaterQuality quality = WATER_QUALITY_LOW;

    WaterTextures textures;
    HGrTexture ownPerturbation;
    uint32_t absorptionColor = 0;  // of its texture
    Coord2u reflectionDims{};
    std::array<Technique, WATER_TECHNIQUES> techniques;
    TArray<HGrModel> blankModels;  // drawn once, for their shaders

    EWaterTechnique technique = WATER_TECHNIQUES;
    float farDistance = 0;
    HGrModel model;
    HGrMaterial material;  // the model's
    float level = 0;
    bool isVisible = true;
};

namespace {

constexpr uint32_t FVF = GR_FVF_POSITION | GR_FVF_NORMAL;
constexpr uint32_t HIGH_QUALITY_VIDEO_MEMORY = 64 << 20;

// All waters move as one, so that nothing jumps when one takes another's place.
struct {
    std::array<float, 3> tidePhases{};
    Coord2f patternOffset{}, rippleOffset{};
    float noiseLayer = 0;
} s_motion;

uint32_t GetAlpha(uint32_t color) { return color >> 24; }

float AdvanceTide(float seconds) {
    constexpr struct {
        float radiansPerSecond, height;
    } swells[] = {{0.28611958f, 1.5f}, {0.9336085f, 1}, {2.3271058f, 0.5f}};
    float sum = 0;
    for (size_t i = 0; i < std::size(swells); ++i) {
        float& phase = s_motion.tidePhases[i];
        phase = std::fmod(phase + seconds * swells[i].radiansPerSecond, 2 * MATH_PI);
        sum += std::sin(phase) * swells[i].height;
    }
    return sum;
}

// Whole repeats make no difference, and would eat the precision.
void Scroll(Coord2f& offset, Coord2f by) {
    offset = {std::fmod(offset.x + by.x, 1.0f), std::fmod(offset.y + by.y, 1.0f)};
}

// Textures and materials

void Replace(MapWater& water, HGrTexture& slot, HGrTexture texture) {
    slot = std::move(texture);
    for (MapWater::Technique& technique : water.techniques) technique.isStale = true;
}

uint32_t GetAbsorption(const MapWaterLook& look) {
    return std::clamp(GetAlpha(look.absorptionColor), 1u, 254u) << 24 | (look.absorptionColor & 0xFFFFFF);
}

void MakeMissingTextures(MapWater& water) {
    WaterTextures& textures = water.textures;
    if (!textures.fresnel) {
        textures.fresnel = WaterMakeFresnel();
        textures.specular = WaterMakeSpecular();
        textures.absorption = GrBuildColorTexture(water.absorptionColor, GR_TEXTURE_ENABLE_MODIFICATION);
        if (!textures.noise[0]) textures.noise.fill(GrBuildColorTexture(0xFF808080));
    }
    if (!textures.pattern) textures.pattern = GrBuildColorTexture(0xFF000000);
    if (!textures.perturbation) {
        if (!water.ownPerturbation) water.ownPerturbation = WaterMakePerturbation();
        textures.perturbation = water.ownPerturbation;
    }
}

void FitReflection(MapWater& water) {
    const bool hasMemory = GrDeviceGetMetric(GR_METRIC_VIDEO_MEMORY) >= HIGH_QUALITY_VIDEO_MEMORY;
    const Coord2u screen = {GrDeviceGetMetric(GR_METRIC_WIDTH), GrDeviceGetMetric(GR_METRIC_HEIGHT)};
    const Coord2u dims = GrDeviceGetMetric(GR_METRIC_CAPS) & GR_CAPS_RENDER_TARGETS
                             ? WaterGetReflectionDims(screen, hasMemory ? water.quality : WATER_QUALITY_LOW)
                             : Coord2u{};
    if (std::exchange(water.reflectionDims, dims) == dims) return;
    HGrTexture& reflection = water.textures.reflection;
    Replace(water, reflection, dims.x ? GrTextureCreateRenderTarget(dims) : nullptr);
    if (reflection) GrDevicePreloadTextures({&reflection, 1});
}

// False when it can't be drawn.
bool Prepare(MapWater& water, EWaterTechnique which) {
    MapWater::Technique& technique = water.techniques[which];
    if (technique.isRefused || (which != WATER_FLAT && !water.textures.reflection) ||
        (which >= WATER_FRESNEL && !GrDeviceRunsPrograms()))
        return false;
    if (!std::exchange(technique.isStale, false)) return true;
    const bool isNew = technique.materials.IsEmpty();
    technique.materials = WaterMakeMaterials(which, water.textures);
    if (isNew && which != WATER_FLAT) technique.isRefused = !GrDeviceValidateMaterial(technique.materials[0]);
    if (isNew && !technique.isRefused) water.blankModels.Add(GrBuildBlankModel(FVF, technique.materials[0]));
    return !technique.isRefused;
}

EWaterTechnique GetWanted(const MapWaterLook& look) {
    if (look.fresnel > 0) return look.specular != 0 ? WATER_GLITTERING : WATER_FRESNEL;
    return look.distortion > 0 ? WATER_RIPPLED : WATER_MIRROR;
}

EWaterTechnique PrepareBest(MapWater& water, EWaterTechnique technique) {
    while (!Prepare(water, technique)) technique = EWaterTechnique(technique - 1);
    return technique;
}

// Rings lie closer near the viewer.
HGrGeoset MakeDisc(float radius) {
    constexpr uint32_t rings = 16;
    struct Vertex {
        Coord3f position, normal;
    };
    TArray<Vertex> vertices;
    for (uint32_t ring = 0; ring < rings; ++ring) {
        const float part = float(ring) / (rings - 1);
        for (uint32_t i = 0; i < GR_RING_VERTICES; ++i) {
            const Coord2f at = GrRingGetDirection(i) * (part * part * radius);
            vertices.Add({{at.x, at.y, 0}, {0, 0, -1}});
        }
    }
    return GrGeosetCreate(FVF, vertices, GrRingMakeIndices(rings));
}

void UpdateModel(MapWater& water, float seconds, const MapWaterParams& params) {
    constexpr float noiseCycleSeconds = 3;
    if (water.technique == WATER_MIRROR && params.look.rippleScale != 0)
        s_motion.noiseLayer = std::fmod(
            s_motion.noiseLayer + seconds * WATER_NOISE_LAYERS / noiseCycleSeconds, WATER_NOISE_LAYERS);
    const TArray<HGrMaterial>& materials = water.techniques[water.technique].materials;
    const HGrMaterial& material = materials[size_t(MathFloorToInt(s_motion.noiseLayer)) % materials.Count()];
    if (std::exchange(water.farDistance, params.farDistance) != params.farDistance || !water.model)
        water.model = GrBuildModel(MakeDisc(params.farDistance), material, GR_MODEL_LAYER_WATER);
    else if (material != water.material)
        GrModelSetMaterial(water.model, material);
    water.material = material;
    GrModelSetColor(water.model, params.look.patternColor);
    GrModelPlace(water.model, {0, 0, water.level});
}

// What changes in each frame

void SetTexTransforms(MapWater& water, float seconds, const MapWaterParams& params) {
    const MapWaterLook& look = params.look;
    // The disc goes with the viewer. Through the real view its textures stay where they are in the world.
    const GrMatrix toWorld = GrMatrixInvertOrthogonal(GrTransformGet(GR_TRANSFORM_VIEW));
    const auto lay = [&](EWaterSlot slot, Coord2f offset, float scale) {
        GrModelSetTexMatrix(water.model, slot,
                            GrMatrixFromTexRows({scale, 0, offset.x}, {0, scale, offset.y}) * toWorld);
    };
    Scroll(s_motion.patternOffset, params.windDirection * (seconds * 0.01f * look.patternSpeed));
    lay(WATER_SLOT_PATTERN, s_motion.patternOffset, look.patternScale * 0.00025f);
    if (water.technique >= WATER_RIPPLED) {
        Scroll(s_motion.rippleOffset, params.windDirection * (seconds * -0.02f * look.rippleSpeed));
        lay(WATER_SLOT_RIPPLES, s_motion.rippleOffset, look.rippleScale * 0.0005f);
    } else {
        lay(WATER_SLOT_RIPPLES, {}, look.rippleScale * 0.001f);
    }

    // A texture's rows run downward, which turns the mirrored camera's picture over.
    const Coord2f fov = GrTransformGetFovTangents();
    GrModelSetTexMatrix(
        water.model, WATER_SLOT_REFLECTION,
        GrMatrixFromRows({0.5f / fov.x, 0, 0.5f, 0}, {0, 0.5f / fov.y, 0.5f, 0}, {0, 0, 1, 0}));
}

float GetDistortion(const MapWaterLook& look) { return look.distortion * 0.04f; }

void SetStageValues(MapWater& water, const MapWaterLook& look) {
    if (const uint32_t color = GetAbsorption(look); std::exchange(water.absorptionColor, color) != color)
        GrTextureCopy(water.textures.absorption, {}, GrBuildColorTexture(color, GR_TEXTURE_BLIT_SOURCE));
    const CGrTransformScope scope(GR_TRANSFORM_TEX_PROJECTION);
    const float bend = GetDistortion(look);
    GrTransformSet(GR_TRANSFORM_TEX_PROJECTION, GrMatrixFromTexRows({bend, 0, 0}, {0, bend, 0}));
    GrModelSetTexProjection(water.model, WATER_SLOT_RIPPLES);
}

Coord4f Unpack(uint32_t color, float strength = 1) {
    const auto channel = [&](uint32_t shift) { return (color >> shift & 0xFF) / 255.0f; };
    return {channel(16) * strength, channel(8) * strength, channel(0) * strength, channel(24)};
}

void SetConstants(MapWater& water, const MapWaterLook& look, bool reflects, const Coord3f& sun,
                  uint32_t sunColor) {
    static const uint32_t s_absorption = GrMaterialConstantGetId("waterAbsorption"),
                          s_pattern = GrMaterialConstantGetId("waterPattern"),
                          s_fresnel = GrMaterialConstantGetId("waterFresnel"),
                          s_specularColor = GrMaterialConstantGetId("waterSpecularColor"),
                          s_sun = GrMaterialConstantGetId("waterSun"),
                          s_distortion = GrMaterialConstantGetId("waterDistortion");
    constexpr float smallestHighlight = 1e-3f;
    const auto set = [&](uint32_t id, const Coord4f& value) {
        GrModelSetSubmodelConstant(water.model, 0, id, value);
    };
    const float fresnel = reflects ? look.fresnel : 0;
    set(s_absorption, Unpack(GetAbsorption(look)));
    set(s_pattern, Unpack(look.patternColor));
    set(s_fresnel, {fresnel, fresnel, fresnel, fresnel});
    set(s_specularColor, Unpack(sunColor, look.specular));
    set(s_sun, {-sun.x, -sun.y, -sun.z, 0.5f / std::max(std::abs(look.specularSize), smallestHighlight)});
    set(s_distortion, {GetDistortion(look), 0, 0, 0});
}

void SetTexture(MapWater& water, FilePath& kept, const FilePath& name, HGrTexture& slot) {
    if (name == kept) return;
    kept = name;
    Replace(water, slot, name.IsEmpty() ? nullptr : GrTextureCreateFromFile(name));
}

}  // namespace

void MapWaterDestroy::operator()(MapWater* water) const { delete water; }

MapWaterPtr MapWaterCreate() { return MapWaterPtr(new MapWater); }

Result<MapWaterPtr> MapWaterLoad(std::span<const std::byte> data, std::span<const FilePath> files) {
    if (files.size() < WATER_NOISE_LAYERS ||
        std::ranges::any_of(files.first(WATER_NOISE_LAYERS), &FilePath::IsEmpty))
        return Fail("the water lacks noise textures");
    MapWaterPtr water = MapWaterCreate();
    ByteCursor cursor(data);
    if (data.empty() ||
        (cursor.Read<uint32_t>() == WATER_CHUNK_VERSION && cursor.Read<uint8_t>().value_or(0)))
        water->quality = WATER_QUALITY_HIGH;
    for (uint32_t i = 0; i < WATER_NOISE_LAYERS; ++i)
        water->textures.noise[i] = GrTextureCreateFromFile(files[i]);
    return water;
}

void MapWaterSetPatternTexture(MapWater& water, const FilePath& name) {
    SetTexture(water, water.patternName, name, water.textures.pattern);
}

void MapWaterSetPerturbTexture(MapWater& water, const FilePath& name) {
    SetTexture(water, water.perturbName, name, water.textures.perturbation);
}

void MapWaterSetReflectQuality(MapWater& water, EWaterQuality quality) { water.quality = quality; }

void MapWaterExpect(MapWater& water, const MapWaterLook& look) {
    water.techniques[GetWanted(look)].isExpected = true;
}

bool MapWaterUpdate(MapWater& water, float seconds, const Coord3f& sunDirection, uint32_t sunColor,
                    const MapWaterParams& params) {
    const MapWaterLook& look = params.look;
    water.level = AdvanceTide(seconds) * look.waveAmplitude - params.height;

    MakeMissingTextures(water);
    FitReflection(water);
    for (uint8_t i = 0; i < WATER_TECHNIQUES; ++i)
        if (std::exchange(water.techniques[i].isExpected, false)) PrepareBest(water, EWaterTechnique(i));
    water.technique = PrepareBest(water, GetWanted(look));

    water.isVisible = GetAlpha(look.absorptionColor) || GetAlpha(look.patternColor);
    if (!water.isVisible) return false;
    const bool reflects =
        water.technique != WATER_FLAT && GetAlpha(look.absorptionColor) && GetAlpha(look.patternColor) != 255;
    UpdateModel(water, seconds, params);
    SetTexTransforms(water, seconds, params);
    if (water.technique >= WATER_FRESNEL)
        SetConstants(water, look, reflects, sunDirection, sunColor);
    else if (water.technique != WATER_FLAT)
        SetStageValues(water, look);
    return reflects;
}

float MapWaterGetLevel(const MapWater& water) { return water.level; }

EWaterTechnique MapWaterGetTechnique(const MapWater& water) { return water.technique; }

void MapWaterRenderPrepare(MapWater& water, std::span<const HGrModel> models) {
    if (!water.textures.reflection) return;
    const CGrOffscreenScope offscreen(water.textures.reflection, GR_OFFSCREEN_KEEP_HAZE);
    // What is under water isn't mirrored. The margin closes the seam between a thing and its reflection.
    const Plane surface = {{0, 0, -1}, water.level + 1};
    GrDeviceSetClipPlanes({&surface, 1});
    // The sky covers all that the water can show.
    GrDeviceClear(GR_CLEAR_DEPTH);
    GrDeviceRenderModels(models);
}

void MapWaterCollectModels(MapWater& water, TArray<HGrModel>& models) {
    models.Append(water.blankModels);
    water.blankModels.Clear();
    if (!water.isVisible) return;
    ASSERT(water.model);
    models.Add(water.model);
}
