// Models, lights, cameras and the simple shapes.

#include <cmath>
#include <cstring>
#include <numbers>

#include "Engine/Gr/Geom/GrBound.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Tests/Gallery/Gallery.h"
#include "Tests/Gallery/Stage.h"

namespace {

constexpr float PI = std::numbers::pi_v<float>;

// A tube along the z axis whose rings are moved by two transforms. With `isSoft` those near the joint take
// both.
HGrGeoset MakeTube(bool isSoft) {
    struct Vertex {
        Coord3f position;
        uint32_t group;
        Coord3f normal;
        Coord2f uv;
    };
    constexpr uint32_t rings = 25, sides = 24;
    TArray<Vertex> vertices;
    TArray<uint16_t> indices;
    for (uint32_t ring = 0; ring < rings; ++ring) {
        const float z = 3.0f - 0.25f * static_cast<float>(ring);
        const uint32_t group = z > 0.5f ? 0 : z < -0.5f ? 2 : 1;
        for (uint32_t side = 0; side <= sides; ++side) {
            const float angle = 2 * PI * static_cast<float>(side) / sides;
            const Coord3f out = {std::cos(angle), std::sin(angle), 0};
            vertices.Add({out * 0.5f + Coord3f{0, 0, z},
                          group,
                          out,
                          {static_cast<float>(side) / sides * 2, static_cast<float>(ring) / rings * 4}});
            if (ring + 1 == rings || side == sides) continue;
            const auto a = static_cast<uint16_t>(ring * (sides + 1) + side);
            const auto b = static_cast<uint16_t>(a + sides + 1);
            indices.Append(std::array<uint16_t, 6>{a, static_cast<uint16_t>(a + 1), b, b,
                                                   static_cast<uint16_t>(a + 1),
                                                   static_cast<uint16_t>(b + 1)});
        }
    }
    GrGeosetDesc desc{.fvf = GR_FVF_POSITION | GR_FVF_GROUP | GR_FVF_NORMAL | GR_FVF_TEXCOORDS(1),
                      .vertices = ByteArray(std::as_bytes(std::span(vertices))),
                      .indices = std::move(indices),
                      .groupTransformCounts = {1, 1, 1},
                      .transformIndices = {0, 0, 1}};
    if (isSoft) {
        desc.groupTransformCounts = {1, 2, 1};
        desc.transformIndices = {0, 0, 1, 1};
    }
    return GrGeosetCreate(std::move(desc));
}

}  // namespace

// The left tube's joint blends two transforms, the right one's breaks.
GALLERY_SCENE(BentTubes) {
    const HGrLight sun = MakeSun({0.4f, 0.8f, 0.4f});
    const HGrMaterial material = GrMaterialCreate(
        {{.texture = MakeChecker(0xFFFFC060, 0xFF804010), .flags = LIT}}, GR_MATERIAL_DISABLE_CULLING);
    Look({0, -11, -1}, {0, 0, -0.5f});
    TArray<HGrModel> models;
    for (const bool isSoft : {true, false}) {
        const HGrModel model = GrModelCreate({{.geometry = MakeTube(isSoft), .material = material}});
        const Coord3f position = {isSoft ? -2.5f : 1.5f, 0, 0};
        Place(model, position, 0);
        GrTransformIdentity(GR_TRANSFORM_WORLD);
        GrTransformTranslate(GR_TRANSFORM_WORLD, position);
        GrTransformRotate(GR_TRANSFORM_WORLD, PI / 3, {0, 1, 0});
        GrModelSetTransform(model, 1);
        GrModelSetCamera(model);
        models.Add(model);
    }
    return {.draw = [models, sun] { GrDeviceRenderModels(models); }};
}

