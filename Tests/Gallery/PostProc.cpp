// Each effect over the same scene.

#include "Engine/Services/PostProc/PostProc.h"

#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrLight.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Tests/Gallery/Gallery.h"
#include "Tests/Gallery/Stage.h"

namespace {

constexpr uint32_t SKY = 0xFF405070;

// A street of boxes at the scale of the world, with a lamp that outshines everything.
struct Street {
    // All white and without light, so that only what an effect adds is seen.
    explicit Street(bool isWhite = false) {
        sun = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0xFFFFF0E0, 0.9f);
        GrLightSetDirection(sun, {0.4f, 0.6f, 0.7f});
        GrLightSetAmbientColor(sun, 0xFF505868, 1);
        SetCamera();
        constexpr uint32_t lit = GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_DIFFUSE_COLOR;
        const auto add = [&](const Coord3f& low, const Coord3f& high, uint32_t color, uint32_t flags) {
            if (isWhite) color = 0xFFFFFFFF, flags = 0;
            models.Add(GrModelCreate(
                {{.geometry = GrBuildBox(low, high),
                  .material = GrMaterialCreate({{.texture = GrBuildColorTexture(color), .flags = flags}})}}));
            GrTransformIdentity(GR_TRANSFORM_WORLD);
            GrModelSetTransform(models.Top(), 0);
            GrModelSetCamera(models.Top());
        };
        add({-600, -100, 0}, {600, 1500, 10}, 0xFF808070, lit);
        constexpr uint32_t colors[] = {0xFFC0A080, 0xFFA05040, 0xFF8090A0, 0xFFB0B090};
        for (int i = 0; i < 10; ++i) {
            const float side = i % 2 ? 1.0f : -1.0f, y = static_cast<float>(i / 2) * 180;
            const float x = side * 180;
            add({x - 70, y, -120.0f - static_cast<float>(i * 37 % 90)}, {x + 70, y + 120, 0}, colors[i % 4],
                lit);
        }
        add({-12, 250, -90}, {12, 274, -66}, 0xFFFFFFFF, 0);
        add({-4, 258, -66}, {4, 266, 0}, 0xFF303030, lit);
    }
    static void SetCamera() {
        GrTransformIdentity(GR_TRANSFORM_PROJECTION);
        GrTransformPerspectiveScreen(GR_TRANSFORM_PROJECTION, 0.9f, 4000, GR_PERSPECTIVE_VERTICAL);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        GrTransformLookAt(GR_TRANSFORM_VIEW, {60, -260, -150}, {0, 200, -60}, {0, 0, -1});
    }

    TArray<HGrModel> models;
    HGrLight sun;
};

GalleryScene ShowThrough(uint32_t effects, uint32_t frames = 1, float step = 0) {
    PostProcInit(effects);
    PostProcUpdate(0.02f);
    return {.frames = frames, .draw = [street = Street(), step] {
                Street::SetCamera();
                PostProcUpdate(0.02f);
                for (const HGrModel& model : street.models) {
                    if (!step) break;
                    GrModelLoadTransform(model, 0);
                    GrTransformTranslate(GR_TRANSFORM_WORLD, {step, 0, 0});
                    GrModelSetTransform(model, 0);
                }
                PostProcRender(street.models, {}, SKY);
            }};
}

}  // namespace

GALLERY_SCENE(PostPlain) { return ShowThrough(0); }

GALLERY_SCENE(PostBloom) {
    PostProcSetBloom(0.8f);
    return ShowThrough(POST_PROC_BLOOM);
}

GALLERY_SCENE(PostBloomWide) {
    PostProcSetBloom(0.8f);
    return ShowThrough(POST_PROC_BLOOM | POST_PROC_BLOOM_WIDE);
}

GALLERY_SCENE(PostBloomWithoutPasses) {
    PostProcSetBloom(0.8f);
    return ShowThrough(0);
}

GALLERY_SCENE(PostGray) {
    PostProcSetTint(0, 0xFFFFFFFF, 0.1f);
    return ShowThrough(POST_PROC_TINT);
}

