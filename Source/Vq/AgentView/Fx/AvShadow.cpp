#include "Vq/AgentView/Fx/AvShadow.h"

#include "Base/Rtl/List.h"
#include "Engine/Gr/Device/GrOffscreen.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Map/Map.h"
#include "Engine/Map/MapOverlay.h"
#include "Vq/AgentView/Fx/Assets.h"

namespace {

constexpr float RADIUS_MAX = 150, HEIGHT_MAX = 200;
constexpr float FADE_DISTANCE = 1000, SWITCH_SECONDS = 0.25f;
constexpr uint32_t SCRATCH_SIZE = 256;
constexpr uint32_t OVERLAY_FLAGS = MAP_OVERLAY_TINTED | MAP_OVERLAY_DARKENS;

constexpr struct {
    uint32_t silhouettes, textureSize;
    float distanceMax;
} TYPES[AV_SHADOW_TYPES] = {{0, 0, 1500}, {0, 0, 1500}, {1, 128, 1500}, {9, 128, 1500}, {32, 256, 2500}};

// The size of a silhouette. It grows at once, but shrinks only after a while.
class CRoom {
public:
    // Returns whether the size has changed.
    bool Fit(Coord2f needed) {
        constexpr float SPARE = 10;
        constexpr uint32_t FRAMES_TO_SHRINK = 500;
        const bool grows = needed.x > radius || needed.y > height || !radius;
        if (needed.x > radius || !radius) radius = needed.x + SPARE;
        if (needed.y > height) height = needed.y + SPARE;
        m_lately = {std::max(m_lately.x, needed.x), std::max(m_lately.y, needed.y)};
        if (!grows && ++m_frames < FRAMES_TO_SHRINK) return false;
        if (!grows) std::tie(radius, height) = std::pair(std::max(m_lately.x, 1.0f), m_lately.y);
        m_lately = {};
        m_frames = 0;
        return true;
    }

    float radius = 0, height = 0;

private:
    Coord2f m_lately = {};
    uint32_t m_frames = 0;
};

}  // namespace

class CShadow final : public CHandleObject {
public:
    ~CShadow();

    TLink<CShadow> link;  // not linked if the character is too big for a silhouette
    HMapOverlay overlay;
    HGrTexture silhouette;  // from the pool
    Coord3f position = {};
    bool isControlled = false;
    bool needsSize = true;
    CRoom room;

    float fade = 1, fadeRate = 0;  // requested by AvShadowFade
    float switchFade = 1;
    bool isSwitching = false;
    bool isUpdated = false;  // since the last AvShadowUpdateAll
};

namespace {

struct Shadows {
    const float elevation =
        std::clamp(MapGetSunParams(MAP_SUN_GLOBAL).sunElevation, 40 * MATH_PI / 180, 85 * MATH_PI / 180);
    const float sine = std::sin(elevation), cosine = std::cos(elevation);
    const HGrTexture blob = GrTextureCreateFromFile(PICTURE_BLOB_SHADOW, GR_TEXTURE_NO_MIPS);

    // Silhouettes are rendered into this larger texture. Copying them to a smaller one softens their edges.
    HGrTexture scratch;
    HGrModel scratchQuad;
    size_t silhouetteCount = 0;
    TArray<HGrTexture> freeTextures;