// The same three panes from four sides: each colour must mix with what stands behind it.
GALLERY_SCENE(GlassPanes) {
    struct Vertex {
        Coord3f position;
        Coord2f uv;
    };
    // One geoset, cut where the panes cross, so that its triangles can be sorted.
    TArray<Vertex> vertices;
    TArray<uint16_t> indices;
    const auto add = [&](const Coord3f& a, const Coord3f& b, float u) {
        const auto first = static_cast<uint16_t>(vertices.Count());
        for (const Coord3f& p : {a, b})
            for (const float z : {-1.0f, 1.0f}) vertices.Add({{p.x, p.y, z}, {u, 0.5f}});
        for (const uint16_t corner : {0, 1, 2, 2, 1, 3}) indices.Add(static_cast<uint16_t>(first + corner));
    };
    for (int pane = 0; pane < 3; ++pane) {
        const float angle = PI * static_cast<float>(pane) / 3;
        const Coord3f end = {std::cos(angle) * 1.5f, std::sin(angle) * 1.5f, 0};
        const float u = (static_cast<float>(pane) + 0.5f) / 4;
        add({0, 0, 0}, end, u);
        add({0, 0, 0}, -end, u);
    }
    CImage colors(GR_FORMAT_ARGB8888, {4, 4}, 1);
    constexpr uint32_t row[] = {0xA0FF2020, 0xA020FF20, 0xA02040FF, 0};
    for (size_t y = 0; y < 4; ++y) std::memcpy(&colors.GetBits()[y * sizeof(row)], row, sizeof(row));
    const HGrMaterial glass =
        GrMaterialCreate({{.texture = GrTextureCreate(colors, GR_TEXTURE_NO_MIPS), .op = GR_TEXOP_BLEND}},
                         GR_MATERIAL_DISABLE_CULLING | GR_MATERIAL_SORT_CENTER);
    const HGrModel model =
        GrModelCreate({{.geometry = GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), vertices, indices),
                        .material = glass}});
    return {.draw = [=] {
        for (int view = 0; view < 4; ++view) {
            const float x = view % 2 ? 0.5f : 0, y = view / 2 ? 0 : 0.5f;
            GrDeviceSetViewport({x, y, x + 0.5f, y + 0.5f});
            const float angle = PI / 4 * static_cast<float>(view) + 0.3f;
            Look({std::cos(angle) * 5, std::sin(angle) * 5, -2}, {0, 0, 0});
            Place(model, {0, 0, 0});
            GrModelSetCamera(model);
            GrDeviceRenderModels({&model, 1});
            GrDeviceEndSubFrame();
        }
        GrDeviceSetViewport({0, 0, 1, 1});
    }};
}

// Lamps light what is near them. The white box in the middle has forty of them about it, more than a driver
// takes, and the blue one at the right is in a zone of its own.
GALLERY_SCENE(LightsAndZones) {
    TArray<HGrLight> lights;
    lights.Add(MakeSun({0.3f, 0.5f, 0.8f}, 0xFF404050));
    constexpr uint32_t colors[] = {0xFFFF4020, 0xFF20FF40, 0xFF4060FF, 0xFFFFE040};
    const auto addLamp = [&](const Coord3f& position, uint32_t color, float intensity, float range) {
        lights.Add(GrLightCreate(GR_LIGHT_OMNI, color, intensity));
        GrLightSetPosition(lights.Top(), position);
        GrLightSetRange(lights.Top(), range / 2, range);
    };
    for (int i = 0; i < 4; ++i)
        addLamp({i % 2 ? 4.0f : -4.0f, i / 2 ? 3.0f : -3.0f, -1.5f}, colors[i], 20, 5);
    for (int i = 0; i < 40; ++i) {
        const float angle = 2 * PI * static_cast<float>(i) / 40;
        addLamp({std::cos(angle) * 0.5f, std::sin(angle) * 0.5f, -1.6f}, 0xFFFFFFFF, 3, 1.1f);
    }
    const HGrLightZone zone = GrLightZoneCreate(true);
    lights.Add(MakeSun({0.3f, 0.5f, 0.8f}, 0xFF2060FF, 1, zone));

    Look({0, -11, -8}, {0, 0, 0});
    const HGrMaterial material = MakeLit(0xFFFFFFFF);
    const HGrGeoset box = GrBuildBox({-0.4f, -0.4f, -0.8f}, {0.4f, 0.4f, 0});
    TArray<HGrModel> models;
    for (int y = -3; y <= 3; ++y)
        for (int x = -5; x <= 5; ++x) {
            models.Add(GrModelCreate({{.geometry = box, .material = material}}));
            Place(models.Top(), {static_cast<float>(x) * 1.2f, static_cast<float>(y) * 1.2f, 0});
            GrModelSetCamera(models.Top());
            if (x == 5 && y == 0) GrModelSetLightZone({&models.Top(), 1}, zone);
        }
    return {.draw = [models, lights] { GrDeviceRenderModels(models); }};
}

