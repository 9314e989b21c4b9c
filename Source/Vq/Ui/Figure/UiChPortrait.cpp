#include "Vq/Ui/Figure/UiChPortrait.h"

#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Model/Model.h"

namespace {

constexpr uint32_t FLAT = GR_MATERIAL_NO_HAZE | GR_MATERIAL_DISABLE_CULLING;

// Returns whether the driver could render into the texture.
template <class Draw>
bool DrawInto(const HGrTexture& target, Draw&& draw) {
    GrDeviceEndSubFrame();
    GrDeviceSetRenderTarget(target);
    GrDeviceSetViewport({0, 0, 1, 1});
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, 0xFF000000);
    draw();
    const bool isDrawn = GrDeviceEndSubFrame();
    GrDeviceSetRenderTarget({});
    return isDrawn;
}

}  // namespace

CUiChPortrait::CUiChPortrait(Coord2u dims) : m_dims(dims) {
    if (!(GrDeviceGetMetric(GR_METRIC_CAPS) & GR_CAPS_RENDER_TARGETS)) return;
    m_texture = GrTextureCreateRenderTarget(dims);
    if (DrawInto(m_texture, [] {}))
        m_material = GrMaterialCreate({{m_texture, GR_TEXOP_LOAD, GR_TEXFLAG_CLAMP}}, FLAT);
}

void CUiChPortrait::Render(std::span<const HGrModel> models, const UiChPortraitView& view) const {
    if (!IsUsable()) return;
    constexpr float depth = 1000;
    const float x = view.halfWidth * depth,
                y = x * static_cast<float>(m_dims.y) / static_cast<float>(m_dims.x);
    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), camera(GR_TRANSFORM_VIEW);
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformFrustum(GR_TRANSFORM_PROJECTION, {-x, -y, x, y}, depth);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, view.eye, view.target, MODEL_UP);
    GrModelListSetCamera(models);

    const CGrHazeScope haze;
    GrDeviceSetHaze(0, 0, 0);
    GrDeviceSetHazeRange(0, 0);
    DrawInto(m_texture, [&] {
        if (view.backdrop) GrDeviceRenderModels({&view.backdrop, 1});
        GrDeviceRenderModels(models);
    });
}

HGrModel UiChPortraitCreateBackdrop(const FilePath& picture) {
    constexpr RectF all = {-1, -1, 1, 1};
    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW),
        world(GR_TRANSFORM_WORLD);
    for (const EGrTransform transform : {GR_TRANSFORM_PROJECTION, GR_TRANSFORM_VIEW, GR_TRANSFORM_WORLD})
        GrTransformIdentity(transform);
    GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, all, 1);
    const HGrModel model = GrBuildQuadModel(
        all, 0.5f, GR_BUILD_UV_TEXTURE,
        GrMaterialCreate({{GrTextureCreateFromFile(picture), GR_TEXOP_LOAD, GR_TEXFLAG_CLAMP}},
                         FLAT | GR_MATERIAL_NO_DEPTH_TEST | GR_MATERIAL_NO_DEPTH_WRITE));
    GrModelSetTransform(model, 0);
    GrModelSetCamera(model);
    return model;
}
