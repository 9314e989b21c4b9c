#include "Vq/Ui/Game/Camera/GmCamProject.h"

#include "Engine/Gr/Scene/GrTransform.h"

GmCamSeen GmCamProject(const Coord3f& point) {
    Coord3f inView = point;
    GrTransformPositions(GR_TRANSFORM_VIEW, false, {&inView, 1});
    Coord4f clip = {inView.x, inView.y, inView.z, 1};
    GrTransformProjectPoints({&clip, 1});
    return {Coord2f{clip.x, clip.y} * (clip.w != 0 ? 1 / clip.w : 1), clip.w > 0};
}
