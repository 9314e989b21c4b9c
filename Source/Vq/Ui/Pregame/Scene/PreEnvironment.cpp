#include "Vq/Ui/Pregame/Scene/PreEnvironment.h"

#include "Base/File/PendingFile.h"
#include "Base/Rtl/Math.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Model/ModelReadFiles.h"
#include "Engine/Services/PostProc/PostProc.h"

namespace {

constexpr uint32_t SUN_COLOR = 0xFFFF98;
constexpr float HAZE_DEPTH = 5000;  // full haze below this altitude
constexpr float SLOW_SHARE = 0.05f;

void SetView(const Coord3f& eye, const Coord3f& target) {
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, eye, target, MODEL_UP);
}

bool HasHighDetail() {
    return GrDeviceGetMetric(GR_METRIC_CAPS) & GR_CAPS_PIXEL_SHADER_1_4 &&
           GrDeviceGetMetric(GR_METRIC_DETAIL) >= 2;
}

// Requests missing files. Returns the worst state among all.
EFileArrival RequestFiles(const PreChapter& chapter) {
    EFileArrival worst = FILE_READY;
    for (const PrePart& part : chapter.parts)
        if (!FileExists(part.file)) worst = std::max(worst, FileRequest(part.file));
    return worst;
}

}  // namespace

const PreChapter* PreEnvironmentFindChapter(uint32_t choice) {
    const PreChapter& chapter = PreChapterGet(choice);
    const EFileArrival arrival = RequestFiles(chapter);
    if (arrival == FILE_READY) return &chapter;
    const bool givesWay = arrival != FILE_FETCHING && choice < PRE_CHAPTER_DEFAULT;
    return givesWay ? PreEnvironmentFindChapter(PRE_CHAPTER_DEFAULT) : nullptr;
}

// Creation and destruction

PreEnvironment::PreEnvironment(const PreChapter& chapter) : m_chapter(chapter) {
    TArray<FileId> files;
    for (const PrePart& part : chapter.parts) files.Add(part.file);
    const std::shared_ptr<void> held = ModelReadFiles(files);
    for (const auto& [role, file] : chapter.parts) {
        uint32_t flags = MODEL_CREATE_NO_IMPOSTOR | MODEL_CREATE_NO_TEXTURE_WAIT;
        if (role == PRE_ROLE_SKY || !chapter.hazesModels) flags |= MODEL_CREATE_NO_HAZE;
        if (role == PRE_ROLE_FLOCK)
            m_flock.emplace(file, flags, chapter.hasPlainBirds ? uint32_t{MODEL_CREATE_NO_IMPOSTOR} : flags);
        else
            m_parts.Add({role, ModelCreate(file, {}, flags)});
    }
    if (const HModel camera = Find(PRE_ROLE_CAMERA)) ModelPlaySequence(camera, PRE_SEQUENCE_CAMERA);

    m_spot = FindSpot();
    for (const auto& [role, model] : m_parts)
        if (role == PRE_ROLE_PLATFORM || role == PRE_ROLE_COMPANION)
            ModelSetPositionForward(model, m_spot.position, m_spot.forward);

    if (chapter.water) {
        m_water = MapWaterCreate();
        MapWaterSetPatternTexture(*m_water, PRE_FILE_WATER_PATTERN);
        MapWaterSetPerturbTexture(*m_water, PRE_FILE_WATER_RIPPLES);
        MapWaterSetReflectQuality(*m_water, WATER_QUALITY_HIGH);
    }

    AddLight(chapter.light, {});
    if (!chapter.characterLights.empty()) m_lightZone = GrLightZoneCreate(true);
    for (const PreLight& light : chapter.characterLights) AddLight(light, m_lightZone);
    PostProcClearEffects();
}

PreEnvironment::~PreEnvironment() {
    PostProcClearEffects();
    if (m_chapter.hasWind) ModelSetWind({});
}

HModel PreEnvironment::Find(EPreRole role) const {
    const auto part = std::ranges::find(m_parts, role, &Part::role);
    return part == m_parts.end() ? nullptr : part->model;
}

// The origin if the file lacks the point.
PreSpot PreEnvironment::FindSpot() {
    TArray<Coord3f> positions, directions;
    size_t chosen = 0;
    if (const HModel spots = Find(PRE_ROLE_SPOTS)) {
        constexpr float pastItsEnd = 100;
        ModelPlaySequence(spots, PRE_SEQUENCE_TAKE_SPOTS, MODEL_PLAY_CUT | MODEL_PLAY_ONCE);
        for (const float seconds : {0.0f, pastItsEnd})
            ModelAnimate(spots, seconds, &m_models, MODEL_ANIMATE_NO_DRAW);
        ModelGetLinkPoints(spots, PRE_POINT_MOVING, positions, &directions);
        chosen = 3;
    } else {
        ModelAnimate(Find(PRE_ROLE_MAIN), 0, &m_models, MODEL_ANIMATE_NO_DRAW);
        ModelGetLinkPoints(Find(PRE_ROLE_MAIN), PRE_POINT_SPOT, positions, &directions);
    }
    if (chosen >= positions.Count()) return {};
    return {positions[chosen], PreLevel(directions[chosen])};
}

void PreEnvironment::AddLight(const PreLight& light, const HGrLightZone& zone) {
    const HGrLight& made =
        m_lights.Emplace(GrLightCreate(GR_LIGHT_DIRECTIONAL, light.color, light.intensity, zone));
    GrLightSetAmbientColor(made, light.ambientColor, light.ambientIntensity);
    GrLightSetDirection(made, light.direction);
}

// For each frame