    TList<CShadow, &CShadow::link> all;
    TArray<std::pair<float, CShadow*>> ranking;
    TArray<HGrModel> models;
};

uint32_t s_type = 3;
bool s_isBlobsOnly = false;
std::optional<Shadows> s_shadows;

CShadow& Get(const HShadow& shadow) { return *HandleGetObject(shadow); }

void SetSilhouette(CShadow& shadow, bool isSilhouette) {
    TArray<HGrTexture>& pool = s_shadows->freeTextures;
    if (isSilhouette == bool(shadow.silhouette) || (isSilhouette && pool.IsEmpty())) return;
    if (isSilhouette)
        shadow.silhouette = pool.Pop();
    else
        pool.Add(std::exchange(shadow.silhouette, nullptr));
    shadow.needsSize = true;
    shadow.overlay = nullptr;
}

// Finds shadows that aren't of the right kind for their distance.
void Rank(const Coord3f& reference) {
    auto& ranking = s_shadows->ranking;
    ranking.Clear();
    for (CShadow& shadow : s_shadows->all)
        ranking.Add({shadow.isControlled ? -1 : MathLengthSq(shadow.position - reference), &shadow});
    const auto cut = ranking.begin() + std::min(s_shadows->silhouetteCount, ranking.Count());
    // At equal distances a silhouette remains one.
    std::ranges::nth_element(ranking, cut, {}, [](const auto& entry) {
        return std::pair(entry.first, !entry.second->silhouette);
    });
    for (auto entry = ranking.begin(); entry != ranking.end(); ++entry)
        entry->second->isSwitching = (entry < cut) != bool(entry->second->silhouette);
}

// Changes to blobs come first, since they free textures.
void Switch() {
    for (const bool becomesSilhouette : {false, true})
        for (CShadow& shadow : s_shadows->all) {
            if (!shadow.isSwitching || bool(shadow.silhouette) == becomesSilhouette) continue;
            SetSilhouette(shadow, becomesSilhouette);
            shadow.isSwitching = false;
        }
}

void BuildPool() {
    Shadows& shadows = *s_shadows;
    for (CShadow& shadow : shadows.all) {
        SetSilhouette(shadow, false);
        shadow.isSwitching = false;
    }
    const bool hasTargets = GrDeviceGetMetric(GR_METRIC_CAPS) & GR_CAPS_RENDER_TARGETS;
    shadows.silhouetteCount = hasTargets && !s_isBlobsOnly ? TYPES[s_type].silhouettes : 0;
    shadows.freeTextures.Clear();
    shadows.scratch = nullptr;
    shadows.scratchQuad = nullptr;
    if (!shadows.silhouetteCount) return;

    const uint32_t size = TYPES[s_type].textureSize;
    while (shadows.freeTextures.Count() < shadows.silhouetteCount)
        shadows.freeTextures.Add(GrTextureCreateRenderTarget({size, size}));
    GrDevicePreloadTextures(shadows.freeTextures);
    shadows.scratch = GrTextureCreateRenderTarget({SCRATCH_SIZE, SCRATCH_SIZE});
    const HGrMaterial material =
        GrMaterialCreate({{shadows.scratch, GR_TEXOP_LOAD, GR_TEXFLAG_CLAMP}},
                         GR_MATERIAL_NO_HAZE | GR_MATERIAL_NO_DEPTH_TEST | GR_MATERIAL_DISABLE_CULLING);
    shadows.scratchQuad = GrBuildQuadModel({-1, -1, 1, 1}, 0.5f, GR_BUILD_UV_TEXTURE, material);
    GrModelPlace(shadows.scratchQuad, {});
    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW);
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {-1, -1, 1, 1}, 1);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrModelSetCamera(shadows.scratchQuad);
}

float GetVisibility(CShadow& shadow, const AvShadowStep& step) {
    const float switchStep = step.seconds / SWITCH_SECONDS;
    shadow.switchFade =
        std::clamp(shadow.switchFade + (shadow.isSwitching ? -switchStep : switchStep), 0.0f, 1.0f);
    shadow.fade = std::max(shadow.fade - shadow.fadeRate * step.seconds, 0.0f);
    const float far = AvShadowGetDistanceMax();
    return std::max(
        std::min({(far - step.cameraDistance) / (far - FADE_DISTANCE), shadow.fade, shadow.switchFade}),
        0.0f);
}

// The shadow's effect on each colour, which is stronger for a bright sun and a dark sky.
MapOverlayColor GetColor(float visibility) {
    const EnvLight& light = MapGetSunParams(MAP_SUN_HERE);
    const Coord3f color = {float(light.sunColor >> 16 & 0xFF), float(light.sunColor >> 8 & 0xFF),
                           float(light.sunColor & 0xFF)};
    const float luminance = MathDot(color, {0.212671f, 0.71516f, 0.072169f}) * light.sunIntensity;
    const float kept = std::clamp(1 - luminance / 255 + light.ambientIntensity, 0.0f, 0.75f);
    const auto getChannel = [&](float channel) {
        return uint8_t(MathRound((255 - kept * channel) * visibility));
    };
    return {getChannel(color.x), getChannel(color.y), getChannel(color.z), 255};
}

void SizeBlob(CShadow& shadow, const HModel& model) {
    if (!std::exchange(shadow.needsSize, false)) return;
    const float size = ModelGetBoundingCylinder(model, 1).radius * ModelGetScale(model) * 0.75f;
    shadow.overlay = MapOverlayCreate(std::min(size, RADIUS_MAX), {{s_shadows->blob, OVERLAY_FLAGS}});
}

void SizeSilhouette(CShadow& shadow) {
    if (std::exchange(shadow.needsSize, false)) shadow.room = {};
    const GrCylinder bounds = GrBoundGetModelsCylinder(s_shadows->models, shadow.position);
    const auto limit = [](float value, float max) { return std::fmin(std::fmax(value, 0.0f), max); };
    if (!shadow.room.Fit(
            {limit(bounds.radius, RADIUS_MAX), limit(shadow.position.z - bounds.low, HEIGHT_MAX)}))
        return;
    const float radius = shadow.room.radius,
                length = shadow.room.height * s_shadows->cosine / s_shadows->sine;
    const RectF rect = {-radius, -radius, radius + length, radius};
    if (shadow.overlay)
        MapOverlaySetRect(shadow.overlay, rect);
    else
        shadow.overlay = MapOverlayCreateRect(rect, {{shadow.silhouette, OVERLAY_FLAGS}});
}

