// What scenes are set up with: a camera, light, and models in simple materials.
#pragma once

#include <cmath>
#include <cstring>

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrLight.h"
#include "Engine/Gr/Scene/GrTransform.h"

constexpr Coord3f UP = {0, 0, -1};
constexpr uint32_t LIT = GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_DIFFUSE_COLOR;

// Where what follows is seen from.
inline void Look(const Coord3f& eye, const Coord3f& target, const Coord3f& up = UP) {
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspectiveScreen(GR_TRANSFORM_PROJECTION, 0.8f, 1000, GR_PERSPECTIVE_VERTICAL);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, eye, target, up);
}

// Draws into each cell of a grid over the picture, row by row.
template <class Draw>
void DrawPanels(Coord2i panels, Draw&& draw) {
    for (int32_t panel = 0; panel < panels.x * panels.y; ++panel) {
        const Coord2i at = {panel % panels.x, panel / panels.x};
        const Coord2f size = {1.0f / panels.x, 1.0f / panels.y};
        GrDeviceSetViewport({at.x * size.x, 1 - (at.y + 1) * size.y, (at.x + 1) * size.x, 1 - at.y * size.y});
        draw(panel);
        GrDeviceEndSubFrame();
    }
}

inline HGrTexture MakeChecker(uint32_t a, uint32_t b, uint32_t cells = 8) {
    constexpr uint32_t size = 64;
    CImage image(GR_FORMAT_ARGB8888, {size, size}, 1);
    for (uint32_t y = 0; y < size; ++y)
        for (uint32_t x = 0; x < size; ++x) {
            const uint32_t color = (x * cells / size + y * cells / size) % 2 ? a : b;
            std::memcpy(&image.GetBits()[(y * size + x) * 4], &color, 4);
        }
    return GrTextureCreate(image);
}
inline HGrMaterial MakeLit(uint32_t color) {
    return GrMaterialCreate({{.texture = GrBuildColorTexture(color), .flags = LIT}});
}
inline void Place(const HGrModel& model, const Coord3f& position, uint32_t index = 0) {
    GrTransformIdentity(GR_TRANSFORM_WORLD);
    GrTransformTranslate(GR_TRANSFORM_WORLD, position);
    GrModelSetTransform(model, index);
}
inline HGrLight MakeSun(const Coord3f& direction, uint32_t color = 0xFFFFFFFF, float intensity = 1,
                        const HGrLightZone& zone = {}) {
    const HGrLight sun = GrLightCreate(GR_LIGHT_DIRECTIONAL, color, intensity, zone);
    GrLightSetDirection(sun, direction);
    return sun;
}

// A sphere of radius 1, with tangent frames.
inline HGrGeoset MakeSphere() {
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
