#include "Engine/Map/Terrain/TrnTex.h"

#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Map/Terrain/Ground/TrnIntensity.h"

namespace {

constexpr uint32_t QUALITY_ANISOTROPIC = 3, QUALITY_RIPPLES = 3;
constexpr uint32_t FLAT_NORMAL = 0xFF8080FF;

enum EStep : uint32_t {
    STEP_SHADOW,
    STEP_LIGHT,
    STEP_LIGHT_SOUTH,  // the largest light map is rendered in two halves
    STEP_COMPRESS,
    STEP_BLEND,  // one for each level of the cells, from the chunk's own on
    STEP_MIPS = STEP_BLEND + TRN_CELL_LEVELS,
    STEP_FINISH,
};

// In work units, those in lists by the chunk's level
constexpr int32_t COST_SHADOW = 300;
constexpr int32_t COSTS_LIGHT[TRN_BANDS] = {1000, 1000, 210, 125};
constexpr int32_t COSTS_COMPRESS[TRN_BANDS] = {1000, 601, 151, 38};
constexpr int32_t COST_BLEND = 1000;
constexpr int32_t COST_MIPS = 265;
constexpr int32_t COSTS_FINISH[TRN_BANDS] = {1300, 900, 90, 50};
constexpr int32_t COST_FINISH_HIGH_DETAIL = 500;

// Now, and not when a whole generation is first drawn.
void Upload(std::initializer_list<HGrTexture> textures) {
    if (GrDeviceIsCreated()) GrDevicePreloadTextures(textures);
}

}  // namespace

CTrnTex::CTrnTex(const TrnGround& ground, uint32_t quality)
    : m_ground(ground),
      m_settings{quality, ground.shading},
      m_tiles(ground),
      m_shineTexture(ground.shineTexture.IsEmpty() ? GrBuildColorTexture(FLAT_NORMAL)
                                                   : GrTextureCreateFromFile(ground.shineTexture)) {
    Upload({m_tiles.GetAtlas()});
    TrnTexSetShineConstants(ground.shine);
    PrepareMaterials();
}

TrnMaterialKey CTrnTex::GetKey(ETrnLook look, bool isHighDetail) const {
    return {look, isHighDetail, m_settings.quality >= QUALITY_ANISOTROPIC,
            (m_ground.flags & MAP_FLAG_MODULATE_2X) != 0};
}

ETrnLook CTrnTex::GetShinyLook() const {
    return m_settings.quality >= QUALITY_RIPPLES ? TRN_LOOK_RIPPLED : TRN_LOOK_SHINY;
}

void CTrnTex::PrepareMaterials() {
    for (const bool isHighDetail : {false, true}) {
        if (isHighDetail && m_settings.quality < TRN_QUALITY_HIGH_DETAIL) continue;
        m_primers.Add(m_materials.Prepare(GetKey(TRN_LOOK_PLAIN, isHighDetail)));
        if (m_ground.shine.shineStrength != 0)
            m_primers.Add(m_materials.Prepare(GetKey(GetShinyLook(), isHighDetail)));
    }
}

void CTrnTex::SetShading(const TrnShading& shading) {
    m_settings.shading = shading;
    if (!m_intensity && shading.lightElevation != m_ground.shading.lightElevation)
        m_intensity = m_ground.intensity;
}

void CTrnTex::Relight(Coord2i chunk) {
    if (!m_intensity) return;
    const Coord2i first = chunk * CHUNK_SIZE;
    TrnTexIntensityBuild(m_ground.heights, m_settings.shading.lightElevation,
                         {first.x, first.y, first.x + TRN_CHUNK_SAMPLES, first.y + TRN_CHUNK_SAMPLES},
                         *m_intensity);
}

