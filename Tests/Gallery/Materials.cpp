// Material files, with the textures that they expect.

#include <cmath>
#include <cstring>

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrLight.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Sandbox/MaterialContent.h"
#include "Sandbox/TextureContent.h"
#include "Tests/Gallery/Gallery.h"

namespace {

HGrGeoset MakeSphere() {
    struct Vertex {
        Coord3f position, normal, tangent, bitangent;
        Coord2f uv;
    };
    constexpr uint32_t rings = 32, sides = 48;
    TArray<Vertex> vertices;
    TArray<uint16_t> indices;
    for (uint32_t ring = 0; ring <= rings; ++ring)
        for (uint32_t side = 0; side <= sides; ++side) {
            const float v = static_cast<float>(ring) / rings, u = static_cast<float>(side) / sides;
            const float pitch = MATH_PI * v, yaw = 2 * MATH_PI * u;
            const Coord3f out = {std::sin(pitch) * std::cos(yaw), std::sin(pitch) * std::sin(yaw),
                                 -std::cos(pitch)};
            const Coord3f along = {-std::sin(yaw), std::cos(yaw), 0};
            vertices.Add({out, out, along, MathCross(out, along), {u * 4, v * 2}});
            if (ring == rings || side == sides) continue;
            const uint32_t a = ring * (sides + 1) + side, b = a + sides + 1;
            for (const uint32_t index : {a, a + 1, b, b, a + 1, b + 1})
                indices.Add(static_cast<uint16_t>(index));
        }
    return GrGeosetCreate(
        GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TANGENT | GR_FVF_BITANGENT | GR_FVF_TEXCOORDS(1), vertices,
        indices);
}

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

    const auto sky = GrImageLoadCubeFromMemory(TextureContentBuildSky());
    ASSERT(sky);
    const HGrTexture skyTexture = GrTextureCreate(sky->image);
    const auto load = [](EMaterialContent which, const TArray<HGrTexture>& textures) {
        return GrMaterialCreateFromData(MaterialContentBuildFile(which), textures);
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
