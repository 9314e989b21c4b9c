#include "Engine/Map/Environment/EnvClouds.h"

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Effects/EffectVertex.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Img/ImgMip.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Engine/Map/Environment/EnvSky.h"

namespace {

constexpr float DIAMETER = 56144;
constexpr float CROSSING_DISTANCE = 500;  // a sheet fades when the eye comes this near to its altitude
constexpr float DRIFT_PER_SECOND = 0.01f;
constexpr int32_t ALPHA_TEXTURES_MAX = 5;
constexpr uint32_t ALPHA_SIDE_MAX = 1024;
constexpr uint32_t SORT_ORDER = 8;
constexpr uint32_t WHITE = 0xFFFFFF;
enum ESlot : int32_t { SLOT_CLOUDS, SLOT_ALPHA };

// The clouds fade towards the disc's rim.
HGrGeoset MakeDisc() {
    constexpr uint32_t rings = 7;
    TArray<EffectVertex> vertices;
    for (uint32_t ring = 0; ring < rings; ++ring) {
        const float part = float(ring) / (rings - 1);
        const uint32_t alpha = (1 - part * part) * 255;
        for (uint32_t i = 0; i < GR_RING_VERTICES; ++i) {
            const Coord2f uv = GrRingGetDirection(i) * (part / 2);
            vertices.Add({{uv.x * DIAMETER, uv.y * DIAMETER, 0}, alpha << 24 | WHITE, uv});
        }
    }
    return GrGeosetCreate(EFFECT_FVF, vertices, GrRingMakeIndices(rings));
}

HGrMaterial MakeMaterial(const HGrTexture& clouds, const HGrTexture& alpha) {
    constexpr uint32_t texture = DDI_ARG_TEXTURE_COLOR | DDI_ARG_TEXTURE_ALPHA;
    constexpr EGrTexOp times = GR_TEXOP_MODULATE;
    GrPass pass = {GR_TEXOP_BLEND,
                   {{clouds, texture | DDI_ARG_DIFFUSE_ALPHA, times, times,
                     GR_TEXFLAG_TRANSFORM | GR_TEXFLAG_MIP_BLENDED, 0, SLOT_CLOUDS},
                    {nullptr, DDI_ARG_CONSTANT_ALPHA, GR_TEXOP_KEEP, times}}};
    if (alpha)
        pass.stages.Insert(
            1, {alpha, texture, times, times, GR_TEXFLAG_TRANSFORM | GR_TEXFLAG_CLAMP, 0, SLOT_ALPHA});
    return GrMaterialCreatePasses({&pass, 1}, GR_MATERIAL_DISABLE_CULLING | GR_MATERIAL_NO_DEPTH_WRITE,
                                  SORT_ORDER);
}

}  // namespace

CImage EnvCloudAlphaBuild(const EnvClouds& clouds, const TrnGround& ground) {
    const auto getSide = [](uint32_t tiles) { return std::min(std::bit_ceil(tiles / 2), ALPHA_SIDE_MAX); };
    const Coord2u dims = {getSide(ground.dims.x), getSide(ground.dims.y)};
    const float band = 2 * clouds.fadeBand * clouds.altitude;
    CImage image(GR_FORMAT_ARGB8888, dims);
    auto* texel = reinterpret_cast<uint32_t*>(image.GetBits().data());
    for (uint32_t y = 0; y < dims.y; ++y) {
        for (uint32_t x = 0; x < dims.x; ++x) {
            const float room =
                clouds.altitude +
                ground.heights[Coord2i(x * ground.dims.x / dims.x, y * ground.dims.y / dims.y)];
            const float alpha = room >= band ? 1 : room > 0 ? room / band : 0;
            *texel++ = uint32_t(alpha * 255) << 24 | WHITE;
        }
    }
    return image;
}

