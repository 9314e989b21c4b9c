// What the device does by itself.

#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrLight.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Tests/Gallery/Gallery.h"

// The orange corner lies at the top right: the viewport counts from the bottom.
GALLERY_SCENE(ViewportClear) {
    return {.draw = [] {
        GrDeviceSetViewport({0.75f, 0.5f, 1, 1});
        GrDeviceClear(GR_CLEAR_COLOR, 0xFFFF8000);
        GrDeviceSetViewport({0, 0, 1, 1});
    }};
}

// Three rows of boxes that overlap: opaque ones, translucent ones, and those whose triangles are sorted.
// Below, what is drawn often is bright, and each row has its colour; above, the edges of triangles show.
GALLERY_SCENE(DebugModes) {
    const HGrLight sun = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0xFFFFFF, 1);
    GrLightSetDirection(sun, {0.3f, 0.8f, 0.5f});
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspective(GR_TRANSFORM_PROJECTION, 0.55f, 100, 16.0f / 9, GR_PERSPECTIVE_VERTICAL);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, {2, -8, -5}, {0, 0, 0}, {0, 0, -1});

    const HGrTexture texture = GrBuildColorTexture(0x80FFFFFF);
    const HGrMaterial materials[] = {
        GrMaterialCreate({{.texture = texture}}),
        GrMaterialCreate({{.texture = texture, .op = GR_TEXOP_BLEND}}),
        GrMaterialCreate({{.texture = texture, .op = GR_TEXOP_BLEND}}, GR_MATERIAL_SORT_CENTER),
    };
    const HGrGeoset box = GrBuildBox({-1, -1, -0.5f}, {1, 1, 0.5f});
    TArray<HGrModel> models;
    for (int row = 0; row < 3; ++row) {
        for (int column = -1; column <= 1; ++column) {
            const HGrModel model = GrModelCreate({{.geometry = box, .material = materials[row]}});
            GrTransformIdentity(GR_TRANSFORM_WORLD);
            GrTransformTranslate(GR_TRANSFORM_WORLD,
                                 {1.5f * static_cast<float>(column), 0.5f * static_cast<float>(column),
                                  1.5f * static_cast<float>(row - 1)});
            GrModelSetTransform(model, 0);
            GrModelSetCamera(model);
            models.Add(model);
        }
    }
    return {.draw = [models, sun] {
        constexpr struct {
            EGrDebug mode;
            float left, bottom;
        } views[] = {{GR_DEBUG_OVERDRAW, 0, 0},
                     {GR_DEBUG_MATERIALS, 0.5f, 0},
                     {GR_DEBUG_OVERDRAW_WIREFRAME, 0, 0.5f},
                     {GR_DEBUG_WIREFRAME, 0.5f, 0.5f}};
        for (const auto& [mode, left, bottom] : views) {
            GrDeviceSetDebugMode(mode);
            GrDeviceSetViewport({left, bottom, left + 0.5f, bottom + 0.5f});
            GrDeviceClear(GR_CLEAR_DEPTH);
            GrDeviceRenderModels(models);
        }
        GrDeviceSetDebugMode(GR_DEBUG_NONE);
        GrDeviceSetViewport({0, 0, 1, 1});
    }};
}