GALLERY_SCENE(PostTint) {
    PostProcSetTint(1, 0xFFFF8040, 0.3f);
    return ShowThrough(POST_PROC_TINT);
}

// Drawn after everything else, overlays keep their colour; what stands before them still hides them.
GALLERY_SCENE(PostOverlays) {
    PostProcSetTint(0, 0xFFFFFFFF, 0.1f);
    PostProcInit(POST_PROC_TINT | POST_PROC_OVERLAYS);
    const Street street;
    const HGrMaterial material = GrMaterialCreate(
        {{.texture = GrBuildColorTexture(0xC0FF6000), .op = GR_TEXOP_BLEND}}, 0, GR_SORT_OVERLAY);
    const HGrModel ball = GrModelCreate({{.geometry = MakeSphere(), .material = material}});
    GrTransformIdentity(GR_TRANSFORM_WORLD);
    GrTransformTranslate(GR_TRANSFORM_WORLD, {-110, 350, -90});
    GrTransformScaleUniform(GR_TRANSFORM_WORLD, 50);
    GrModelSetTransform(ball, 0);
    GrModelSetCamera(ball);
    return {.draw = [=] {
        PostProcUpdate(0.02f);
        PostProcRender(street.models, {&ball, 1}, SKY);
    }};
}

GALLERY_SCENE(PostDistortion) {
    PostProcSetDistortion(0.03f, 25, 3);
    PostProcFadeIn(0);
    return ShowThrough(POST_PROC_TINT, 60);
}

GALLERY_SCENE(PostMotionBlur) {
    PostProcSetFilterTarget(0.8f, 1.02f);
    PostProcFadeIn(0);
    return ShowThrough(POST_PROC_FILTER, 10, 6);
}

GALLERY_SCENE(PostSsao) { return ShowThrough(POST_PROC_SSAO); }

// What it takes away, alone.
GALLERY_SCENE(PostSsaoMask) {
    PostProcInit(POST_PROC_SSAO);
    return {.draw = [street = Street(true)] {
        Street::SetCamera();
        PostProcUpdate(0.02f);
        PostProcRender(street.models, {}, 0xFFFFFFFF);
    }};
}

GALLERY_SCENE(PostFxaa) { return ShowThrough(POST_PROC_FXAA); }

// Eight times as large, on the left without it and on the right with it.
GALLERY_SCENE(PostFxaaEdges) {
    return {.draw = [street = Street()] {
        const HGrTexture pictures[] = {GrTextureCreateRenderTarget(GALLERY_SIZE),
                                       GrTextureCreateRenderTarget(GALLERY_SIZE)};
        for (int i = 0; i < 2; ++i) {
            Street::SetCamera();
            PostProcInit(i ? uint32_t{POST_PROC_FXAA} : 0);
            PostProcUpdate(0.02f);
            PostProcRender(street.models, {}, SKY);
            GrDeviceCopyRenderTarget(pictures[i]);
        }
        PostProcReset();
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, 0xFF000000);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        GrTransformIdentity(GR_TRANSFORM_WORLD);
        for (int i = 0; i < 2; ++i) {
            GrTransformIdentity(GR_TRANSFORM_PROJECTION);
            const float part = static_cast<float>(i) / 2;
            // The part from (0.27, 0.19), as large as a sixteenth of the screen's width
            GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {0.27f, 0.19f, 0.3325f, 0.315f}, 1);
            GrDeviceSetViewport({part, 0, part + 0.5f, 1});
            const HGrModel quad =
                GrBuildQuadModel({0, 0, 1, 1}, 0.5f, GR_BUILD_UV_TEXTURE,
                                 GrMaterialCreate({{.texture = pictures[i]}}, GR_MATERIAL_INTERFACE));
            GrModelSetTransform(quad, 0);
            GrModelSetCamera(quad);
            GrDeviceRenderModels({&quad, 1});
            GrDeviceEndSubFrame();
        }
        GrDeviceSetViewport({0, 0, 1, 1});
    }};
}
