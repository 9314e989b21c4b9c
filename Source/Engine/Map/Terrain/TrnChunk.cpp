#include "Engine/Map/Terrain/TrnChunk.h"

#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Map/Terrain/TrnMaterials.h"

namespace {

constexpr uint32_t BORDER_FENCE_COLOR = 0x6000FF00, MIDDLE_FENCE_COLOR = 0x600F0FFF;
constexpr float FENCE_HEIGHT = 50, FENCE_HALF_WIDTH = 12;
constexpr Coord2i EAST = {1, 0}, SOUTH = {0, 1};

// The overlay spans the whole terrain, and a sample lies in the middle of its texel.
void PlaceOverlay(const TrnChunk& chunk, const TrnGround& ground) {
    const Coord2f scale = {1.0f / ground.chunkDims.x, 1.0f / ground.chunkDims.y};
    constexpr float halfTile = 0.5f / CHUNK_SIZE;
    const CGrTransformScope scope(GR_TRANSFORM_TEXTURE);
    GrTransformSet(GR_TRANSFORM_TEXTURE,
                   GrMatrixFromTexRows({scale.x, 0, (chunk.coord.x - halfTile) * scale.x},
                                       {0, scale.y, (chunk.coord.y - halfTile) * scale.y}));
    GrModelSetTexTransform(chunk.model, 0);
}

// A V that stands on the ground.
struct Fence {
    TArray<Coord3f> vertices;
    TArray<uint16_t> indices;

    Fence& Add(const TrnGround& ground, Coord2i sample, Coord2i step) {
        const Coord3f up = {0, 0, -FENCE_HEIGHT};
        const Coord3f side =
            step == EAST ? Coord3f{0, FENCE_HALF_WIDTH, 0} : Coord3f{-FENCE_HALF_WIDTH, 0, 0};
        for (int32_t i = 0; i < CHUNK_SIZE; ++i, sample += step) {
            for (const size_t corner : {4, 2, 1, 4, 5, 2, 4, 3, 5, 4, 0, 3})
                indices.Add(static_cast<uint16_t>(vertices.Count() + corner));
            const Coord3f from = ground.GetPosition(sample), to = ground.GetPosition(sample + step);
            vertices.Append(
                std::array{from + up + side, from + up - side, to + up - side, to + up + side, from, to});
        }
        return *this;
    }
    GrSubmodelDesc ToSubmodel(uint32_t color) const {
        return {GrGeosetCreate(GR_FVF_POSITION, vertices, indices),
                GrMaterialCreate({{GrBuildColorTexture(color), GR_TEXOP_BLEND}},
                                 GR_MATERIAL_NO_DEPTH_WRITE | GR_MATERIAL_DISABLE_CULLING)};
    }
};

}  // namespace

void TrnChunkInstall(TrnChunk& chunk, const TrnGround& ground) {
    const bool isNew = static_cast<bool>(chunk.pendingGeoset);
    if (isNew) chunk.geoset = std::exchange(chunk.pendingGeoset, {});
    if (!chunk.pendingIndices.IsEmpty()) {
        const uint32_t vertexCount = std::ranges::max(chunk.pendingIndices) + 1;
        GrGeosetSetIndices(chunk.geoset, std::exchange(chunk.pendingIndices, {}), vertexCount);
    }
    if (chunk.geoset) chunk.drawnMesh = chunk.mesh;

    // New vertices always come with their material, in the same generation.
    const HGrMaterial material = std::exchange(chunk.pendingMaterial, {});
    if (!material) return;
    if (isNew) {
        chunk.model = TrnCreateModel(std::array{GrSubmodelDesc{chunk.geoset, material}});
        GrModelSetLayer(chunk.model, GR_MODEL_LAYER_TERRAIN);
    } else {
        GrModelSetSubmodelMaterial(chunk.model, 0, material);
    }
    if (GrMaterialGetTexTransformCount(material)) PlaceOverlay(chunk, ground);
}

HGrModel TrnGeoDebugModel(const TrnGround& ground, Coord2i chunk) {
    const Coord2i first = chunk * CHUNK_SIZE, last = ground.chunkDims - Coord2i{1, 1};
    const auto hasMiddleFence = [](int32_t across, int32_t lastAcross, int32_t along, int32_t lastAlong) {
        return (across == 1 || across == lastAcross - 1) && along > 0 && along < lastAlong;
    };
    TArray<GrSubmodelDesc> fences;
    fences.Add(Fence().Add(ground, first, EAST).Add(ground, first, SOUTH).ToSubmodel(BORDER_FENCE_COLOR));
    if (hasMiddleFence(chunk.y, last.y, chunk.x, last.x))
        fences.Add(
            Fence().Add(ground, first + SOUTH * (CHUNK_SIZE / 2), EAST).ToSubmodel(MIDDLE_FENCE_COLOR));
    if (hasMiddleFence(chunk.x, last.x, chunk.y, last.y))
        fences.Add(
            Fence().Add(ground, first + EAST * (CHUNK_SIZE / 2), SOUTH).ToSubmodel(MIDDLE_FENCE_COLOR));
    return TrnCreateModel(fences);
}
