#include "Engine/Map/Base/MapParams.h"

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Str.h"
#include "Engine/Map/Base/MsChunk.h"

namespace {

constexpr uint32_t PARAMS_MAGIC = 0x5943EEEF;
constexpr uint8_t PARAMS_VERSION = 2;
constexpr float COORDINATE_MAX = 1 << 22;  // up to here floats still tell half units apart

static_assert(sizeof(MapParams) == 36, "the record is stored as it is");

MapGuid Scramble(MapGuid guid, std::u16string_view filename) {
    ASSERT(!filename.empty());
    const uint32_t key = StrHashI(filename.substr(1)) * 2 ^ StrHashI(filename);
    for (uint32_t& word : guid) word ^= key;
    return guid;
}

bool IsWholeChunks(float from, float to) {
    const float chunks = (to - from) / CHUNK_DIMS;
    return from >= -COORDINATE_MAX && to <= COORDINATE_MAX && chunks >= 1 && chunks <= MAP_CHUNKS_MAX &&
           MathRound(chunks) * CHUNK_DIMS == to - from;
}

}  // namespace

MapParams MapParamsCreateDefault(Coord2f dims) {
    const Coord2i chunkDims = MapGetDims({0, 0, dims.x, dims.y}, CHUNK_DIMS);
    ASSERT(chunkDims.x * CHUNK_DIMS == dims.x);
    ASSERT(chunkDims.y * CHUNK_DIMS == dims.y);
    const Coord2f corner = {-(chunkDims.x / 2) * CHUNK_DIMS, -(chunkDims.y / 2) * CHUNK_DIMS};
    return {.rect = RectF::At(corner, dims),
            .flags = MAP_DETAIL_MODULATE_2X << MAP_DETAIL_SHIFT | MAP_FLAG_MODULATE_2X};
}

Result<MapParams> MapParamsRead(std::span<const std::byte> bytes, std::u16string_view filename) {
    if (filename.empty()) return Fail("the file's id has no coded name");
    ByteCursor cursor(bytes);
    TRY(MsReadSignature<uint8_t>(cursor, PARAMS_MAGIC, PARAMS_VERSION));
    std::optional<MapParams> params = cursor.Read<MapParams>();
    if (!params) return Fail("parameters cut short");
    const RectF& rect = params->rect;
    if (!IsWholeChunks(rect.x0, rect.x1) || !IsWholeChunks(rect.y0, rect.y1))
        return Fail("the map's rectangle isn't 1 to %d whole chunks a side", MAP_CHUNKS_MAX);

    if (!params->GetDetailLevel()) params->flags |= 1u << MAP_DETAIL_SHIFT;
    if (params->WantsModulate2x()) params->flags |= MAP_FLAG_MODULATE_2X;
    params->guid = Scramble(params->guid, filename);
    return *params;
}

ByteArray MapParamsWrite(const MapParams& params, std::u16string_view filename) {
    ByteWriter writer;
    MsWriteSignature<uint8_t>(writer, PARAMS_MAGIC, PARAMS_VERSION);
    writer.Write(MapParams{params.rect, params.flags, Scramble(params.guid, filename)});
    return writer.Take();
}

bool MapIsPlace(const Coord3f& point) { return MathLength(point) <= 2 * COORDINATE_MAX; }

Coord2i MapGetDims(const RectF& map, float cellSize) {
    return {MathRoundToInt(map.Width() / cellSize), MathRoundToInt(map.Height() / cellSize)};
}

Coord2i MapGetCell(const RectF& map, Coord2f point, float cellSize) {
    return {MathFloorToInt((point.x - map.x0) / cellSize), MathFloorToInt((map.y1 - point.y) / cellSize)};
}

Coord2i MapGetCellClamped(const RectF& map, Coord2f point, float cellSize) {
    const Coord2i cell = MapGetCell(map, point, cellSize), dims = MapGetDims(map, cellSize);
    return {std::clamp(cell.x, 0, std::max(dims.x - 1, 0)), std::clamp(cell.y, 0, std::max(dims.y - 1, 0))};
}

RectF MapGetCellRect(const RectF& map, Coord2i cell, float cellSize) {
    const float west = map.x0 + cell.x * cellSize, north = map.y1 - cell.y * cellSize;
    return {west, north - cellSize, west + cellSize, north};
}
