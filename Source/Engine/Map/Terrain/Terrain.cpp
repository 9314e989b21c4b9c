#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Map/Terrain/TerrainObject.h"

namespace {

constexpr float LOD_SCALE_MIN = 0.1f;
constexpr uint32_t SHADOW_TEST_LEVEL = 2;  // light maps are asked at this size, whichever they have

TrnPrefs s_prefs;

// Red, green and blue from 0 to 1.
Coord3f ToRgb(uint32_t argb) {
    const auto channel = [&](uint32_t shift) { return static_cast<float>(argb >> shift & 0xFF) / 255; };
    return {channel(16), channel(8), channel(0)};
}

}  // namespace

TerrainPtr TrnCreate(TrnGround ground) { return TerrainPtr(new CTerrain(std::move(ground), s_prefs)); }

TerrainPtr TrnCreate(const RectF& mapRect, uint32_t flags) {
    return TrnCreate(TrnGroundCreate(mapRect, flags));
}

Result<TerrainPtr> TrnLoad(const RectF& mapRect, uint32_t flags, std::span<const std::byte> bloated,
                           std::span<const FilePath> files, MsProgress& progress) {
    return TrnCreate(TRY(TrnDataImport(mapRect, flags, bloated, files, progress)));
}

void TrnDestroy(CTerrain* terrain) { delete terrain; }

const TrnGround& TrnGetGround(const CTerrain& terrain) { return terrain.ground; }

void TrnUpdateFrame(CTerrain& terrain, const Coord3f& camera, bool runTasks) {
    const bool hasJumped = terrain.update.MoveCamera(camera);
    if (runTasks || hasJumped) terrain.update.Run();
}

void TrnGetRenderModels(CTerrain& terrain, const CMapVisBits& visible, EMapVisType type,
                        TArray<HGrModel>& models) {
    if (type == MAP_VIS_NORMAL) models.Append(terrain.tex.TakePrimers());
    terrain.update.GetChunks().VisitAll([&](Coord2i coord, TrnChunk& chunk) {
        if (!chunk.model || !visible.Test(type, MAP_VIS_LEVEL_CHUNKS, coord)) return;
        models.Add(chunk.model);
        if (!terrain.showsFences) return chunk.debugModel.Close();
        if (!chunk.debugModel) chunk.debugModel = TrnGeoDebugModel(terrain.ground, coord);
        models.Add(chunk.debugModel);
    });
}

void TrnSetBudget(CTerrain& terrain, EMapTerrainBudget budget) {
    constexpr uint32_t BUDGETS[] = {CTrnUpdate::BUDGET_NORMAL, CTrnUpdate::BUDGET_CINEMATIC,
                                    CTrnUpdate::BUDGET_JUMP};
    ASSERT(budget < MAP_TERRAIN_BUDGETS);
    terrain.update.SetBudget(BUDGETS[budget]);
}

void TrnSetUpdatesAllowed(CTerrain& terrain, bool allowed) { terrain.update.SetFrozen(!allowed); }

bool TrnIsBusy(const CTerrain& terrain) { return terrain.update.IsBusy(); }

uint32_t TrnPrefsGet(ETrnPref pref) {
    switch (pref) {
        case TRN_PREF_REFLECTIONS: return s_prefs.reflections;
        case TRN_PREF_TEX_QUALITY: return s_prefs.texQuality;
        default: ASSERT_NO_CASE(pref);
    }
}

void TrnPrefsSet(ETrnPref pref, uint32_t value) {
    if (pref == TRN_PREF_REFLECTIONS) s_prefs.reflections = value;
    if (pref == TRN_PREF_TEX_QUALITY) s_prefs.texQuality = value;
    ASSERT(s_prefs.reflections < MAP_PREF_REFLECTIONS_TERM);
    ASSERT(s_prefs.texQuality < MAP_PREF_TEX_QUALITY_TERM);
}

void TrnPrefsApply(CTerrain& terrain) {
    TrnTexSettings& settings = terrain.tex.GetSettings();
    if (settings.quality == s_prefs.texQuality && settings.hasPrograms == TrnCanRunPrograms()) return;
    settings.quality = s_prefs.texQuality;
    settings.hasPrograms = TrnCanRunPrograms();
    terrain.tex.PrepareMaterials();
    terrain.update.Requeue(CTrnUpdate::REQUEUE_ALL);
    terrain.update.RequestEvaluation();
    terrain.update.Flush();
}

