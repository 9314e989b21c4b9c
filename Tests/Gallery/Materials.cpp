// Material files, with the textures that they expect.

#include <cmath>
#include <cstring>

#include "Base/File/File.h"
#include "Base/Rtl/Math.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Sandbox/Content/Sample/MaterialContent.h"
#include "Sandbox/Content/Sample/TextureContent.h"
#include "Tests/Gallery/Gallery.h"
#include "Tests/Gallery/Stage.h"

namespace {

// Domes in rows, as a normal map.
HGrTexture MakeBumps() {
    constexpr uint32_t size = 64;
    CImage image(GR_FORMAT_ARGB8888, {size, size}, 1);
    for (uint32_t y = 0; y < size; ++y)
        for (uint32_t x = 0; x < size; ++x) {
            const float dx = (static_cast<float>(x % 16) - 7.5f) / 8,
                        dy = (static_cast<float>(y % 16) - 7.5f) / 8;
            const float height = std::sqrt(std::max(0.0f, 1 - dx * dx - dy * dy));
            const Coord3f normal = height > 0 ? Coord3f{dx, dy, height} : Coord3f{0, 0, 1};
            const auto channel = [](float value) { return static_cast<uint32_t>(value * 127 + 128); };
            const uint32_t pixel =
                0xFF000000 | channel(normal.x) << 16 | channel(normal.y) << 8 | channel(normal.z);
            std::memcpy(&image.GetBits()[(y * size + x) * 4], &pixel, 4);
        }
    return GrTextureCreate(image);
}

}  // namespace

// A ball that mirrors the sky, one with bumps, and water about them.
GALLERY_SCENE(CompiledMaterials) {
    const HGrLight sun = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0xFFFFF0D0, 1);
    GrLightSetDirection(sun, {0.6f, 0.5f, 0.6f});
    GrLightSetAmbientColor(sun, 0xFF404050, 1);
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspectiveScreen(GR_TRANSFORM_PROJECTION, 0.7f, 100, GR_PERSPECTIVE_VERTICAL);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, {0, -6, -1.6f}, {0, 0, 0}, {0, 0, -1});

    const auto sky = GrImageLoadCubeFromMemory(*FileRead(TEXTURE_CONTENT_SKY_FILE));
    ASSERT(sky);
    const HGrTexture skyTexture = GrTextureCreate(sky->image);
    const auto load = [](EMaterialContent which, const TArray<HGrTexture>& textures) {
        return GrMaterialCreateFromData(*FileRead(MaterialContentGetFileId(which)), textures);
    };
    const auto texture = [](ETextureContent which) { return GrTextureCreate(TextureContentDraw(which)); };
    const HGrGeoset sphere = MakeSphere();
    const HGrModel shiny = GrModelCreate(
        {{.geometry = sphere,
          .material = load(MATERIAL_CONTENT_SHINY, {texture(TEXTURE_CONTENT_WOOD), skyTexture})}});
    const HGrModel bumpy = GrModelCreate(
        {{.geometry = sphere,
          .material = load(MATERIAL_CONTENT_BUMPY, {texture(TEXTURE_CONTENT_STONE), MakeBumps()})}});
    const HGrModel water = GrBuildQuadModel({-8, -4, 8, 12}, 0.4f, GR_BUILD_UV_TEXTURE,
                                            load(MATERIAL_CONTENT_WATER, {texture(TEXTURE_CONTENT_GLASS)}));
    const TArray<HGrModel> models = {shiny, bumpy, water};
    for (const auto& [model, x] : {std::pair(shiny, -1.3f), std::pair(bumpy, 1.3f), std::pair(water, 0.0f)}) {
        GrTransformIdentity(GR_TRANSFORM_WORLD);
        GrTransformTranslate(GR_TRANSFORM_WORLD, {x, 0, 0});
        GrModelSetTransform(model, 0);
        GrModelSetCamera(model);
    }
    return {.draw = [models, sun] { GrDeviceRenderModels(models); }};
}
