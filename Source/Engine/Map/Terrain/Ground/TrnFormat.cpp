#include "Engine/Map/Terrain/Ground/TrnFormat.h"

constexpr uint64_t TILES_MAX = 1 << 24;

Result<void> TrnCheckDims(const RectF& mapRect, Coord2u dims) {
    if (!dims.x || !dims.y || dims.x % CHUNK_SIZE || dims.y % CHUNK_SIZE ||
        uint64_t{dims.x} * dims.y > TILES_MAX)
        return Fail("a terrain can't have %u x %u tiles", dims.x, dims.y);
    if (dims.x * XY_DIST != mapRect.Width() || dims.y * XY_DIST != mapRect.Height())
        return Fail("the terrain isn't as large as the map");
    return {};
}

Result<void> TrnShadowLoad(ByteCursor& cursor, std::span<TrnChunkShadow> shadows) {
    for (TrnChunkShadow& shadow : shadows) {
        shadow.stream = TRY(MsReadList<uint32_t, std::byte>(cursor));
        shadow.mask = TRY(MsRead<decltype(shadow.mask)>(cursor));
    }
    return {};
}

void TrnShadowSave(ByteWriter& writer, std::span<const TrnChunkShadow> shadows) {
    for (const TrnChunkShadow& shadow : shadows) {
        MsWriteList<uint32_t>(writer, shadow.stream);
        writer.Write(shadow.mask);
    }
}