void TrnSetDetailScale(uint32_t scale) { s_prefs.detailScale = std::max(scale, 1u); }

void TrnSetLodScale(CTerrain* terrain, float scale) {
    s_prefs.distanceScale = 1 / std::max(LOD_SCALE_MIN, scale);
    if (terrain) terrain->update.RequestEvaluation();
}

void TrnTexSetLightConstants(const CTerrain&, const TrnLight& light) {
    static const uint32_t s_ambientId = GrMaterialConstantGetId("lightAmbient");
    static const uint32_t s_fullId = GrMaterialConstantGetId("lightDiffusePlusAmbient");
    if (!GrDeviceIsCreated()) return;
    const Coord3f ambient = ToRgb(light.ambientColor) * light.ambientFactor;
    const Coord3f full = ambient + ToRgb(light.diffuseColor) * (light.diffuseFactor * light.sunDirection.z);
    GrDeviceSetConstant(s_ambientId, {ambient.x, ambient.y, ambient.z, 1});
    GrDeviceSetConstant(s_fullId,
                        {std::min(full.x, 1.0f), std::min(full.y, 1.0f), std::min(full.z, 1.0f), 1});
}

void TrnTexSetShading(CTerrain& terrain, const TrnShading& shading) {
    terrain.tex.SetShading(shading);
    terrain.update.Requeue(CTrnUpdate::REQUEUE_LIGHT);
}

void TrnTexSetCubeMaps(CTerrain& terrain, std::function<HGrTexture(const Coord3f&)> getCubeMap) {
    terrain.tex.GetSettings().getCubeMap = std::move(getCubeMap);
    terrain.update.Requeue(CTrnUpdate::REQUEUE_TEXTURES);
}

TrnLightMap TrnTexLightGet(const CTerrain& terrain, Coord2i sample) {
    ASSERT(MathRectContains({0, 0, terrain.ground.dims.x, terrain.ground.dims.y}, sample));
    const TrnChunk* chunk = terrain.update.GetChunks().Find({sample.x / CHUNK_SIZE, sample.y / CHUNK_SIZE});
    return chunk ? chunk->lightMap : TrnLightMap();
}

bool TrnQueryLightColor(const CTerrain& terrain, Coord2f point) {
    const RectF& map = terrain.ground.mapRect;
    if (!MathRectContains(map, point)) return false;
    const Coord2i chunk = MapGetCellClamped(map, point, CHUNK_DIMS);
    const auto [texture, level] = TrnTexLightGet(terrain, chunk * CHUNK_SIZE);
    if (!texture) return false;
    const RectF rect = MapGetCellRect(map, chunk, CHUNK_DIMS);
    const Coord2f uv = {std::clamp((point.x - rect.x0) / CHUNK_DIMS, 0.0f, 1.0f),
                        std::clamp((rect.y1 - point.y) / CHUNK_DIMS, 0.0f, 1.0f)};
    return GrTextureSampleAlpha(texture, uv, SHADOW_TEST_LEVEL - std::min(level, SHADOW_TEST_LEVEL)) == 255;
}

std::span<const uint16_t> TrnTexGetTileColors(const CTerrain& terrain) {
    return terrain.tex.GetTiles().GetColors();
}

void TrnTexSetOverlay(CTerrain& terrain, const HGrTexture& texture) {
    terrain.tex.GetSettings().overlay = texture;
    terrain.update.Requeue(CTrnUpdate::REQUEUE_TEXTURES);
}

void TrnTexShowOverlay(CTerrain& terrain, ETrnDisplayMode mode) {
    if (std::exchange(terrain.tex.GetSettings().displayMode, mode) == mode) return;
    terrain.update.Requeue(CTrnUpdate::REQUEUE_TEXTURES);
    terrain.update.Flush();
}

void TrnTexFileToggleDebug(CTerrain& terrain) { terrain.showsFences = !terrain.showsFences; }
