#include "Engine/Gr/Scene/GrBuild.h"

#include <cmath>
#include <cstring>
#include <numbers>

#include "Base/Rtl/Angle.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Img/ImgDxt.h"
#include "Engine/Gr/Texture/IGrTexture.h"

namespace {

constexpr uint32_t FVF = GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TEXCOORDS(1);
struct Vertex {
    Coord3f position, normal;
    Coord2f uv;
};
constexpr Coord3f UP = {0, 0, -1}, DOWN = {0, 0, 1};  // the world's z axis points down

// Three levels that all are one block.
CImage MakeColorImage(uint32_t color, uint32_t faces) {
    const uint32_t alpha = color >> 24;
    const bool isPlain = !alpha || alpha == 0xFF;
    CImage image(isPlain ? GR_FORMAT_DXT1 : GR_FORMAT_DXT5, {4, 4}, 3, faces);
    for (uint32_t face = 0; face < faces; ++face)
        for (uint32_t level = 0; level < image.GetLevels(); ++level) {
            std::byte* block = image.GetBits(level, face).data();
            if (!alpha) {
                std::memset(block, 0xFF, sizeof(ImgDxtColor));
                continue;
            }
            if (!isPlain) {
                const uint8_t solid[8] = {static_cast<uint8_t>(alpha), static_cast<uint8_t>(alpha)};
                std::memcpy(block, solid, sizeof(solid));
                block += sizeof(solid);
            }
            const ImgDxtColor encoded = ImgDxtEncodeColor(color, isPlain);
            std::memcpy(block, &encoded, sizeof(encoded));
        }
    return image;
}

HGrModel MakeModel(const HGrGeoset& geoset, const HGrMaterial& material) {
    return GrModelCreate({{.geometry = geoset, .material = material}});
}

HGrGeoset MakeQuad(const RectF& rect, float z, const RectF& uv) {
    const Vertex vertices[] = {{{rect.x0, rect.y0, z}, UP, {uv.x0, uv.y0}},
                               {{rect.x0, rect.y1, z}, UP, {uv.x0, uv.y1}},
                               {{rect.x1, rect.y0, z}, UP, {uv.x1, uv.y0}},
                               {{rect.x1, rect.y1, z}, UP, {uv.x1, uv.y1}}};
    constexpr uint16_t indices[] = {0, 1, 2, 2, 1, 3};
    return GrGeosetCreate(FVF, vertices, indices);
}

Coord2f OnCircle(uint32_t i, uint32_t sides) {
    if (i == sides) i = 0;  // the seam's ends are the same to the last bit
    const float angle = static_cast<float>(i) * 2 * std::numbers::pi_v<float> / static_cast<float>(sides);
    return MathFromHeading(angle);
}

}  // namespace

HGrTexture GrBuildColorTexture(uint32_t color, uint32_t textureFlags) {
    return GrTextureCreate(MakeColorImage(color, 1), textureFlags);
}
HGrTexture GrBuildColorCubeTexture(uint32_t color, uint32_t textureFlags) {
    return GrTextureCreate(MakeColorImage(color, 6), textureFlags);
}
HGrMaterial GrBuildColorMaterial(uint32_t color, uint32_t materialFlags) {
    const bool isFaded = (materialFlags & GR_MATERIAL_INTERFACE) == GR_MATERIAL_INTERFACE;
    return GrMaterialCreate({{.texture = GrBuildColorTexture(color),
                              .op = color >> 24 == 0xFF && !isFaded ? GR_TEXOP_LOAD : GR_TEXOP_BLEND,
                              .flags = isFaded ? uint32_t{GR_TEXFLAG_FADED} : 0}},
                            materialFlags);
}

HGrGeoset GrBuildBox(const Coord3f& low, const Coord3f& high) {
    ASSERT(high.x >= low.x && high.y >= low.y && high.z >= low.z);
    TArray<Vertex> vertices;
    TArray<uint16_t> indices;
    const Coord2f corners[] = {{low.x, low.y}, {high.x, low.y}, {high.x, high.y}, {low.x, high.y}};
    const auto addCap = [&](float z, const Coord3f& normal, float centerV, float cornerV, bool isFlipped) {
        const auto center = static_cast<uint16_t>(vertices.Count());
        vertices.Add({{(low.x + high.x) / 2, (low.y + high.y) / 2, z}, normal, {0, centerV}});
        for (uint16_t i = 0; i < 4; ++i) {
            vertices.Add({{corners[i].x, corners[i].y, z}, normal, {0.25f * i, cornerV}});
            const auto a = static_cast<uint16_t>(center + 1 + i);
            const auto b = static_cast<uint16_t>(center + 1 + (i + 1) % 4);
            indices.Append(isFlipped ? std::array{center, b, a} : std::array{center, a, b});
        }
    };
    addCap(low.z, UP, 0, 0.25f, true);
    addCap(high.z, DOWN, 1, 0.75f, false);
    constexpr Coord3f normals[] = {{0, -1, 0}, {1, 0, 0}, {0, 1, 0}, {-1, 0, 0}};
    for (uint16_t i = 0; i < 4; ++i) {
        const auto first = static_cast<uint16_t>(vertices.Count());
        for (const float z : {low.z, high.z})
            for (uint16_t k = i; k < i + 2; ++k)
                vertices.Add({{corners[k % 4].x, corners[k % 4].y, z},
                              normals[i],
                              {0.25f * k, z == low.z ? 0.25f : 0.75f}});
        for (const uint16_t corner : {0, 1, 2, 2, 1, 3}) indices.Add(static_cast<uint16_t>(first + corner));
    }
    return GrGeosetCreate(FVF, vertices, indices);
}

