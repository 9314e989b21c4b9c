// What the device does by itself.

#include <cmath>

#include "Base/Os/Window/InputQueue.h"
#include "Engine/Gr/Overlay/GrPerfOverlay.h"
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

// The curves have swept across the plot once, and begin anew at its left.
GALLERY_SCENE(PerformanceGraph) {
    const GrPerfSeries series[] = {{u"Bytes in", 0xFFCDCD00}, {u"Bytes out", 0xFF00CDCD}};
    const std::u16string toggles[] = {u"Land", u"Water", u"A name that is too long"};
    const HGrPerfGraph graph = GrPerfGraphCreate(u"Network Traffic", series, 0, 2000, toggles);
    const auto overlay = std::make_shared<CGrPerfOverlay>();
    GrDeviceSetDebugMode(GR_DEBUG_PERF);
    return {.frames = 300, .draw = [graph, overlay, time = 0.f]() mutable {
                // Keys go on from the frame times to the graph, and switch its second toggle off.
                if (time == 0) {
                    InputPost(INPUT_KEY_DOWN, {KEY_TAB, 0, 0});
                    InputPost(INPUT_KEY_DOWN, {'1', 0, KEY_MODIFIER_ALT});
                }
                time += 0.05f;
                const float in = 1000 + 900 * std::sin(time) * std::sin(time * 7);
                GrPerfGraphSetValues(graph, std::array{in, 500 + 400 * std::sin(time * 0.6f)});
            }};
}
