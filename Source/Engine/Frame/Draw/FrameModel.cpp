#include <array>
#include <map>

#include "Engine/Frame/Draw/IFrameModel.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelLayers.h"

namespace {

constexpr uint32_t MODEL_TAG = 0x66726D65;  // "frme"
constexpr uint32_t TEXTURE_FLAGS = GR_TEXTURE_FULL_DETAIL | GR_TEXTURE_NO_MIPS;
// Art that darkens what is behind it comes after the translucent art of its layer.
constexpr uint32_t SORT_DARKENING = GR_SORT_TRANSLUCENT + 1;
constexpr uint32_t PATTERN_BITS = 32;
// A colour that changes with every step must not fill the cache.
constexpr size_t COLORS_MAX = 256;

struct ModelCache {
    std::map<FilePath, HGrTexture> textures;
    std::map<std::tuple<FilePath, EGrTexOp, uint32_t>, HGrMaterial> art;
    std::map<std::pair<uint32_t, uint32_t>, HGrMaterial> colors;  // with their patterns
} s_models;

const HGrMaterial& GetArtMaterial(const FrameArt& art) {
    ASSERT(!art.file.IsEmpty());
    ASSERT(MathIsPow2(art.size.x) && MathIsPow2(art.size.y) && art.size.x >= art.size.y);
    const FilePath file = art.file.ToLower();
    const uint32_t flags =
        art.texFlags | GR_TEXFLAG_CLAMP | (art.texFlags & GR_TEXFLAG_DXTL ? 0 : uint32_t{GR_TEXFLAG_FADED});
    HGrMaterial& material = s_models.art[{file, art.op, flags}];
    if (!material) {
        HGrTexture& texture = s_models.textures[file];
        if (!texture) texture = GrTextureCreateFromFile(art.file, TEXTURE_FLAGS);
        material = GrMaterialCreate({{texture, art.op, flags}}, GR_MATERIAL_INTERFACE,
                                    art.op < GR_TEXOP_MODULATE ? uint32_t{GR_SORT_DEFAULT} : SORT_DARKENING);
    }
    return material;
}

const HGrMaterial& GetColorMaterial(uint32_t color, uint32_t pattern = ~0u) {
    if (s_models.colors.size() > COLORS_MAX) s_models.colors.clear();
    HGrMaterial& material = s_models.colors[{color, pattern}];
    if (!material) {
        CImage image(GR_FORMAT_ARGB8888, {PATTERN_BITS, 4}, 1);
        const std::span<std::byte> bits = image.GetBits();
        for (size_t i = 0; i < bits.size() / sizeof(color); ++i) {
            const uint32_t texel = pattern >> i % PATTERN_BITS & 1 ? color : 0;
            std::memcpy(&bits[i * sizeof(texel)], &texel, sizeof(texel));
        }
        material = GrMaterialCreate(
            {{GrTextureCreate(std::move(image), TEXTURE_FLAGS), GR_TEXOP_BLEND, GR_TEXFLAG_FADED}},
            GR_MATERIAL_INTERFACE);
    }
    return material;
}

struct Vertex {
    Coord3f position;
    Coord2f uv;
};

HGrModel MakeModel(std::span<const Vertex> vertices, std::span<const uint16_t> indices,
                   const HGrMaterial& material) {
    const HGrModel model =
        GrModelCreate({{GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), vertices, indices), material}});
    GrModelSetTag(model, MODEL_TAG);
    GrModelSetLayer(model, GR_MODEL_LAYER_INTERFACE);
    GrTransformIdentity(GR_TRANSFORM_WORLD);
    GrModelSetTransform(model, 0);
    return model;
}

// A column or row of vertices.
struct Line {
    float position, tex;
};

// Columns from the left, and rows from the top.
template <size_t N>
HGrModel MakeGrid(const std::array<Line, N>& columns, const std::array<Line, N>& rows,
                  const HGrMaterial& material) {
    std::array<Vertex, N * N> vertices;
    std::array<uint16_t, (N - 1) * (N - 1) * 6> indices;
    size_t count = 0;
    for (size_t row = 0; row < N; ++row)
        for (size_t column = 0; column < N; ++column) {
            const size_t at = row * N + column;
            vertices[at] = {{columns[column].position, rows[row].position, 0},
                            {columns[column].tex, rows[row].tex}};
            if (row + 1 < N && column + 1 < N)
                for (const size_t index : {at + N, at, at + 1, at + N, at + 1, at + N + 1})
                    indices[count++] = static_cast<uint16_t>(index);
        }
    return MakeModel(vertices, indices, material);
}

// A pixel shows what lies at its upper left corner, so the last one of an image is a pixel short of the edge.
// This is the edge's coordinate that brings `last` there.
float Overshoot(float first, float last, float length) {
    const float pixels = std::abs(length) / FrameGetPixelSize();
    return pixels < 1.5f ? last : last + (last - first) / (pixels - 1);
}

