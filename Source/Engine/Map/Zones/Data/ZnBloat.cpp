#include "Base/Rtl/Math.h"
#include "Engine/Map/Zones/Data/ZnData.h"
#include "Engine/Map/Zones/Data/ZnFormat.h"

namespace {

template <class Expand>
Result<void> ExpandEach(EZnTag tag, ByteCursor& in, ByteWriter& out, Expand&& expand) {
    TRY(MsChunkRead(MAP_STAGE_STRIP, in, tag));
    const size_t content = MsChunkWrite(MAP_STAGE_BLOAT, out, tag);
    const uint32_t count = TRY(MsRead<uint32_t>(in));
    out.Write(count);
    for (uint32_t i = 0; i < count; ++i) TRY(expand());
    MsChunkEnd(MAP_STAGE_BLOAT, out, content);
    return {};
}

Result<void> CopySubChunk(ByteCursor& in, ByteWriter& out) {
    const MsChunkHeader header = TRY(MsChunkReadAny(MAP_STAGE_BLOAT, in));
    MsChunkWrite(MAP_STAGE_BLOAT, out, header.tag, TRY(MsReadBytes(in, header.length)));
    return {};
}

Result<void> ExpandDef(ByteCursor& in, ByteWriter& out) {
    out.Write(TRY(MsRead<uint32_t>(in)));
    if (!in.ReadString<char16_t>()) return Fail("a name is cut short");
    const ZnDefCounts counts = TRY(MsRead<ZnDefCounts>(in));
    out.Write(counts);
    out.WriteBytes(TRY(MsReadBytes(in, counts.GetArrayBytes())));
    return {};
}

Result<void> ExpandZone(const RectF& mapRect, ByteCursor& in, ByteWriter& out, ByteArray& rasters) {
    const ZnStrippedZone head = TRY(MsRead<ZnStrippedZone>(in));
    const auto corners = TRY((MsReadList<uint32_t, Coord2f>(in)));
    // What the loader will leave out needs none.
    ZnRaster raster;
    if (const std::optional<RectF> bounds = ZnGetBounds(corners))
        raster = TRY(ZnRaster::Build(CZnBsp(corners), MathRectIntersect(*bounds, mapRect), rasters));
    out.Write(ZnBloatedZone{head.defId, head.seed, ZnDecodeAltitude(head.altitude)});
    MsWriteList<uint32_t>(out, corners);
    out.Write(raster);
    return {};
}

}  // namespace

Result<void> ZnBloat(const RectF& mapRect, std::span<const std::byte> stripped, ByteWriter& bloated) {
    ByteCursor in(stripped);
    ByteArray rasters;
    TRY(MsReadSignature<uint8_t>(in, ZN_CHUNK_MAGIC, ZN_CHUNK_VERSION));
    MsWriteSignature<uint32_t>(bloated, ZN_CHUNK_MAGIC, ZN_CHUNK_VERSION);
    TRY(ExpandEach(ZN_TAG_DEFS, in, bloated, [&] { return ExpandDef(in, bloated); }));
    TRY(CopySubChunk(in, bloated));
    TRY(ExpandEach(ZN_TAG_ZONES, in, bloated, [&] { return ExpandZone(mapRect, in, bloated, rasters); }));
    MsChunkWrite(MAP_STAGE_BLOAT, bloated, ZN_TAG_RASTERS, rasters);
    return CopySubChunk(in, bloated);
}