HGrGeoset GrBuildQuad(const RectF& rect, float z, EGrBuildUv uv) {
    return MakeQuad(rect, z, uv == GR_BUILD_UV_TEXTURE ? RectF{0, 1, 1, 0} : RectF{-1, -1, 1, 1});
}
HGrModel GrBuildQuadModel(const RectF& rect, float z, EGrBuildUv uv, const HGrMaterial& material) {
    return MakeModel(GrBuildQuad(rect, z, uv), material);
}

HGrModel GrBuildImageModel(const RectF& rect, float z, const GrSheetPlace& image) {
    const Coord2u dims = IGrTextureGetServices().GetInfo(IGrTextureGetDdiId(image.texture)).dims;
    const auto width = static_cast<float>(dims.x), height = static_cast<float>(dims.y);
    const RectF uv = {static_cast<float>(image.rect.x0) / width, static_cast<float>(image.rect.y1) / height,
                      static_cast<float>(image.rect.x1) / width, static_cast<float>(image.rect.y0) / height};
    // A pixel shows what lies at its upper left corner, so half a pixel more is its middle.
    const float u = uv.Width() / rect.Width() / 2, v = -uv.Height() / rect.Height() / 2;
    const HGrMaterial material = GrMaterialCreate(
        {{image.texture, GR_TEXOP_BLEND, GR_TEXFLAG_TINTED | GR_TEXFLAG_CLAMP}}, GR_MATERIAL_INTERFACE);
    return MakeModel(MakeQuad(rect, z, {uv.x0 + u, uv.y0 + v, uv.x1 + u, uv.y1 + v}), material);
}

HGrModel GrBuildDiscModel(const Coord3f& center, float radius, uint32_t sides, EGrBuildUv uv,
                          const HGrMaterial& material) {
    ASSERT(sides >= 3);
    const auto getUv = [uv](Coord2f p) {
        return uv == GR_BUILD_UV_TEXTURE ? Coord2f{0.5f + p.x / 2, 0.5f - p.y / 2} : p;
    };
    TArray<Vertex> vertices{{center, UP, getUv({0, 0})}};
    TArray<uint16_t> indices;
    for (uint32_t i = 0; i < sides; ++i) {
        const Coord2f p = OnCircle(i, sides);
        vertices.Add({center + Coord3f{p.x, p.y, 0} * radius, UP, getUv(p)});
        indices.Append(std::array<uint16_t, 3>{0, static_cast<uint16_t>((i + 1) % sides + 1),
                                               static_cast<uint16_t>(i + 1)});
    }
    return MakeModel(GrGeosetCreate(FVF, vertices, indices), material);
}

HGrGeoset GrBuildRingGeoset(Coord2f center, float radius, float bottom, float top, uint32_t sides) {
    ASSERT(sides >= 3);
    TArray<Vertex> vertices;
    TArray<uint16_t> indices;
    const auto place = [&](uint32_t i, float z) {
        const Coord2f p = OnCircle(i, sides) * radius;
        return Coord3f{center.x + p.x, center.y + p.y, z};
    };
    const auto along = [sides](uint32_t i) { return static_cast<float>(i) / static_cast<float>(sides); };
    const auto add = [&](uint32_t a, uint32_t b, uint32_t c) {
        for (const uint32_t index : {a, b, c}) indices.Add(static_cast<uint16_t>(index));
    };
    // The share of the texture that the side takes, seen from the centre.
    const float rim = std::atan2(std::abs(top - bottom) / 2, radius) / std::numbers::pi_v<float>;

    for (const bool isTop : {true, false}) {
        const float z = isTop ? top : bottom, v = isTop ? 0.5f + rim : 0.5f - rim;
        const auto first = static_cast<uint32_t>(vertices.Count());
        vertices.Add({{center.x, center.y, z}, isTop ? DOWN : UP, {0.5f, isTop ? 1.0f : 0.0f}});
        for (uint32_t i = 0; i <= sides; ++i) vertices.Add({place(i, z), isTop ? DOWN : UP, {along(i), v}});
        for (uint32_t i = 1; i <= sides; ++i)
            add(first, first + i + (isTop ? 0 : 1), first + i + (isTop ? 1 : 0));
    }
    const auto side = static_cast<uint32_t>(vertices.Count());
    for (uint32_t i = 0; i <= sides; ++i) {
        const Coord2f out = OnCircle(i, sides);
        vertices.Add({place(i, top), {out.x, out.y, 0}, {along(i), 0.5f + rim}});
        vertices.Add({place(i, bottom), {out.x, out.y, 0}, {along(i), 0.5f - rim}});
        if (i == sides) break;
        const uint32_t u = side + 2 * i;
        add(u, u + 1, u + 2);
        add(u + 2, u + 1, u + 3);
    }
    return GrGeosetCreate(FVF, vertices, indices);
}
HGrModel GrBuildRingModel(Coord2f center, float radius, float bottom, float top, uint32_t sides,
                          const HGrMaterial& material) {
    return MakeModel(GrBuildRingGeoset(center, radius, bottom, top, sides), material);
}