std::optional<PreCameraView> PreEnvironment::GetCamera(float seconds) {
    const HModel path = Find(PRE_ROLE_CAMERA);
    if (!path) return {};
    ModelAnimate(path, seconds, nullptr);
    const ModelCameraView view = ModelGetCamera(path, 0);
    return PreCameraView{-view.position, -view.position - MODEL_FORWARD, view.value};
}

void PreEnvironment::Render(float seconds, const Coord3f& eye, const Coord3f& target) {
    // Portraits and dolls are drawn between frames of the scene, and must have no haze.
    const CGrHazeScope haze;
    GrDeviceSetHaze(m_chapter.haze.color, m_chapter.haze.nearDistance, m_chapter.haze.farDistance);
    GrDeviceSetHazeRange(HAZE_DEPTH - 1, HAZE_DEPTH);
    PostProcSetBloom(m_chapter.bloom, true);
    PostProcUpdate(seconds);
    if (m_chapter.hasWind) UpdateWind(seconds);
    if (m_character) FollowCharacter();
    UpdateOverlays();

    const bool mirrors = m_water && MapWaterUpdate(*m_water, seconds, m_chapter.light.direction, SUN_COLOR,
                                                   {.look = *m_chapter.water});
    if (mirrors) {
        Collect(PASS_REFLECTION, seconds, eye, target);
        MapWaterRenderPrepare(*m_water, m_models);
        m_models.Clear();
    }
    Collect(mirrors ? PASS_AFTER_REFLECTION : PASS_MAIN, seconds, eye, target);
    PostProcRender(m_models, m_overlays, m_chapter.clearColor);
    m_models.Clear();
    m_overlays.Clear();
}

void PreEnvironment::FollowCharacter() {
    if (const HModel companion = Find(PRE_ROLE_COMPANION)) ModelSetScale(companion, m_character->GetScale());
    if (const HModel onHead = Find(PRE_ROLE_ON_HEAD)) {
        constexpr float usualHeight = 60;
        m_headPositions.Clear();
        m_headDirections.Clear();
        m_character->GetLinkPoints(UI_CH_POINT_HEAD, m_headPositions, &m_headDirections);
        if (m_headPositions.IsEmpty())
            ModelSetPositionForward(onHead, m_spot.position + MODEL_UP * usualHeight, MODEL_FORWARD);
        else
            ModelSetPositionForward(onHead, m_headPositions[0], PreLevel(m_headDirections[0]));
    }
}

void PreEnvironment::UpdateOverlays() {
    const HGrTexture picture = PostProcGetSurface(POST_SURFACE_SCENE);
    if (std::exchange(m_picture, picture) == picture) return;
    for (const auto& [role, model] : m_parts)
        if (role == PRE_ROLE_OVERLAY) ModelSetTexture(model, PRE_BLIT_PICTURE, picture);
}

// The wind changes direction, but not strength.
void PreEnvironment::UpdateWind(float seconds) {
    constexpr float strength = 5.6f;
    m_windSeconds += seconds;
    const Coord3f way = {float(std::sin(2.223 * m_windSeconds)),
                         float(std::sin(3.223 * m_windSeconds + 0.1243123)), 0};
    ModelSetWind(MathNormalize(way) * strength);
}

bool PreEnvironment::IsNear(EPreRole role, EPass pass) const {
    switch (role) {
        case PRE_ROLE_MAIN:
        case PRE_ROLE_SCENERY:
        case PRE_ROLE_SLOW:
        case PRE_ROLE_PLATFORM: return true;
        case PRE_ROLE_LOW_DETAIL: return !HasHighDetail();
        case PRE_ROLE_HIGH_DETAIL: return HasHighDetail();
        case PRE_ROLE_COMPANION:
        case PRE_ROLE_ON_HEAD: return m_character && pass != PASS_REFLECTION;
        case PRE_ROLE_OVERLAY: return m_picture && pass != PASS_REFLECTION;
        default: return false;
    }
}

void PreEnvironment::Collect(EPass pass, float seconds, Coord3f eye, Coord3f target) {
    if (pass == PASS_REFLECTION) {
        eye.z = -eye.z;
        target.z = -target.z;
    }
    const CGrTransformScope view(GR_TRANSFORM_VIEW);
    SetView(eye, target);
    ModelViewSet(eye, MathNormalize(target - eye));
    // The reflection pass has already advanced what the water mirrors.
    const float mirroredSeconds = pass == PASS_AFTER_REFLECTION ? 0 : seconds;
    for (const auto& [role, model] : m_parts) {
        if (!IsNear(role, pass)) continue;
        const float step = IsNear(role, PASS_REFLECTION) ? mirroredSeconds : seconds;
        ModelAnimate(model, role == PRE_ROLE_SLOW ? step * SLOW_SHARE : step,
                     role == PRE_ROLE_OVERLAY ? &m_overlays : &m_models);
    }
    if (m_character) m_character->AppendModels(m_models);
    if (m_flock) m_flock->Animate(mirroredSeconds, m_models);
    GrModelListSetCamera(m_models);
    GrModelListSetCamera(m_overlays);

    // Sky and water lie around the origin, so they are drawn as if the camera stood above it.
    const size_t nearCount = m_models.Count();
    if (const HModel sky = Find(PRE_ROLE_SKY)) ModelAnimate(sky, mirroredSeconds, &m_models);
    if (m_water && pass != PASS_REFLECTION) MapWaterCollectModels(*m_water, m_models);
    const Coord3f aside = {eye.x, eye.y, 0};
    SetView(eye - aside, target - aside);
    GrModelListSetCamera(std::span(m_models).subspan(nearCount));
}
