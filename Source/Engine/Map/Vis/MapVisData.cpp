#include "Engine/Map/Vis/MapVisData.h"

#include "Base/Rtl/Math.h"
#include "Engine/Map/Base/MsChunk.h"

namespace {

constexpr uint32_t MAGIC = 0x44534956;
constexpr uint32_t VERSION = 0;
constexpr uint32_t NO_RECORD = ~0u;
constexpr uint8_t NOTHING = 0, CODE_MAX = 255;

// A code stands for base + code · step.
struct Scale {
    float base, step;
};

// A code that comes twice is followed by the count of its further repeats.
Result<MapVisTops> Unpack(std::span<const std::byte> packed, size_t chunkIndex) {
    MapVisTops tops;
    tops.fill(INFINITY);
    if (packed.empty()) return tops;
    ByteCursor cursor(packed);
    TRY(MsReadBytes(cursor, chunkIndex * sizeof(uint32_t)));
    const uint32_t offset = TRY(MsRead<uint32_t>(cursor));
    if (offset == NO_RECORD) return tops;
    if (!cursor.Seek(offset)) return Fail("a chunk's heights lie outside");
    const auto [base, step] = TRY(MsRead<Scale>(cursor));
    if (!MapIsPlace({base, step * CODE_MAX, 0})) return Fail("a chunk's heights are no heights");

    int previous = -1;
    for (size_t block = 0; block < tops.size();) {
        const uint8_t code = TRY(MsRead<uint8_t>(cursor));
        size_t count = 1;
        if (std::exchange(previous, code) == code) {
            count += TRY(MsRead<uint8_t>(cursor));
            previous = -1;
        }
        if (count > tops.size() - block) return Fail("a run of heights is too long");
        if (code != NOTHING) std::fill_n(&tops[block], count, base + code * step);
        block += count;
    }
    return tops;
}

void Pack(const MapVisTops& tops, ByteWriter& writer) {
    const float highest = std::ranges::min(tops);
    float lowest = highest;
    for (const float top : tops)
        if (std::isfinite(top)) lowest = std::max(lowest, top);
    const float step = std::max((lowest - highest) / (CODE_MAX - 1), 1.0f);
    const auto getCode = [&](size_t block) {
        return std::isfinite(tops[block]) ? uint8_t(1 + MathFloorToInt((tops[block] - highest) / step))
                                          : NOTHING;
    };
    writer.Write(Scale{highest - step, step});
    for (size_t block = 0, end = 0; block < tops.size(); block = end) {
        const uint8_t code = getCode(block);
        while (end < tops.size() && getCode(end) == code) ++end;
        writer.Write(code);
        if (end - block >= 2) writer.Write(std::array{code, uint8_t(end - block - 2)});
    }
}

Result<MapVisData> Read(ByteCursor cursor) {
    TRY(MsReadSignature<uint32_t>(cursor, MAGIC, VERSION));
    const float margin = TRY(MsRead<float>(cursor));
    return MapVisData{margin, TRY(MsReadList<uint32_t, std::byte>(cursor))};
}

}  // namespace

MapVisTops MapVisData::GetTops(size_t chunkIndex) const { return *Unpack(packed, chunkIndex); }

Result<MapVisData> MapVisDataLoad(const RectF& mapRect, std::span<const std::byte> chunk) {
    Result<MapVisData> data = Read(ByteCursor(chunk));
    const Coord2i dims = MapGetDims(mapRect, CHUNK_DIMS);
    if (!data || !dims.x) return MapVisData();
    if (!MapIsPlace({0, 0, data->margin})) return Fail("the margin is no height");
    for (int32_t i = 0; i < dims.x * dims.y; ++i) TRY(Unpack(data->packed, i));
    return data;
}

ByteArray MapVisDataWrite(float margin, std::span<const MapVisTops> chunks) {
    ByteWriter packed;
    for (size_t i = 0; i < chunks.size(); ++i) packed.Write(NO_RECORD);
    for (size_t i = 0; i < chunks.size(); ++i) {
        if (!std::isfinite(std::ranges::min(chunks[i]))) continue;
        packed.Patch(i * sizeof(uint32_t), uint32_t(packed.Position()));
        Pack(chunks[i], packed);
    }
    ByteWriter writer;
    MsWriteSignature<uint32_t>(writer, MAGIC, VERSION);
    writer.Write(margin);
    MsWriteList<uint32_t>(writer, packed.Bytes());
    return writer.Take();
}
