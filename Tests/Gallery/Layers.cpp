// Materials without programs: how layers combine, and where their textures come to lie.
#include "Base/File/File.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Sandbox/Content/Sample/TextureContent.h"
#include "Tests/Gallery/Gallery.h"
#include "Tests/Gallery/Stage.h"

namespace {

// Orange that fades into blue from left to right, and from opaque to nothing from top to bottom.
HGrTexture MakeFade() {
    constexpr uint32_t size = 64;
    CImage image(GR_FORMAT_ARGB8888, {size, size}, 1);
    for (uint32_t y = 0; y < size; ++y)
        for (uint32_t x = 0; x < size; ++x) {
            const uint32_t along = x * 255 / (size - 1), alpha = 255 - y * 255 / (size - 1);
            const uint32_t color = alpha << 24 | (255 - along) << 16 | 0x8000 | along;
            std::memcpy(&image.GetBits()[(y * size + x) * 4], &color, 4);
        }
    return GrTextureCreate(image);
}

// Waves that shift what is seen through them.
HGrTexture MakeWaves() {
    constexpr uint32_t size = 64;
    CImage image(GR_FORMAT_VU88, {size, size}, 1);
    for (uint32_t y = 0; y < size; ++y)
        for (uint32_t x = 0; x < size; ++x) {
            const auto wave = [](uint32_t at) {
                return static_cast<std::byte>(
                    static_cast<int>(std::sin(static_cast<float>(at) * MATH_PI / 16) * 127));
            };
            image.GetBits()[(y * size + x) * 2] = wave(y);
            image.GetBits()[(y * size + x) * 2 + 1] = wave(x);
        }
    return GrTextureCreate(image);
}

}  // namespace

// All ways to put a layer over a checkered one, row by row in the order of EGrTexOp.
GALLERY_SCENE(LayerOps) {
    const HGrTexture checker = MakeChecker(0xFF306090, 0xFFE0E0C0), fade = MakeFade();
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {0, 0, 640, 360}, 10);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    TArray<HGrModel> models;
    for (uint32_t op = 0; op < GR_TEXOP_FIRST_EFFECT; ++op) {
        const float x = 56 + static_cast<float>(op % 6) * 90, y = 255 - static_cast<float>(op / 6) * 115;
        models.Add(GrBuildQuadModel(
            {x, y, x + 80, y + 80}, 1, GR_BUILD_UV_TEXTURE,
            GrMaterialCreate({{.texture = checker}, {.texture = fade, .op = static_cast<EGrTexOp>(op)}})));
    }
    for (const HGrModel& model : models) Place(model, {0, 0, 0});
    GrModelListSetCamera(models);
    return {.draw = [models] { GrDeviceRenderModels(models); }};
}

// A texture that is turned, one that shines from above like a slide, the sky in the way that the surface
// faces and in its mirror image, and one that is seen through waves.
GALLERY_SCENE(LayerCoordinates) {
    Look({0, -9, -2.5f}, {0, 0, 0});
    const HGrTexture wood = GrTextureCreate(TextureContentDraw(TEXTURE_CONTENT_WOOD));
    const auto sky = GrImageLoadCubeFromMemory(*FileRead(TEXTURE_CONTENT_SKY_FILE));
    ASSERT(sky);
    const HGrTexture skyTexture = GrTextureCreate(sky->image);
    const auto fromSky = [&](int32_t texArray) {
        return GrMaterialCreate({{.texture = skyTexture,
                                  .flags = GR_TEXFLAG_TRANSFORM,
                                  .texArray = texArray,
                                  .texTransform = 2}});
    };
    GrPass wavy;
    wavy.stages.Add({.texture = MakeWaves(),
                     .colorOp = GR_TEXOP_BUMP,
                     .alphaOp = GR_TEXOP_BUMP,
                     .flags = GR_TEXFLAG_TRANSFORM});
    wavy.stages.Add({.texture = wood});

    const TArray<HGrMaterial> materials = {
        GrMaterialCreate({{.texture = wood, .flags = GR_TEXFLAG_TRANSFORM}}),
        GrMaterialCreate({{.texture = MakeFade(),
                           .flags = GR_TEXFLAG_TRANSFORM | GR_TEXFLAG_CLAMP_U | GR_TEXFLAG_CLAMP_V,
                           .texArray = GR_TEXARRAY_POSITION,
                           .texTransform = 1}}),
        fromSky(GR_TEXARRAY_NORMAL),
        fromSky(GR_TEXARRAY_REFLECTION),
        GrMaterialCreatePasses({&wavy, 1}),
    };
    const HGrGeoset sphere = MakeSphere();
    TArray<HGrModel> models;
    for (const HGrMaterial& material : materials) {
        const HGrModel model = GrModelCreate({{.geometry = sphere, .material = material}});
        Place(model, {-4.4f + 2.2f * static_cast<float>(models.Count()), 0, 0});
        GrTransformIdentity(GR_TRANSFORM_TEXTURE);
        GrTransformRotate(GR_TRANSFORM_TEXTURE, 0.6f, {0, 0, 1});
        GrTransformScaleUniform(GR_TRANSFORM_TEXTURE, 0.5f);
        GrModelSetTexTransform(model, 0);
        // From what the camera sees to the slide's corners, and to the world's directions
        GrTransformIdentity(GR_TRANSFORM_TEXTURE);
        GrTransformScaleAt(GR_TRANSFORM_TEXTURE, {0.5f, 0.5f, 1}, {1.6f, 0.5f, 0});
        GrModelSetTexTransform(model, 1);
        GrTransformIdentity(GR_TRANSFORM_TEXTURE);
        GrTransformApplyInverseView(GR_TRANSFORM_TEXTURE);
        GrTransformStrip(GR_TRANSFORM_TEXTURE, GR_MATRIX_STRIP_TRANSLATION);
        GrModelSetTexTransform(model, 2);
        GrTransformIdentity(GR_TRANSFORM_TEX_PROJECTION);
        GrTransformScaleUniform(GR_TRANSFORM_TEX_PROJECTION, 0.1f);
        GrModelSetTexProjection(model, 0);
        GrModelSetCamera(model);
        models.Add(model);
    }
    return {.draw = [models] { GrDeviceRenderModels(models); }};
}