void LookFromSun(const CShadow& shadow) {
    constexpr float DEPTH = 25'000;
    const Shadows& shadows = *s_shadows;
    const float radius = shadow.room.radius, halfHeight = shadow.room.height / 2;
    const float halfWidth = radius * shadows.sine + halfHeight * shadows.cosine;
    const Coord3f middle = shadow.position - Coord3f{0, 0, halfHeight};
    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW);
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {-halfWidth, -radius, halfWidth, radius}, DEPTH);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, middle - Coord3f{shadows.cosine, 0, shadows.sine} * (DEPTH / 2),
                      middle, {0, 1, 0});
    GrModelListSetCamera(shadows.models);
}

void DrawSilhouette(const CShadow& shadow) {
    // The rim stays empty, since the texture's edge is stretched over the ground around it.
    constexpr float RIM = 0.01015625f;
    LookFromSun(shadow);
    {
        const CGrOffscreenScope offscreen(s_shadows->scratch);
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH);
        GrDeviceSetViewport({RIM, RIM, 1 - RIM, 1 - RIM});
        // Haze that begins at the camera paints every model white, and keeps the holes in its materials.
        GrDeviceSetHaze(0xFFFFFFFF, 1.0f / 1024, 1 + 1.0f / 1024);
        GrDeviceRenderModels(s_shadows->models);
    }
    const CGrOffscreenScope offscreen(shadow.silhouette);
    GrDeviceRenderModels({&s_shadows->scratchQuad, 1});
}

}  // namespace

CShadow::~CShadow() { SetSilhouette(*this, false); }

void AvShadowInit() {
    s_shadows.emplace();
    BuildPool();
}

void AvShadowShutdown() {
    ASSERT(!s_shadows || s_shadows->all.IsEmpty());
    s_shadows.reset();
}

uint32_t AvShadowGetType() { return s_type; }

void AvShadowSetType(uint32_t type) {
    ASSERT(type < AV_SHADOW_TYPES);
    if (std::exchange(s_type, type) != type && s_shadows) BuildPool();
}

void AvShadowSetBlobsOnly(bool isOn) {
    if (std::exchange(s_isBlobsOnly, isOn) != isOn && s_shadows) BuildPool();
}

float AvShadowGetDistanceMax() { return TYPES[s_type].distanceMax; }

HShadow AvShadowCreate(const HModel& model, const Coord3f& position, bool isControlled) {
    const HShadow handle = HandleCreate<CShadow>();
    CShadow& shadow = Get(handle);
    shadow.position = position;
    shadow.isControlled = isControlled;
    const ModelBounds bounds = ModelGetBoundingCylinder(model, 0);
    const float scale = ModelGetScale(model);
    if (bounds.radius * scale >= RADIUS_MAX || (bounds.upper - bounds.lower) * scale >= HEIGHT_MAX)
        return handle;

    // Some free textures are reserved for shadows that are changing into silhouettes.
    size_t promised = 0;
    for (const CShadow& other : s_shadows->all) promised += other.isSwitching && !other.silhouette;
    s_shadows->all.LinkTail(shadow);
    SetSilhouette(shadow, s_shadows->freeTextures.Count() > promised);
    if (isControlled) {
        Rank(position);
        Switch();
    }
    return handle;
}

bool AvShadowUpdate(const HShadow& handle, const HModel& model, const AvShadowStep& step) {
    CShadow& shadow = Get(handle);
    shadow.position = step.position;
    shadow.isUpdated = true;
    const float visibility = GetVisibility(shadow, step);
    if (!(visibility > 0)) {
        AvShadowHide(handle);
        return false;
    }

    if (shadow.silhouette) {
        ModelAnimate(model, step.seconds * step.animationSpeed, &s_shadows->models,
                     MODEL_ANIMATE_KEEP_DETAIL | MODEL_ANIMATE_HIDE_PARTICLES);
        SizeSilhouette(shadow);
        DrawSilhouette(shadow);
        s_shadows->models.Clear();
    } else {
        SizeBlob(shadow, model);
    }
    MapOverlaySetPosition(shadow.overlay, {step.position.x, step.position.y, step.plane});
    MapOverlaySetColor(shadow.overlay, GetColor(visibility));
    MapOverlayShow(shadow.overlay);
    return bool(shadow.silhouette);
}

void AvShadowHide(const HShadow& shadow) {
    if (Get(shadow).overlay) MapOverlayHide(Get(shadow).overlay);
}

void AvShadowFade(const HShadow& shadow, float seconds) {
    Get(shadow).fade = 1;
    Get(shadow).fadeRate = seconds > 0 ? 1 / seconds : 0;
}

void AvShadowUpdateProximity(const Coord3f& reference) {
    for (const CShadow& shadow : s_shadows->all)
        if (shadow.isSwitching) return;
    Rank(reference);
}

// A shadow that isn't drawn doesn't fade, and mustn't delay the others.
void AvShadowUpdateAll() {
    bool isReady = true;
    for (CShadow& shadow : s_shadows->all)
        isReady &= !(std::exchange(shadow.isUpdated, false) && shadow.isSwitching && shadow.switchFade > 0);
    if (isReady) Switch();
}
