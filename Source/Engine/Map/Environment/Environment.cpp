#include "Engine/Map/Environment/Environment.h"

#include <set>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Model/Model.h"
#include "Engine/Services/PostProc/PostProc.h"

namespace {

constexpr float DETAIL_SCALE_MIN = 0.1f;
constexpr float STRONG_WIND_SPEED = 800;

float s_detailScale = 1;

TArray<HGrTexture> OpenTextures(const EnvData& data) {
    std::set<FilePath> names;
    data.VisitRecords([&](const EnvRecord& record) {
        const EnvSky& sky = record.sky;
        names.insert({record.clouds.texture, sky.ramp, sky.panorama, sky.wisps, sky.sunTexture,
                      record.water.patternTexture, record.water.perturbTexture});
    });
    TArray<HGrTexture> textures;
    for (const FilePath& name : names)
        if (!name.IsEmpty()) textures.Add(GrTextureCreateFromFile(name));
    return textures;
}

uint32_t ScaleColor(uint32_t color, float factor) {
    uint32_t scaled = 0xFF000000;
    for (const uint32_t shift : {0, 8, 16})
        scaled |= std::min(MathRoundToInt((color >> shift & 0xFF) * factor), 255) << shift;
    return scaled;
}

}  // namespace

void EnvSetDetailScale(float scale) { s_detailScale = std::max(scale, DETAIL_SCALE_MIN); }

CEnvironment::CEnvironment(const RectF& mapRect, EnvData data, const TrnGround* ground, MapWater& water)
    : m_data(std::move(data)),
      m_water(water),
      m_textures(OpenTextures(m_data)),
      m_light(mapRect, m_data.global.light),
      m_clouds(mapRect, m_data, ground),
      m_current(m_data.global),
      m_detailScale(s_detailScale) {
    m_data.VisitRecords([&](const EnvRecord& record) { MapWaterExpect(water, record.water); });
}

CEnvironment::~CEnvironment() {
    if (!m_hasSent) return;
    PostProcClearEffects();
    if (!GrDeviceIsCreated()) return;
    GrDeviceSetHaze(0, 0, 0);
    GrDeviceSetHazeRange(0, 0);
}

void CEnvironment::Update(float seconds, const Coord3f& point, const Coord3f& viewDirection) {
    if (m_fireworks) m_fireworks->Update(seconds, viewDirection);
    const EnvBlend& blend = m_blender.Blend(m_data, {point.x, point.y});
    const EnvRecord& record = blend.record;

    PostProcSetBloom(record.grading.bloom);
    PostProcSetTint(record.grading.tintAmount, record.grading.tintColor, record.grading.saturation);
    PostProcUpdate(seconds);
    if (!m_hasSent || record.fog != m_current.fog || s_detailScale != m_detailScale) SendHaze(record.fog);
    if (!m_hasSent || record.wind != m_current.wind || record.wind.gust > 0) SendWind(seconds, record.wind);
    m_current = record;
    m_hasSent = true;

    m_clouds.Update(seconds, m_data, blend.clouds, m_windVector);
    m_light.Update(record.light, viewDirection);
    m_sky.Update(seconds, m_data, blend);
    UpdateWater(seconds);
}

void CEnvironment::SendHaze(const EnvFog& fog) {
    m_detailScale = s_detailScale;
    GrDeviceSetHaze(fog.color, fog.nearDistance, fog.farDistance * m_detailScale);
    GrDeviceSetHazeRange(-fog.topHeight, -fog.bottomHeight);
}

void CEnvironment::SendWind(float seconds, const EnvWind& wind) {
    m_windSeconds += seconds;
    const float level = std::cos(wind.elevation);
    m_windVector = {std::cos(wind.direction) * level, std::sin(wind.direction) * level,
                    std::sin(wind.elevation)};
    // Gusts pull it toward a direction that wanders.
    const Coord3f whirl = MathNormalize(
        Coord3f(std::sin(2.223 * m_windSeconds), std::sin(3.223 * m_windSeconds + 0.1243123), 0));
    ModelSetWind(MathNormalize(m_windVector + (whirl - m_windVector) * wind.gust) * wind.speed);
}

void CEnvironment::UpdateWater(float seconds) {
    const EnvWater& water = m_current.water;
    const EnvLight& light = m_current.light;
    MapWaterSetPatternTexture(m_water, water.patternTexture);
    MapWaterSetPerturbTexture(m_water, water.perturbTexture);
    m_wantsReflection = MapWaterUpdate(
        m_water, seconds, light.GetSunDirection(), ScaleColor(light.sunColor, light.sunIntensity),
        {water.height, ENV_FAR_DISTANCE, MathNormalize(Coord2f{m_windVector.x, m_windVector.y}), water});
}

void CEnvironment::Render(const Coord3f& eye, TArray<HGrModel>& models) {
    m_clouds.Render(m_data, eye, models);
    m_sky.Render(models);
    if (m_fireworks) models.Add(m_fireworks->GetModel());
}

void CEnvironment::Fade(uint32_t fromTag, uint32_t toTag) {
    const auto from = m_data.tags.find(fromTag), to = m_data.tags.find(toTag);
    if (to == m_data.tags.end())
        return LogPrintf(LOG_ERROR, "EnvFade() could not find tagged environment %u", toTag);
    m_data.Get(from == m_data.tags.end() ? ENV_GLOBAL : from->second) = m_data.Get(to->second);
    m_clouds.Invalidate();
    m_sky.Invalidate();
}

bool CEnvironment::StartFireworks(const EnvFireworksDesc& desc) {
    if (m_fireworks) return false;
    m_fireworks.emplace(desc);
    m_beforeFireworks = std::exchange(m_data.global, EnvFireworksMakeNight(m_data.global));
    m_sky.Invalidate();
    return true;
}

void CEnvironment::StopFireworks() {
    if (!m_fireworks) return;
    m_fireworks.reset();
    m_data.global = m_beforeFireworks;
    // A fade may have changed the clouds since.
    m_clouds.Invalidate();
    m_sky.Invalidate();
}

float CEnvironment::GetWindStrength() const { return m_current.wind.speed / STRONG_WIND_SPEED; }

float CEnvironment::GetViewDistance() const {
    return m_current.fog.farDistance * (m_detailScale <= 1 ? m_detailScale : m_detailScale + 0.5f);
}
