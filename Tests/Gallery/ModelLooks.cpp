// What the model module does to a model: detail levels, impostors, effects, fades and display modes.
#include <memory>

#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Model/Model.h"
#include "Sandbox/Content/Model/ModelFiles.h"
#include "Sandbox/Content/Things/Things.h"
#include "Tests/Engine/Model/Fixture/ModelStage.h"
#include "Tests/Gallery/Gallery.h"
#include "Tests/Gallery/Stage.h"

namespace {

constexpr float STEP = GALLERY_FRAME_MS / 1000.0f;

class CShow {
public:
    CShow(const Coord3f& eye, const Coord3f& target) : m_eye(eye), m_target(target) {
        ModelEffectsLoad(MODEL_FILE_EFFECTS);
        ModelImpostorsInit();
        GrLightSetAmbientColor(m_sun, 0xFF9098B0, 0.8f);
    }
    ~CShow() {
        m_models.Clear();
        ModelImpostorsRelease();
        ModelShutdown();
    }

    // `seenFrom` is the distance for which its detail is chosen.
    HModel Add(FileId id, const Coord3f& position, float seenFrom = 0) {
        m_models.Add({ModelCreate(id, position, MODEL_CREATE_NO_TEXTURE_WAIT), position, seenFrom});
        ModelPlaySequence(m_models.Top().model, MODEL_SEQUENCE_REST, MODEL_PLAY_CUT);
        return m_models.Top().model;
    }

    void Draw() {
        GrTransformIdentity(GR_TRANSFORM_PROJECTION);
        GrTransformPerspectiveScreen(GR_TRANSFORM_PROJECTION, 0.5f, 16000, GR_PERSPECTIVE_VERTICAL);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        GrTransformLookAt(GR_TRANSFORM_VIEW, m_eye, m_target, UP);
        ModelUpdate(STEP);
        TArray<HGrModel> list = {m_ground};
        for (const auto& [model, position, seenFrom] : m_models) {
            ModelViewSet(seenFrom ? position + Coord3f{0, seenFrom, 0} : m_eye, m_target - m_eye);
            ModelAnimate(model, STEP, &list);
        }
        GrModelListSetCamera(list);
        GrDeviceRenderModels(list);
    }

private:
    struct Shown {
        HModel model;
        Coord3f position;
        float seenFrom;
    };
    const Coord3f m_eye, m_target;
    TArray<Shown> m_models;
    const HGrLight m_sun = MakeSun(MathNormalize(Coord3f{0.5f, -0.7f, 0.6f}), 0xFFFFF0D8, 0.75f);
    const HGrModel m_ground =
        GrModelCreate({{GrBuildBox({-6000, -9000, 1}, {6000, 4000, 2}), GrBuildColorMaterial(0xFF4A5C40)}});
};

GalleryScene Play(const std::shared_ptr<CShow>& show, uint32_t frames = 4) {
    return {frames, [show] { show->Draw(); }};
}

}  // namespace

// At the back the effects, one by one and all together; in front fading, and a binary material with both.
GALLERY_SCENE(ModelEffects) {
    const auto show = std::make_shared<CShow>(Coord3f{0, 400, -230}, Coord3f{0, 0, -15});
    const TArray<uint32_t> effects[] = {
        {},
        {MODEL_EFFECT_AFFLICTED},
        {MODEL_EFFECT_SELECTED},
        {MODEL_EFFECT_HIT},
        {MODEL_EFFECT_COLORED},
        {MODEL_EFFECT_COLORED, MODEL_EFFECT_SELECTED, MODEL_EFFECT_AFFLICTED}};
    const FileId orb =
        CModelStage::Store({.meshes = {{ShapeBall({16, 16, 16}, 24).Mapped().Moved(At(0, 0, 16)),
                                        LookLustre(MODEL_FILE_MIASMA)}}});
    for (size_t i = 0; i < std::size(effects); ++i) {
        const float x = 62 * float(i) - 155;
        for (const HModel& model :
             {show->Add(MODEL_FILE_SPROUT, {x * 1.15f, -100, 0}, 1), show->Add(orb, {x, -20, 0}, 1)}) {
            ModelSetShaderParam(model, MODEL_PARAM_EFFECT_COLOR, {0.1f, 0.4f, 1, 1});
            for (const uint32_t effect : effects[i]) ModelAddEffect(model, effect);
        }
        ModelSetAlpha(show->Add(i < 4 ? MODEL_FILE_SPROUT : orb, {x * 0.75f, 110, 0}, 1),
                      static_cast<uint8_t>(200 - 50 * (i % 4)));
    }
    return Play(show);
}

// At the back the three detail levels, the two texture views, normals and skinning; in front what a
// prop's files say.
GALLERY_SCENE(ModelDisplayModes) {
    const auto show = std::make_shared<CShow>(Coord3f{0, 400, -230}, Coord3f{0, 0, -15});
    auto addSprout = [&, x = -250.0f](float seenFrom = 1) mutable {
        return show->Add(MODEL_FILE_SPROUT, {x += 63, -100, 0}, seenFrom);
    };
    for (const float distance : {1, 800, 2000}) addSprout(distance);
    for (const EModelTextureView view : {MODEL_VIEW_FLAT, MODEL_VIEW_MIP_LEVELS})
        ModelSetTextureView(addSprout(), view);
    for (const EModelDisplayMode mode : {MODEL_DISPLAY_NORMALS, MODEL_DISPLAY_SKIN_WEIGHTS})
        ModelSetDisplayMode(addSprout(), mode);

    ModelDesc stone = {
        .meshes = {{ShapeBall({12, 12, 12}).Moved(At(0, 0, 12)).Mapped(), LookPainted(MODEL_FILE_MIASMA)}},
        .sounds = {{MODEL_FILE_RIM, 0, 20, At(0, 0, 35)}},
        .floors = {ShapeBox({30, 30, 26})}};
    stone.AddOutline({{-20, -20}, {20, -20}, {20, 20}, {-20, 20}});
    stone.AddSolid({{0, -22}, {22, 0}, {0, 22}, {-22, 0}}, 0, 40);
    const FileId id = CModelStage::Store(stone);
    float x = -110;
    for (const EModelDisplayMode mode : {MODEL_DISPLAY_SIGHT, MODEL_DISPLAY_PATHS, MODEL_DISPLAY_BOUNDS_0,
                                         MODEL_DISPLAY_SOUNDS, MODEL_DISPLAY_COLLISION}) {
        const HModel model = show->Add(id, {std::exchange(x, x + 55), 110, 0}, 1);
        ModelSetDisplayMode(model, mode);
        if (mode == MODEL_DISPLAY_COLLISION) ModelSetScale(model, 0.6f);
    }
    return Play(show);
}

// The models on the left are impostors.
GALLERY_SCENE(ModelImpostors) {
    const auto show = std::make_shared<CShow>(Coord3f{0, 3900, -1000}, Coord3f{0, 0, -90});
    for (int row = 0; row < 6; ++row)
        for (int column = -7; column < 7; ++column) {
            const Coord3f position = {
                (float(column) + 0.5f) * 330 + 60 * std::sin(float(row * 7 + column * 3)),
                1500 - float(row * row) * 130 - float(row) * 700, 0};
            const HModel model = show->Add(THINGS_TREE, position);
            const float heading = float(row) * 1.1f + 0.2f;
            ModelSetPositionForward(model, position, {std::sin(heading), std::cos(heading), 0});
            ModelSetImpostorDistance(model, column < 0 ? INFINITY : 1);
        }
    return Play(show);
}