ETrnStep CTrnTex::Step(TrnTask& task, TrnChunk& chunk, CTrnBudget& budget) {
    const auto take = [&](int32_t cost, uint32_t nextStep, auto&& work) {
        if (!budget.Spend(cost)) return TRN_STEP_UNPAID;
        work();
        task.step = nextStep;
        return TRN_STEP_TAKEN;
    };
    const uint32_t level = chunk.texLevel;
    const auto renderLight = [&](int32_t firstRow, int32_t endRow) {
        return take(COSTS_LIGHT[level], endRow < CHUNK_SIZE ? STEP_LIGHT_SOUTH : STEP_COMPRESS, [&] {
            m_light.Render(m_intensity ? *m_intensity : m_ground.intensity, chunk.coord, firstRow, endRow);
        });
    };

    switch (task.step) {
        case STEP_SHADOW:
            return take(COST_SHADOW, STEP_LIGHT, [&] {
                chunk.isTextureQueued = false;
                chunk.texLevel = chunk.isHighDetail ? 0 : chunk.band;
                m_light.Begin(m_ground.shadows[m_ground.GetChunkIndex(chunk.coord)], chunk.texLevel);
            });
        case STEP_LIGHT: return renderLight(0, level ? CHUNK_SIZE : CHUNK_SIZE / 2);
        case STEP_LIGHT_SOUTH: return renderLight(CHUNK_SIZE / 2, CHUNK_SIZE);
        case STEP_COMPRESS:
            return take(COSTS_COMPRESS[level], chunk.isHighDetail ? STEP_FINISH : STEP_BLEND + level,
                        [&] { m_lightMap = m_light.Compress(m_settings.shading.tintColor); });
        case STEP_MIPS: return take(COST_MIPS, STEP_FINISH, [&] { TrnBlendMips(m_color); });
        case STEP_FINISH: return Finish(chunk, budget);
        default:
            return take(COST_BLEND, task.step + 1, [&] {
                if (task.step == STEP_BLEND + level) {
                    TrnTexComputeLayers(m_ground, chunk.coord, m_layers);
                    m_color = TrnBlendCreateImage(level);
                }
                TrnBlendLevel(m_tiles.GetCells(), m_layers, task.step - STEP_BLEND, m_color);
            });
    }
}

ETrnStep CTrnTex::Finish(TrnChunk& chunk, CTrnBudget& budget) {
    if (!budget.Spend(chunk.isHighDetail ? COST_FINISH_HIGH_DETAIL : COSTS_FINISH[chunk.texLevel]))
        return TRN_STEP_UNPAID;
    const HGrTexture color = chunk.isHighDetail
                                 ? m_tiles.GetAtlas()
                                 : GrTextureCreate(std::exchange(m_color, {}), GR_TEXTURE_FULL_DETAIL);
    const HGrTexture light = GrTextureCreate(std::exchange(m_lightMap, {}));
    Upload({color, light});
    chunk.lightMap = {light, chunk.texLevel};
    chunk.pendingMaterial = CreateMaterial(chunk, {color, light});
    return TRN_STEP_LAST;
}

HGrMaterial CTrnTex::CreateMaterial(const TrnChunk& chunk, TrnMaterialTextures textures) {
    const float lowest = m_ground.heightRanges[m_ground.GetChunkIndex(chunk.coord)].max;
    const bool isWet = m_ground.shine.shineStrength != 0 && m_ground.shine.shineHeight >= -lowest;
    ETrnLook look = TRN_LOOK_PLAIN;
    switch (m_settings.displayMode) {
        case TRN_DISPLAY_NORMAL:
            if (isWet && m_settings.getCubeMap) {
                const Coord3f corner = m_ground.GetPosition(chunk.coord * CHUNK_SIZE);
                textures.cube = m_settings.getCubeMap({corner.x, corner.y, lowest});
                textures.normals = m_shineTexture;
                if (textures.cube) look = GetShinyLook();
            }
            break;
        case TRN_DISPLAY_OVERLAY:
            ASSERT(m_settings.overlay);
            textures.light = m_settings.overlay;
            look = TRN_LOOK_OVERLAY;
            break;
        case TRN_DISPLAY_SHINE: look = isWet ? TRN_LOOK_WIREFRAME : TRN_LOOK_PLAIN; break;
        case TRN_DISPLAY_WIREFRAME: look = TRN_LOOK_WIREFRAME; break;
        case TRN_DISPLAY_LIGHT: look = TRN_LOOK_LIGHT; break;
        default: ASSERT_NO_CASE(m_displayMode);
    }
    const HGrMaterial material = m_materials.Create(GetKey(look, chunk.isHighDetail), textures);
    return material ? material : m_materials.Create(GetKey(TRN_LOOK_PLAIN, chunk.isHighDetail), textures);
}
