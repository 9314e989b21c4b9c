#include "Engine/Map/Layers/MapOccluders.h"

#include "Base/Rtl/Math.h"
#include "Engine/Map/Base/MapParams.h"
#include "Engine/Map/Base/MsChunk.h"

namespace {

constexpr uint32_t OCCLUDERS_MAGIC = 0x46554342;
constexpr uint32_t OCCLUDERS_VERSION = 1;
constexpr uint8_t TAG_OCCLUDERS = 0;
constexpr int RAW_SUB_CHUNKS = 3;
constexpr float REACH = 20000;

struct [[gnu::packed]] OccluderHead {
    uint8_t cornerCount;
    uint32_t id;
};

}  // namespace

Result<TArray<Occluder>> OccludersLoad(std::span<const std::byte> chunk) {
    ByteCursor cursor(chunk);
    TRY(MsReadSignature<uint32_t>(cursor, OCCLUDERS_MAGIC, OCCLUDERS_VERSION));
    TRY(MsChunkRead(MAP_STAGE_STRIP, cursor, TAG_OCCLUDERS));
    TArray<Occluder> occluders;
    for (const uint16_t count = TRY(MsRead<uint16_t>(cursor)); occluders.Count() < count;) {
        if (TRY(MsRead<OccluderHead>(cursor)).cornerCount != Occluder().size())
            return Fail("an occluder hasn't four corners");
        occluders.Add(TRY(MsRead<Occluder>(cursor)));
        if (!std::ranges::all_of(occluders.Top(), MapIsPlace)) return Fail("an occluder is nowhere");
    }
    TRY(MsChunkRead(MAP_STAGE_STRIP, cursor, MS_TAG_END));
    return occluders;
}

ByteArray OccludersWrite(std::span<const Occluder> occluders) {
    ASSERT(occluders.size() <= UINT16_MAX);
    ByteWriter writer;
    MsWriteSignature<uint32_t>(writer, OCCLUDERS_MAGIC, OCCLUDERS_VERSION);
    MsChunkWrite(MAP_STAGE_STRIP, writer, TAG_OCCLUDERS);
    writer.Write(uint16_t(occluders.size()));
    for (uint32_t id = 0; id < occluders.size(); ++id) {
        writer.Write(OccluderHead{uint8_t(Occluder().size()), id});
        writer.Write(occluders[id]);
    }
    MsChunkWrite(MAP_STAGE_STRIP, writer, MS_TAG_END);
    return writer.Take();
}

Result<ByteArray> OccludersConvert(std::span<const std::byte> raw) {
    ByteCursor cursor(raw);
    TRY(MsReadSignature<uint32_t>(cursor, OCCLUDERS_MAGIC, OCCLUDERS_VERSION));
    for (int i = 0; i < RAW_SUB_CHUNKS; ++i) TRY(MsChunkSkip(MAP_STAGE_RAW, cursor));
    return ByteArray(raw.first(cursor.Position()));
}

// Maps have a few dozen, and most are within reach: a tree would save nothing.
void OccludersCollect(std::span<const Occluder> occluders, const Coord3f& eye, TArray<Coord3f>& corners) {
    for (const Occluder& quad : occluders) {
        const Coord3f center = (quad[0] + quad[1] + quad[2] + quad[3]) * 0.25f;
        if (MathLengthSq(center - eye) <= REACH * REACH) corners.Append(quad);
    }
}