// One axis of a nine-slice, from the side at which the art's texels begin.
std::array<Line, 4> Slice(float from, float to, float nearBorder, float farBorder, float texels) {
    const float length = std::abs(to - from), borders = nearBorder + farBorder;
    // Borders that overlap are cut off where they meet.
    if (borders >= length && borders > 0) {
        nearBorder *= length / borders;
        farBorder *= length / borders;
    }
    const float inwards = to > from ? 1 : -1;
    // Moves each pixel's sample from its corner to its centre.
    const float shift = FrameGetPixelSize() / 2;
    return {{{from, shift / texels},
             {from + inwards * nearBorder, (nearBorder + shift) / texels},
             {to - inwards * farBorder, 1 - (farBorder - shift) / texels},
             {to, 1 + shift / texels}}};
}

}  // namespace

void FrameFreeModelCache() { s_models = {}; }

HGrModel IFrameModelBuildQuad(const RectF& rect, Coord2f texUpperLeft, Coord2f texLowerRight,
                              const HGrMaterial& material) {
    return MakeGrid<2>({{{rect.x0, texUpperLeft.x}, {rect.x1, texLowerRight.x}}},
                       {{{rect.y1, texUpperLeft.y}, {rect.y0, texLowerRight.y}}}, material);
}

HGrModel IFrameModelBuildImage(const RectF& rect, Coord2f firstTexel, Coord2f lastTexel,
                               const HGrMaterial& material) {
    const Coord2f end = {Overshoot(firstTexel.x, lastTexel.x, rect.Width()),
                         Overshoot(firstTexel.y, lastTexel.y, rect.Height())};
    return IFrameModelBuildQuad(rect, firstTexel, end, material);
}

HGrModel IFrameModelBuildColor(const RectF& rect, uint32_t color) {
    return IFrameModelBuildQuad(rect, {0, 0}, {1, 1}, GetColorMaterial(color));
}

HGrModel IFrameModelBuildArtQuad(const RectF& rect, const FrameArt& art, Coord2u sourcePosition,
                                 Coord2u sourceSize) {
    const auto toTex = [&](Coord2u texel, float offset) {
        return Coord2f{(static_cast<float>(texel.x) + offset) / static_cast<float>(art.size.x),
                       (static_cast<float>(texel.y) + offset) / static_cast<float>(art.size.y)};
    };
    return IFrameModelBuildImage(rect, toTex(sourcePosition, 0.5f), toTex(sourcePosition + sourceSize, -0.5f),
                                 GetArtMaterial(art));
}

HGrModel IFrameModelBuildArtFrame(const RectF& rect, const FrameInsets& border, const FrameArt& art) {
    std::array<Line, 4> columns =
        Slice(rect.x0, rect.x1, border.left, border.right, static_cast<float>(art.size.x));
    std::array<Line, 4> rows =
        Slice(rect.y1, rect.y0, border.top, border.bottom, static_cast<float>(art.size.y));
    // Mirrored, a pixel's corner lies on the other side of its centre.
    const auto mirror = [](std::array<Line, 4>& lines) {
        const float shift = lines[0].tex;
        for (Line& line : lines) line.tex -= 2 * shift;
    };
    if (rect.x1 < rect.x0) mirror(columns);
    if (rect.y1 < rect.y0) mirror(rows);
    return MakeGrid(columns, rows, GetArtMaterial(art));
}

// Four bars of a pixel's width, just inside the rectangle.
HGrModel IFrameModelBuildDashedRect(const RectF& rect, uint32_t color, uint32_t pattern) {
    const float pixel = FrameGetPixelSize();
    const auto [x0, y0, x1, y1] = rect;
    const RectF bars[] = {{x0, y0, x1, y0 + pixel},
                          {x0, y1 - pixel, x1, y1},
                          {x0, y0 + pixel, x0 + pixel, y1 - pixel},
                          {x1 - pixel, y0 + pixel, x1, y1 - pixel}};
    TArray<Vertex> vertices;
    TArray<uint16_t> indices;
    for (size_t i = 0; i < std::size(bars); ++i) {
        const RectF& bar = bars[i];
        for (const size_t corner : {0, 2, 1, 1, 2, 3})
            indices.Add(static_cast<uint16_t>(vertices.Count() + corner));
        for (const float y : {bar.y0, bar.y1})
            for (const float x : {bar.x0, bar.x1}) {
                const float along = i < 2 ? x - x0 + pixel / 2 : y - y0 - pixel / 2;
                vertices.Add({{x, y, 0}, {along / PATTERN_BITS, 0}});
            }
    }
    return MakeModel(vertices, indices, GetColorMaterial(color, pattern));
}
