// The chunk's blocks name each other's records by byte offsets. Each block is read from end to end, and the
// offsets become indices.

#include <map>

#include "Engine/Map/Base/MsChunk.h"
#include "Engine/Map/Sight/Sight.h"

namespace {

using Indices = std::map<uint32_t, uint32_t>;  // by byte offset

Result<ByteCursor> ReadBlock(ByteCursor& cursor, uint8_t tag) {
    const MsChunkHeader header = TRY(MsChunkRead(MAP_STAGE_BLOAT, cursor, tag));
    return ByteCursor(TRY(MsReadBytes(cursor, header.length)));
}

Result<uint32_t> FindIndex(const Indices& indices, uint32_t offset) {
    const auto found = indices.find(offset);
    if (found == indices.end()) return Fail("no record at offset %u", offset);
    return found->second;
}

Result<StModel> ReadModel(ByteCursor& block) {
    StModel model;
    for (const uint32_t offset : TRY(MsReadList<uint32_t, uint32_t>(block))) {
        if (offset != block.Position()) return Fail("a solid isn't where its model says");
        StSolid& solid = model.Emplace();
        solid.flags = TRY(MsRead<uint32_t>(block));
        solid.planes = TRY(MsReadList<uint32_t, Plane>(block));
        if (solid.planes.Count() < 3 || solid.planes.Count() > ST_MAX_PLANES ||
            !std::ranges::all_of(solid.planes, StIsFinite))
            return Fail("a solid has %u planes, or one that isn't finite", solid.planes.Count());
    }
    return model;
}

Result<void> ReadPlacements(ByteCursor block, ByteCursor modelBlock, StData& data) {
    Indices models;
    while (!modelBlock.IsAtEnd()) {
        models.emplace(modelBlock.Position(), data.models.Count());
        data.models.Add(TRY(ReadModel(modelBlock)));
    }
    while (!block.IsAtEnd()) {
        StPlacement placement = TRY(MsRead<StPlacement>(block));
        placement.model = TRY(FindIndex(models, placement.model));
        if (!std::ranges::all_of(placement.worldToModel.rows, StIsFinite))
            return Fail("a transform isn't finite");
        if (placement.key != ST_KEY_NONE)
            data.placementsByKey.emplace(placement.key, data.placements.Count());
        data.placements.Add(placement);
    }
    return {};
}

Result<void> ReadNodes(ByteCursor block, StData& data) {
    constexpr uint32_t DEEPEST = 64;  // queries recurse
    Indices nodes;
    while (!block.IsAtEnd()) {
        nodes.emplace_hint(nodes.end(), block.Position(), data.nodes.Count());
        const StNodeRecord record = TRY(MsRead<StNodeRecord>(block));
        if (!std::isfinite(record.split)) return Fail("a split isn't finite");
        data.nodes.Add({record.children, record.split, uint32_t(data.listed.Count()), record.count});
        data.listed.Append(TRY(MsReadArray<uint32_t>(block, record.count)));
    }
    for (const uint32_t placement : data.listed)
        if (placement >= data.placements.Count()) return Fail("placement %u doesn't exist", placement);

    // A child comes after its only parent, so there is no ring.
    TArray<uint32_t> depths;
    depths.SetCount(data.nodes.Count());
    for (uint32_t node = 0; node < data.nodes.Count(); ++node)
        for (uint32_t& child : data.nodes[node].children) {
            if (!child) continue;
            child = TRY(FindIndex(nodes, child));
            if (child <= node || depths[child] || depths[node] == DEEPEST)
                return Fail("the nodes are no tree");
            depths[child] = depths[node] + 1;
        }
    return {};
}

float FindGrowth(const StData& data) {
    TArray<float> ofModels;
    for (const StModel& model : data.models) {
        float& growth = ofModels.Emplace();
        for (const StSolid& solid : model)
            for (const StCorner& corner : StFindCorners(solid))
                growth = std::max(growth, MathLength(corner.growth));
    }
    float growth = 0;
    for (const StPlacement& placement : data.placements)
        for (const Plane& row : placement.worldToModel.rows)
            growth = std::max(growth, ofModels[placement.model] / MathLength(row.normal));
    return growth;
}

}  // namespace

Result<StSight> StLoad(std::span<const std::byte> chunk) {
    ByteCursor cursor(chunk);
    TRY(MsReadSignature<uint32_t>(cursor, ST_CHUNK_MAGIC, ST_CHUNK_VERSION));
    const ByteCursor nodes = TRY(ReadBlock(cursor, ST_TAG_NODES));
    const ByteCursor placements = TRY(ReadBlock(cursor, ST_TAG_PLACEMENTS));
    const ByteCursor models = TRY(ReadBlock(cursor, ST_TAG_MODELS));
    TRY(MsChunkRead(MAP_STAGE_BLOAT, cursor, MS_TAG_END));

    auto data = std::make_shared<StData>();
    TRY(ReadPlacements(placements, models, *data));
    TRY(ReadNodes(nodes, *data));
    data->growth = FindGrowth(*data);
    return StSight(std::move(data));
}