// Every shape, with its back faces left out: holes would show a wrong side.
GALLERY_SCENE(SimpleShapes) {
    const HGrLight sun = MakeSun({0.3f, 0.7f, 0.6f});
    GrLightSetAmbientColor(sun, 0xFF404040, 1);
    const HGrMaterial material =
        GrMaterialCreate({{.texture = MakeChecker(0xFFE0E0E0, 0xFF3070B0), .flags = LIT}});
    Look({0, -8, -6}, {0, 0, 0});
    const TArray<HGrModel> models = {
        GrModelCreate(
            {{.geometry = GrBuildBox({-0.8f, -0.8f, -0.8f}, {0.8f, 0.8f, 0.8f}), .material = material}}),
        GrBuildRingModel({0, 0}, 0.8f, -0.9f, 0.9f, 24, material),
        GrBuildDiscModel({0, 0, 0}, 1, 24, GR_BUILD_UV_TEXTURE, material),
        GrBuildQuadModel({-1, -1, 1, 1}, 0, GR_BUILD_UV_TEXTURE, material),
        GrBuildQuadModel({-1, -1, 1, 1}, 0, GR_BUILD_UV_TEXTURE, GrBuildColorMaterial(0x80FF8000)),
    };
    for (size_t i = 0; i < models.Count(); ++i) {
        Place(models[i], {static_cast<float>(i) * 2.4f - 4.8f, 0, 0});
        GrModelSetCamera(models[i]);
    }
    return {.draw = [models, sun] { GrDeviceRenderModels(models); }};
}

// From above: green boxes are seen by the camera whose view is drawn in yellow, red ones are outside, and
// blue ones behind the wall.
GALLERY_SCENE(Culling) {
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspective(GR_TRANSFORM_PROJECTION, 1, 40, 1.5f, GR_PERSPECTIVE_VERTICAL);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, {0, -20, 0}, {0, 0, 0}, UP);
    const Coord3f wall[] = {{-3, -6, -3}, {-3, -6, 3}, {3, -6, 3}, {3, -6, -3}};
    const HGrCamera open = GrCameraGet();
    const GrFrustum frustum = GrCameraGetFrustum(open);
    GrCameraSetOccluders(wall);
    const GrFrustum occluded = GrCameraGetFrustum(GrCameraGet());

    Look({0, 0, -55}, {0, 0, 0}, {0, 1, 0});
    const auto make = [](const HGrGeoset& geoset, uint32_t color) {
        const HGrModel model = GrModelCreate(
            {{.geometry = geoset, .material = GrBuildColorMaterial(color, GR_MATERIAL_DISABLE_CULLING)}});
        GrModelSetCamera(model);
        return model;
    };
    TArray<HGrModel> models = {make(GrBuildBox({-3, -6.1f, -1}, {3, -5.9f, 1}), 0xFFFFFFFF)};
    const auto& points = frustum.points;
    const Coord3f cone[] = {points[0], (points[1] + points[4]) * 0.5f, (points[2] + points[3]) * 0.5f};
    constexpr uint16_t triangle[] = {0, 1, 2};
    struct Vertex {
        Coord3f position;
        Coord2f uv;
    };
    const Vertex vertices[] = {{cone[0], {}}, {cone[1], {}}, {cone[2], {}}};
    models.Add(make(GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), vertices, triangle), 0xFF706000));
    for (int y = -10; y <= 10; ++y)
        for (int x = -18; x <= 18; ++x) {
            const Coord3f center = {static_cast<float>(x) * 2, static_cast<float>(y) * 2, -2},
                          half = {0.6f, 0.6f, 0.6f};
            const GrBound bound = GrBoundFromBox(center - half, center + half);
            const uint32_t color = !GrBoundTestFrustum(bound, frustum)    ? 0xFFC02020
                                   : !GrBoundTestFrustum(bound, occluded) ? 0xFF3050FF
                                                                          : 0xFF20C020;
            models.Add(make(GrBuildBox(center - half, center + half), color));
        }
    return {.draw = [=] { GrDeviceRenderModels(models); }};
}

// Distance and height haze over a row of boxes that a lamp lights.
GALLERY_SCENE(Haze) {
    const HGrLight sun = MakeSun({0.5f, 0.7f, 0.5f});
    GrLightSetAmbientColor(sun, 0xFF303030, 1);
    const HGrMaterial material =
        GrMaterialCreate({{.texture = MakeChecker(0xFFFFFFFF, 0xFFC04020, 4), .flags = LIT}});
    Look({-4, -6, -8}, {2, 9, 0});
    TArray<HGrModel> models;
    for (int i = 0; i < 14; ++i) {
        models.Add(GrModelCreate(
            {{.geometry = GrBuildBox({-0.7f, -0.7f, -2.5f}, {0.7f, 0.7f, 0}), .material = material}}));
        Place(models.Top(), {i % 2 ? 2.0f : -0.5f, static_cast<float>(i) * 2, 0});
        GrModelSetCamera(models.Top());
    }
    return {.draw = [models, sun] {
        GrDeviceSetHaze(0xFF8090A0, 3, 30);
        GrDeviceClear(GR_CLEAR_COLOR, 0xFF8090A0);
        GrDeviceRenderModels(models);
        GrDeviceEndSubFrame();
        GrDeviceSetHaze(0, 0, 0);
    }};
}
