#include "Engine/Map/Layers/MapLocations.h"

#include "Base/Rtl/Math.h"

namespace {

constexpr uint32_t LOCATIONS_MAGIC = 0x090923F8;
constexpr uint32_t LOCATIONS_VERSION = 0;
constexpr float VALUE_STEP = 65535.0f / 65536, ANGLE_STEP = MATH_PI / 128;

static_assert(sizeof(MapLocation) == 16, "the Bloated record is stored as it is");
struct [[gnu::packed]] StrippedLocation {
    float x, y;
    uint8_t angle;
    uint16_t value;
};

Result<TArray<MapLocation>> ReadList(EMapStage stage, ByteCursor& cursor) {
    if (stage != MAP_STAGE_STRIP) return MsReadList<uint16_t, MapLocation>(cursor);
    const TArray<StrippedLocation> records = TRY(MsReadList<uint16_t, StrippedLocation>(cursor));
    TArray<MapLocation> list;
    for (const StrippedLocation& record : records)
        list.Add({{record.x, record.y}, record.value * VALUE_STEP, record.angle * ANGLE_STEP});
    return list;
}

void WriteList(EMapStage stage, ByteWriter& writer, std::span<const MapLocation> list) {
    if (stage != MAP_STAGE_STRIP) return MsWriteList<uint16_t>(writer, list);
    TArray<StrippedLocation> records;
    for (const auto& [position, value, angle] : list)
        records.Add({position.x, position.y, uint8_t(MathRoundToInt(angle / ANGLE_STEP)),
                     uint16_t(MathRoundToInt(value / VALUE_STEP))});
    MsWriteList<uint16_t>(writer, records);
}

}  // namespace

Result<MapLocations> MapLocationsRead(EMapStage stage, std::span<const std::byte> chunk) {
    ByteCursor cursor(chunk);
    TRY(MsReadSignature<uint32_t>(cursor, LOCATIONS_MAGIC, LOCATIONS_VERSION));
    MapLocations locations;
    for (uint8_t tag; (tag = TRY(MsChunkReadAny(stage, cursor)).tag) != MS_TAG_END;) {
        if (tag >= locations.size()) return Fail("there is no list %u", tag);
        const TArray<MapLocation> list = TRY(ReadList(stage, cursor));
        for (const auto& [position, value, angle] : list)
            if (!std::isfinite(MathLengthSq(position) + value + angle)) return Fail("a location is nowhere");
        locations[tag].Append(list);
    }
    return locations;
}

ByteArray MapLocationsWrite(EMapStage stage, const MapLocations& locations) {
    ByteWriter writer;
    MsWriteSignature<uint32_t>(writer, LOCATIONS_MAGIC, LOCATIONS_VERSION);
    for (uint8_t tag = 0; tag < locations.size(); ++tag) {
        // A list may be longer than one sub-chunk can count.
        for (std::span<const MapLocation> rest = locations[tag]; !rest.empty();) {
            const size_t count = std::min<size_t>(rest.size(), UINT16_MAX);
            MsChunkWrite(stage, writer, tag, [&] { WriteList(stage, writer, rest.first(count)); });
            rest = rest.subspan(count);
        }
    }
    MsChunkWrite(stage, writer, MS_TAG_END);
    return writer.Take();
}
