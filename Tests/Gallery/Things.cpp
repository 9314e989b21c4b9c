// The sandbox's things, at work.
#include "Sandbox/Content/Things/Things.h"

#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Model/Anim/ModelQuat.h"
#include "Engine/Model/Expand/MdlDecomp.h"
#include "Engine/Model/Format/ModelRecords.h"
#include "Sandbox/Content/Model/ModelFiles.h"
#include "Tests/Gallery/Stage.h"
#include "Tests/Gallery/Turntable.h"

namespace {

HModel Create(FileId fileId) { return ModelCreate(fileId, {}, TURNTABLE_CREATE_FLAGS); }

HGrModel BuildImage(FileId thing, Coord2f at) {
    ASSERT(IMdlDecompUnpackUiImpostor(thing));
    const GrLayer image = {GrTextureCreateFromFile({thing, MODEL_STREAM_IMAGE}), GR_TEXOP_BLEND};
    return GrBuildQuadModel({at.x, at.y, at.x + 64, at.y + 64}, 0, GR_BUILD_UV_TEXTURE,
                            GrMaterialCreate({image}, GR_MATERIAL_INTERFACE));
}

void DrawImages(const TArray<HGrModel>& images) {
    GrTransformPixels();
    GrModelListSetCamera(images);
    GrDeviceRenderModels(images);
}

}  // namespace

// Each thing with its interface image at the top.
GALLERY_SCENE_OF_SIZE(Things, 960, 400) {
    const HModel sword = Create(THINGS_SWORD);
    ModelPlaySequence(sword, THINGS_SEQUENCE_FLOURISH, MODEL_PLAY_CUT);
    const GalleryScene turntable = TurntableShow({{sword, 1.3f, 0.2f, 0.65f},
                                                  {Create(THINGS_SHIELD)},
                                                  {Create(THINGS_STAFF)},
                                                  {Create(THINGS_TORCH)},
                                                  {Create(THINGS_BLESSING), 0.5f, 0.4f, 1.15f}},
                                                 0.97f);

    TArray<HGrModel> images;
    for (const FileId thing : {THINGS_SWORD, THINGS_SHIELD, THINGS_STAFF, THINGS_TORCH})
        images.Add(BuildImage(thing, {192 * float(images.Count()) + 8, 328}));
    return {turntable.frames, [=] {
                turntable.draw();
                DrawImages(images);
            }};
}

// A ring of sprouts, as the flying camera sees it after a third of its way.
GALLERY_SCENE(Flight) {
    const HModel flight = Create(THINGS_FLIGHT);
    ModelAnimate(flight, 6.8f, nullptr);
    TArray<HModel> models = {Create(THINGS_BLESSING), Create(MODEL_FILE_SPROUT)};
    for (float radians = 0.38f; radians < 6; radians += MATH_PI / 4) {
        const Coord3f out = {std::cos(radians), std::sin(radians), 0};
        ModelSetPositionForward(models[models.Add(Create(MODEL_FILE_SPROUT))], out * 105, -out);
    }
    const HGrLight sun = MakeSun(MathNormalize(Coord3f{0.5f, 0.3f, 0.8f}), 0xFFFFF0D8, 0.6f);
    GrLightSetAmbientColor(sun, 0xFF707890, 1);
    const HGrModel ground = GrBuildRingModel({0, 0}, 190, 0, 5, 48, MakeLit(0xFF4A5C40));
    constexpr float FRAME = GALLERY_FRAME_MS / 1000.0f;
    return {45, [=, sun = sun] {
                ModelUpdate(FRAME);
                ModelAnimate(flight, FRAME, nullptr);
                const auto [position, orientation, fieldOfView] = ModelGetCamera(flight, 0);
                const GrMatrix view = QuatToMatrix(orientation, {});
                GrTransformIdentity(GR_TRANSFORM_PROJECTION);
                GrTransformPerspectiveScreen(GR_TRANSFORM_PROJECTION, fieldOfView, 2000,
                                             GR_PERSPECTIVE_VERTICAL);
                const auto row = [&](size_t i) { return Coord3f{view.m[i][0], view.m[i][1], view.m[i][2]}; };
                GrTransformIdentity(GR_TRANSFORM_VIEW);
                GrTransformLookAt(GR_TRANSFORM_VIEW, -position, row(2) - position, row(1));
                ModelViewSet(-position, row(2));
                TArray<HGrModel> drawn = {ground};
                for (const HModel& model : models) ModelAnimate(model, FRAME, &drawn);
                GrModelListSetCamera(drawn);
                GrDeviceRenderModels(drawn);
            }};
}

// All three, of a figure and of a thing with hard edges.
GALLERY_SCENE(ModelDetailLevels) {
    TArray<TurntableView> views;
    for (const FileId model : {FileId{MODEL_FILE_SPROUT}, FileId{THINGS_SHIELD}})
        for (const float distance : {0, 600, 2000})
            views.Add({.model = Create(model), .zoom = 0.9f, .seenFrom = distance});
    return TurntableShow(std::move(views), 0, 3);
}

// The interface images of all items that aren't armour.
GALLERY_SCENE_OF_SIZE(ItemIcons, 768, 384) {
    constexpr uint32_t COLUMNS = 12;
    TArray<HGrModel> images;
    for (uint32_t i = 0; i < ITEM_MODELS + ITEM_ELEMENTS; ++i) {
        const FileId file =
            ConstItemGetModelFile(i < ITEM_MODELS ? i : ITEM_MODEL_FIRST_ELEMENT + i - ITEM_MODELS);
        images.Add(BuildImage(file, {64 * float(i % COLUMNS), 320 - 64 * float(i / COLUMNS)}));
    }
    return {.draw = [=] { DrawImages(images); }};
}

// What is held, and some of what is found as it lies on the ground.
GALLERY_SCENE_OF_SIZE(ItemModels, 1120, 600) {
    TArray<TurntableView> views;
    for (const EItemModel model : {ITEM_MODEL_HAMMER, ITEM_MODEL_GLAIVE, ITEM_MODEL_KNIFE, ITEM_MODEL_FLAIL,
                                   ITEM_MODEL_BOW, ITEM_MODEL_ROD, ITEM_MODEL_LANTERN})
        views.Add({Create(ConstItemGetModelFile(model)), 1.2f});
    for (const EItemModel model : {ITEM_MODEL_SWORD, ITEM_MODEL_SHIELD, ITEM_MODEL_STAFF, ITEM_MODEL_COINS,
                                   ITEM_MODEL_SATCHEL, ITEM_MODEL_TUSK, ITEM_MODEL_DYE}) {
        views.Add({Create(ConstItemGetModelFile(model)), 0.5f, 0.6f, 0.6f});
        ModelPlaySequence(views.Top().model, THINGS_SEQUENCE_LYING, MODEL_PLAY_CUT);
    }
    return TurntableShow(std::move(views), 0, 7);
}
