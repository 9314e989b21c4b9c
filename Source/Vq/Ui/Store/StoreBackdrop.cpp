#include "Vq/Ui/Store/StoreBackdrop.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Sound/Snd.h"
#include "Vq/Ui/Store/Art/Assets.h"
#include "Vq/Ui/Store/Art/StoreMusic.h"
#include "Vq/Ui/Store/StoreFiles.h"
#include "Vq/Ui/Store/StoreParts.h"

namespace {

enum EScene : uint8_t { ROSE, WAVES, WHIRL, STAR, GARLAND };
constexpr FileId SCENE_FILES[CStoreBackdrop::SCENES] = {FILE_STORE_SCENE_ROSE, FILE_STORE_SCENE_WAVES,
                                                        FILE_STORE_SCENE_WHIRL, FILE_STORE_SCENE_STAR,
                                                        FILE_STORE_SCENE_GARLAND};

struct Look {
    EScene scene;
    Coord3f color;
};
constexpr Look LOOKS_OF_STATES[STORE_STATES] = {
    {ROSE, {4, 16, 97}},  {GARLAND, {95, 66, 22}}, {ROSE, {42, 41, 71}},    {ROSE, {4, 16, 97}},
    {ROSE, {0, 51, 153}}, {ROSE, {37, 75, 43}},    {ROSE, {0, 51, 153}},    {WHIRL, {60, 25, 39}},
    {ROSE, {77, 37, 26}}, {WAVES, {95, 66, 22}},   {GARLAND, {37, 75, 43}},
};

struct Chapter {
    Look look;
    int32_t music;
};
std::optional<Chapter> GetChapter(uint32_t item) {
    if (item <= STORE_ITEM_CHAPTER_1_MATCHES || item == STORE_ITEM_PATTERN_BOOK_1 ||
        StoreItemIsVariantOf(item, STORE_ITEM_CHAPTER_1_GILDED) ||
        StoreItemIsVariantOf(item, STORE_ITEM_CHAPTER_1_GLAZED))
        return Chapter{{ROSE, {4, 16, 97}}, STORE_MUSIC_CHAPTER_1};
    if (item <= STORE_ITEM_CHAPTER_2_MATCHES || item == STORE_ITEM_PATTERN_BOOK_2)
        return Chapter{{WAVES, {95, 66, 22}}, STORE_MUSIC_CHAPTER_2};
    if (item <= STORE_ITEM_CHAPTER_3_MATCHES || item == STORE_ITEM_PATTERN_BOOK_3)
        return Chapter{{STAR, {113, 63, 106}}, STORE_MUSIC_CHAPTER_3};
    if (item <= STORE_ITEM_SEQUEL) return Chapter{{WHIRL, {60, 25, 39}}, STORE_MUSIC_USUAL};
    return {};
}

uint8_t ToByte(float value) { return static_cast<uint8_t>(std::clamp(value, 0.f, 255.f)); }

}  // namespace

CStoreBackdrop::~CStoreBackdrop() { SndSetMusicContext(STORE_MUSIC_STATE, STORE_MUSIC_USUAL); }

void CStoreBackdrop::Choose(uint32_t state, uint32_t item) {
    const std::optional<Chapter> chapter = state == STORE_STATE_DISPLAY ? std::nullopt : GetChapter(item);
    if (chapter) SndSetMusicContext(STORE_MUSIC_STATE, chapter->music);
    const Look& look = chapter ? chapter->look : LOOKS_OF_STATES[state];
    m_color.target = look.color;
    for (size_t scene = 0; scene < SCENES; ++scene) m_scenes[scene].weight.target = scene == look.scene;
}

void CStoreBackdrop::Update(float seconds) {
    m_color.Step(seconds);
    for (size_t index = 0; index < SCENES; ++index) {
        Scene& scene = m_scenes[index];
        scene.weight.Step(seconds);
        if (!scene.model && ModelPreload(SCENE_FILES[index]))
            scene.model =
                ModelCreate(SCENE_FILES[index], {}, MODEL_CREATE_NO_IMPOSTOR | MODEL_CREATE_NO_HAZE);
    }
}

void CStoreBackdrop::Render(float seconds) {
    constexpr float fovRadians = 75 * MATH_PI / 180, farDistance = 1000, opacity = 0.4f;
    constexpr Coord3f eye = {-60, 0, 0};
    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW);
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, eye, {}, MODEL_UP);
    FrameSetProjection(m_store, fovRadians, farDistance);

    const auto [red, green, blue] = m_color.value;
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH,
                  0xFF000000 | ToByte(red) << 16 | ToByte(green) << 8 | ToByte(blue));
    ModelViewPush();
    ModelViewSet(eye, MathNormalize(-eye));
    for (const Scene& scene : m_scenes) {
        const uint8_t alpha = ToByte(scene.weight.value * opacity * 255);
        if (!scene.model || !alpha) continue;
        ModelSetAlpha(scene.model, alpha);
        ModelAnimate(scene.model, seconds, &m_drawList);
    }
    ModelViewPop();
    GrModelListSetCamera(m_drawList);
    GrDeviceRenderModels(m_drawList);
    m_drawList.Clear();
}

void CStoreBackdrop::AddContent(uint32_t state, const FrameMsgUpdateContent& update) const {
    if (!update.HasLayer(FRAME_CONTENT_BACKGROUND) || state == STORE_STATE_PROMO ||
        state == STORE_STATE_DISPLAY)
        return;
    const float uncovered = StoreStateHasCategory(state) ? STORE_TOP_BAR_HEIGHT : 0;
    RectF rect = update.frameRect;
    const float share = uncovered / rect.Height();
    rect.y1 -= uncovered;
    FrameAddMaterial(m_store, rect, StoreMaterialFromFile(PICTURE_STORE_BACKGROUND.fileId), {1, 1 - share},
                     {0, share}, FRAME_CONTENT_BACKGROUND);
}
