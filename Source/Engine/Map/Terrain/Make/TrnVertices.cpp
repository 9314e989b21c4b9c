#include "Engine/Map/Terrain/Make/TrnVertices.h"

namespace {

constexpr float UV_INSET = 1.0f / 2048;
constexpr float QUADRANT_TEXELS = TRN_TILE_TEXELS / 2;
constexpr float QUADRANT_MARGIN = 8.5f;  // texels that are never shown, so that small mipmaps don't bleed

Coord3f GetNormal(const TrnGround& ground, Coord2i sample) {
    const auto slope = [&](Coord2i step) {
        return (ground.heights.GetClamped(sample + step) - ground.heights.GetClamped(sample - step)) /
               XY_DIST;
    };
    return {slope({1, 0}), slope({0, -1}), -2};
}

Coord2f GetUv(Coord2i inChunk) {
    return Coord2f{static_cast<float>(inChunk.x), static_cast<float>(inChunk.y)} * (1.0f / CHUNK_SIZE);
}

// A cell of two quadrants takes two layers. What doesn't fit then is left out.
std::array<RectF, TRN_LAYERS_MAX> GetLayerUvs(const TrnLayers& layers, const CTrnAtlasLayout& atlas) {
    std::array<RectF, TRN_LAYERS_MAX> uvs;
    size_t count = 0;
    for (const auto [tileId, cell] : layers.Get())
        for (const std::optional<TrnQuadrant> quadrant :
             {std::optional(TRN_CELLS[cell].first), TRN_CELLS[cell].second})
            if (quadrant && count < uvs.size()) uvs[count++] = atlas.GetUvs(tileId, *quadrant);
    std::fill(uvs.begin() + count, uvs.end(), atlas.GetBlankUvs());
    return uvs;
}

}  // namespace

CTrnAtlasLayout::CTrnAtlasLayout(size_t tileCount) {
    ASSERT(tileCount <= MAP_TILE_MAX_COUNT);
    const uint32_t bits = std::bit_width(tileCount);
    m_slots = {1u << (bits - bits / 2), 1u << bits / 2};
}

RectF CTrnAtlasLayout::ToUvs(Coord2f texel, float size) const {
    const Coord2u dims = GetDims();
    return {texel.x / dims.x, texel.y / dims.y, (texel.x + size) / dims.x, (texel.y + size) / dims.y};
}

RectF CTrnAtlasLayout::GetUvs(uint32_t tileId, TrnQuadrant quadrant) const {
    const Coord2u origin = GetOrigin(tileId + 1);
    const RectF uvs = ToUvs({origin.x + quadrant.index % 2 * QUADRANT_TEXELS + QUADRANT_MARGIN,
                             origin.y + quadrant.index / 2 * QUADRANT_TEXELS + QUADRANT_MARGIN},
                            QUADRANT_TEXELS - 2 * QUADRANT_MARGIN);
    return quadrant.isTurned ? RectF{uvs.x1, uvs.y1, uvs.x0, uvs.y0} : uvs;
}

RectF CTrnAtlasLayout::GetBlankUvs() const { return ToUvs({QUADRANT_TEXELS, QUADRANT_TEXELS}, 1); }

void TrnGeoBuildVertices(const TrnGround& ground, Coord2i chunk,
                         std::span<TrnVertex, TRN_CHUNK_VERTICES> vertices) {
    MapForEachCell({0, 0, TRN_CHUNK_SAMPLES, TRN_CHUNK_SAMPLES}, [&](Coord2i inChunk) {
        const Coord2i sample = chunk * CHUNK_SIZE + inChunk;
        vertices[TrnGetVertexIndex(inChunk)] = {
            ground.GetPosition(sample), GetNormal(ground, sample),
            GetUv(inChunk) * (1 - 2 * UV_INSET) + Coord2f{UV_INSET, UV_INSET}};
    });
}

void TrnGeoBuildHighDetail(const TrnGround& ground, Coord2i chunk, const CTrnAtlasLayout& atlas,
                           std::span<TrnHighDetailVertex, TRN_HIGH_DETAIL_VERTICES> vertices) {
    std::array<TrnVertex, TRN_CHUNK_VERTICES> shared;
    TrnGeoBuildVertices(ground, chunk, shared);
    TrnChunkLayers layers;
    TrnTexComputeLayers(ground, chunk, layers);

    auto vertex = vertices.begin();
    MapForEachCell({0, 0, CHUNK_SIZE, CHUNK_SIZE}, [&](Coord2i tile) {
        const auto uvs = GetLayerUvs(layers[tile.y * CHUNK_SIZE + tile.x], atlas);
        MapForEachCell({0, 0, 2, 2}, [&](Coord2i corner) {
            const TrnVertex& sample = shared[TrnGetVertexIndex(tile + corner)];
            const auto pick = [&](const RectF& rect) {
                return Coord2f{corner.x ? rect.x1 : rect.x0, corner.y ? rect.y1 : rect.y0};
            };
            *vertex++ = {sample.position,
                         sample.normal,
                         {pick(uvs[0]), pick(uvs[1]), pick(uvs[2])},
                         GetUv(tile + corner)};
        });
    });
}

TArray<uint16_t> TrnGeoBuildHighDetailIndices() {
    TArray<uint16_t> indices;
    indices.Reserve(6 * CHUNK_SIZE * CHUNK_SIZE);
    for (uint16_t first = 0; first < TRN_HIGH_DETAIL_VERTICES; first += 4)
        for (const uint16_t corner : {0, 1, 2, 2, 1, 3}) indices.Add(first + corner);
    return indices;
}
