#include "Engine/Map/Environment/EnvSky.h"

#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Gr/Scene/GrModelTools.h"

namespace {

constexpr uint32_t FVF = GR_FVF_POSITION | GR_FVF_TEXCOORDS(1);
constexpr float SUN_SIDE = 25000;                             // at size 1
constexpr float TURNS_PER_SECOND = 0.03125f / (2 * MATH_PI);  // at scroll speed 1

struct Vertex {
    Coord3f position;
    Coord2f uv;
};

HGrGeoset MakeDome() {
    TArray<Vertex> vertices;
    for (const auto& [height, radius, v] : ENV_DOME_RINGS) {
        for (uint32_t i = 0; i < GR_RING_VERTICES; ++i) {
            const Coord2f at = GrRingGetDirection(i) * radius;
            vertices.Add({Coord3f{at.x, at.y, -height} * ENV_FAR_DISTANCE,
                          {1 - float(i) / (GR_RING_VERTICES - 1), v}});
        }
    }
    return GrGeosetCreate(FVF, vertices, GrRingMakeIndices(std::size(ENV_DOME_RINGS)));
}

HGrGeoset MakeSquare() {
    constexpr float half = SUN_SIDE / 2;
    constexpr Vertex corners[] = {{{-half, -half, 0}, {0, 0}},
                                  {{half, -half, 0}, {1, 0}},
                                  {{half, half, 0}, {1, 1}},
                                  {{-half, half, 0}, {0, 1}}};
    return GrGeosetCreate(FVF, corners, std::array<uint16_t, 6>{0, 1, 2, 0, 2, 3});
}

}  // namespace

CEnvSky::CEnvSky()
    : m_placeHolder(GrBuildColorTexture(0)),
      m_geoset(MakeDome()),
      m_sun(GrBuildModel(MakeSquare(), EnvSkyMakeSunMaterial(m_placeHolder), GR_MODEL_LAYER_SKY)) {}

HGrTexture CEnvSky::Open(const FilePath& name) const {
    return name.IsEmpty() ? m_placeHolder : GrTextureCreateFromFile(name);
}

void CEnvSky::Update(float seconds, const EnvData& data, const EnvBlend& blend) {
    const EnvSky& sky = blend.record.sky;
    const bool usesPrograms = GrDeviceRunsPrograms();
    if (std::exchange(m_usesPrograms, usesPrograms) != usesPrograms || !m_shown.HasSameIds(blend.sky))
        SetMaterials(data, blend.sky);
    m_panoramaTurns = std::fmod(m_panoramaTurns + seconds * sky.panoramaScroll * TURNS_PER_SECOND, 1.0f);
    m_wispsTurns = std::fmod(m_wispsTurns + seconds * sky.wispsScroll * TURNS_PER_SECOND, 1.0f);
    UpdateSun(blend.record);

    if (m_usesPrograms) {
        SetConstants(sky, blend.sky);
        const float scale = 0.5f * std::min(sky.domeScale, 0.95f) + 0.5f;
        GrModelSetTransforms(
            m_wisps, std::array{GrMatrixFromRows({scale, 0, 0, 0}, {0, scale, 0, 0}, {0, 0, scale, 0})});
    } else {
        GrModelSetAlpha(m_dome, 255 - MathFloorToInt(255 * blend.sky.shares[0].weight));
        GrModelSetTexMatrix(m_dome, 0, GrMatrixTranslateLocal(GR_MATRIX_IDENTITY, {m_panoramaTurns, 0, 0}));
    }
}

void CEnvSky::SetMaterials(const EnvData& data, const EnvSelection& selection) {
    m_shown = selection;
    m_hasWisps = false;
    EnvSkyLayers layers;
    for (size_t i = 0; i < layers.size(); ++i) {
        // A sky that is alone is both layers: then one shader serves all.
        const EnvSky& sky = data.Get(selection.shares[std::min(i, selection.count - 1)].id).sky;
        layers[i] = {Open(sky.ramp), Open(sky.panorama), Open(sky.wisps)};
        m_hasWisps |= !sky.wisps.IsEmpty();
    }
    const HGrMaterial dome =
        m_usesPrograms ? EnvSkyMakeDomeMaterial(layers) : EnvSkyMakePlainMaterial(layers);
    m_dome = GrBuildModel(m_geoset, dome, GR_MODEL_LAYER_SKY);
    m_wisps = m_usesPrograms ? GrBuildModel(m_geoset, EnvSkyMakeWispsMaterial(layers), GR_MODEL_LAYER_SKY)
                             : nullptr;
}

void CEnvSky::SetConstants(const EnvSky& sky, const EnvSelection& selection) const {
    static const uint32_t s_hazeScale = GrMaterialConstantGetId("skyHazeScale"),
                          s_weights0 = GrMaterialConstantGetId("skyBlendWeights0"),
                          s_weights1 = GrMaterialConstantGetId("skyBlendWeights1"),
                          s_scroll1 = GrMaterialConstantGetId("skyCloudScroll1"),
                          s_scroll2 = GrMaterialConstantGetId("skyCloudScroll2");
    constexpr float sharpest = 1e8f;
    const float distanceSq = sky.hazeDistance * sky.hazeDistance;
    const float hazeScale = distanceSq > 1 / sharpest ? 1 / distanceSq : sharpest;
    for (const HGrModel& model : {m_dome, m_wisps}) {
        GrModelSetSubmodelConstant(model, 0, s_hazeScale, {hazeScale, -sky.hazeOffset, 0, 0});
        GrModelSetSubmodelConstant(model, 0, s_weights0, {0, 0, 0, selection.shares[0].weight});
        GrModelSetSubmodelConstant(model, 0, s_weights1, {0, 0, 0, selection.shares[1].weight});
    }
    GrModelSetSubmodelConstant(m_dome, 0, s_scroll1, {m_panoramaTurns, 0, 0, 0});
    GrModelSetSubmodelConstant(m_wisps, 0, s_scroll2, {m_wispsTurns, 0, 0, 0});
}

void CEnvSky::UpdateSun(const EnvRecord& record) {
    constexpr float smallest = 1e-3f;
    const float size = record.sky.sunSize;
    m_hasSun = !record.sky.sunTexture.IsEmpty() && size >= smallest;
    if (!m_hasSun) return;
    if (record.sky.sunTexture != m_sunTexture) {
        m_sunTexture = record.sky.sunTexture;
        GrModelSetMaterial(m_sun, EnvSkyMakeSunMaterial(Open(m_sunTexture)));
    }
    // The sun's z axis runs with the light, and its x axis north.
    const Coord3f light = record.light.GetSunDirection(), axis = light * size, at = light * -ENV_FAR_DISTANCE;
    GrModelSetTransforms(m_sun, std::array{GrMatrixFromRows({0, -axis.z, axis.x, at.x}, {size, 0, 0, 0},
                                                            {0, axis.x, axis.z, at.z})});
}

void CEnvSky::Render(TArray<HGrModel>& models) {
    models.Add(m_dome);
    // The first frame builds the shaders, whether they are needed yet or not.
    if (m_wisps && (m_hasWisps || m_isFirstFrame)) models.Add(m_wisps);
    if (std::exchange(m_isFirstFrame, false))
        models.Add(GrBuildBlankModel(FVF, EnvSkyMakeSunMaterial(m_placeHolder)));
    if (m_hasSun) models.Add(m_sun);
}