CEnvClouds::CEnvClouds(const RectF& mapRect, const EnvData& data, const TrnGround* ground)
    : m_mapRect(mapRect), m_geoset(MakeDisc()) {
    if (ground) {
        AddAlphaTexture(data.global.clouds, *ground);
        for (const EnvLocated& place : data.located)
            if (place.flags & ENV_FLAG_CLOUDS) AddAlphaTexture(place.record.clouds, *ground);
    }
    const HGrTexture blank = GrBuildColorTexture(0);
    m_blankModels.Add(GrBuildBlankModel(EFFECT_FVF, MakeMaterial(blank, {})));
    if (m_alphaTextures.empty()) return;
    const HGrMaterial thinned = MakeMaterial(blank, m_alphaTextures.begin()->second);
    if (!GrDeviceIsCreated() || GrDeviceValidateMaterial(thinned))
        m_blankModels.Add(GrBuildBlankModel(EFFECT_FVF, thinned));
    else
        m_alphaTextures.clear();
}

void CEnvClouds::AddAlphaTexture(const EnvClouds& clouds, const TrnGround& ground) {
    if (clouds.texture.IsEmpty() || clouds.fadeBand == 0 || m_alphaTextures.contains(clouds.altitude)) return;
    if (m_alphaTextures.size() == ALPHA_TEXTURES_MAX)
        return LogPrintf(LOG_PERF, "Maps can have a maximum of %d cloud alpha textures.", ALPHA_TEXTURES_MAX);
    CImage pixels = EnvCloudAlphaBuild(clouds, ground);
    ImgMipGenerate(pixels, 1);
    CImage blocks(GR_FORMAT_DXT5, pixels.GetDims());
    ImgBlt(blocks, pixels);
    m_alphaTextures[clouds.altitude] = GrTextureCreate(std::move(blocks));
}

HGrModel CEnvClouds::MakeModel(const EnvClouds& clouds) const {
    if (clouds.texture.IsEmpty()) return {};
    const auto alpha = m_alphaTextures.find(clouds.altitude);
    const HGrMaterial material = MakeMaterial(GrTextureCreateFromFile(clouds.texture),
                                              alpha == m_alphaTextures.end() ? nullptr : alpha->second);
    return GrBuildModel(m_geoset, material, GR_MODEL_LAYER_SKY);
}

void CEnvClouds::Update(float seconds, const EnvData& data, const EnvSelection& selection,
                        const Coord3f& wind) {
    const bool isNew = !std::exchange(m_selection, selection).HasSameIds(selection);
    for (size_t i = 0; i < selection.count; ++i) {
        const EnvClouds& clouds = data.Get(selection.shares[i].id).clouds;
        if (isNew) m_models[i] = MakeModel(clouds);
        const double way = selection.shares[i].weight * clouds.drift * seconds * DRIFT_PER_SECOND;
        m_offset += {wind.x * way, wind.y * way};
    }
}

void CEnvClouds::Render(const EnvData& data, const Coord3f& eye, TArray<HGrModel>& models) {
    if (std::exchange(m_isFirstFrame, false)) models.Append(m_blankModels);
    const RectF& map = m_mapRect;
    for (size_t i = 0; i < m_selection.count; ++i) {
        const HGrModel& model = m_models[i];
        if (!model) continue;
        const EnvClouds& clouds = data.Get(m_selection.shares[i].id).clouds;
        const float fade = std::min(std::abs(eye.z + clouds.altitude) / CROSSING_DISTANCE, 1.0f);
        const uint8_t alpha =
            MathFloorToInt(fade * fade * clouds.opacity * m_selection.shares[i].weight * 255);
        if (!alpha) return;

        const auto getShift = [&](double offset, float at) {
            return float(std::fmod((offset + at / DIAMETER) * clouds.scale, 1.0));
        };
        GrModelSetTexMatrix(model, SLOT_CLOUDS,
                            GrMatrixFromTexRows({clouds.scale, 0, getShift(m_offset.x, eye.x)},
                                                {0, clouds.scale, getShift(m_offset.y, eye.y)}));
        GrModelSetTexMatrix(
            model, SLOT_ALPHA,
            GrMatrixFromTexRows({DIAMETER / map.Width(), 0, (eye.x - map.x0) / map.Width()},
                                {0, -DIAMETER / map.Height(), (map.y1 - eye.y) / map.Height()}));
        GrModelSetAlpha(model, alpha);
        GrModelPlace(model, {0, 0, -clouds.altitude});
        models.Add(model);
    }
}
