// The four scenes before the game, as the log-in shows them.
#include "Engine/Gr/Scene/GrTransform.h"
#include "Tests/Gallery/Gallery.h"
#include "Vq/Ui/Pregame/Scene/PreEnvironment.h"

namespace {

GalleryScene ShowChoice(uint32_t choice) {
    const PreChapter* const chapter = PreEnvironmentFindChapter(choice);
    ASSERT(chapter);
    ModelSetModulate2x(chapter->wantsModulate2x);
    const auto scene = std::make_shared<PreEnvironment>(*chapter);
    return {.frames = 3, .draw = [=] {
                constexpr float seconds = 0.3f, farDistance = 48'000, usualFov = 1.31f;
                const Coord3f above = scene->GetCharacterPlacement().position + Coord3f{0, 50, -75};
                const PreCameraView view =
                    scene->GetCamera(seconds).value_or(PreCameraView{above, above - MODEL_FORWARD, usualFov});
                ModelUpdate(seconds);
                GrTransformIdentity(GR_TRANSFORM_PROJECTION);
                GrTransformPerspectiveScreen(
                    GR_TRANSFORM_PROJECTION,
                    GrTransformConvertFov(view.fovRadians, 4.0f / 3, GR_PERSPECTIVE_DIAGONAL,
                                          GR_PERSPECTIVE_VERTICAL),
                    farDistance, GR_PERSPECTIVE_VERTICAL);
                GrTransformIdentity(GR_TRANSFORM_VIEW);
                GrTransformLookAt(GR_TRANSFORM_VIEW, view.eye, view.target, MODEL_UP);
                scene->Render(seconds, view.eye, view.target);
            }};
}

}  // namespace

GALLERY_SCENE(PregamePasture) { return ShowChoice(0); }
GALLERY_SCENE(PregameLagoon) { return ShowChoice(1); }
GALLERY_SCENE(PregameHarbour) { return ShowChoice(2); }
GALLERY_SCENE(PregameTerrace) { return ShowChoice(3); }
