#include "Engine/Map/Base/MapMission.h"

#include "Base/Rtl/Math.h"
#include "Engine/Map/Base/MsChunk.h"

namespace {

constexpr uint32_t MISSION_MAGIC = 0x40010020;
constexpr uint8_t MISSION_VERSION = 10;
constexpr uint32_t PLAIN_TYPE = 2;  // its points are bare positions
constexpr float HALF_TURN = 127;

struct [[gnu::packed]] StartRecord {
    int32_t x, y;
    int8_t facing;
    uint32_t value;
};

template <class T>
TArray<T> ReadListOrNothing(ByteCursor& cursor) {
    Result<TArray<T>> items = MsReadList<uint16_t, T>(cursor);
    return items ? *std::move(items) : TArray<T>();
}

}  // namespace

size_t MapMission::GetStartPointCount(uint32_t type) const {
    ASSERT(type < MAP_MISSION_START_TYPES);
    return startPoints[type].Count();
}

const MapStartPoint* MapMission::GetStartPoint(uint32_t type, size_t index) const {
    return index < GetStartPointCount(type) ? &startPoints[type][index] : nullptr;
}

MapMission MapMissionCreateDefault() {
    MapMission mission;
    for (TArray<MapStartPoint>& points : mission.startPoints) points.Emplace();
    return mission;
}

Result<MapMission> MapMissionRead(std::span<const std::byte> bytes) {
    ByteCursor cursor(bytes);
    TRY(MsReadSignature<uint8_t>(cursor, MISSION_MAGIC, MISSION_VERSION));
    const auto position = cursor.Read<Coord3f>(), target = cursor.Read<Coord3f>();
    if (!position || !target) return Fail("preview camera cut short");
    if (!std::isfinite(MathLengthSq(*position) + MathLengthSq(*target)))
        return Fail("preview camera is nowhere");

    MapMission mission = {.startPoints = {}, .previewPosition = *position, .previewTarget = *target};
    for (uint32_t type = 0; type < PLAIN_TYPE; ++type)
        for (const StartRecord& record : ReadListOrNothing<StartRecord>(cursor))
            mission.startPoints[type].Add({{static_cast<float>(record.x), static_cast<float>(record.y)},
                                           record.facing * MATH_PI / HALF_TURN,
                                           record.value});
    for (const Coord2f point : ReadListOrNothing<Coord2f>(cursor)) {
        if (!std::isfinite(MathLengthSq(point))) return Fail("start point is nowhere");
        mission.startPoints[PLAIN_TYPE].Add({point});
    }
    return mission;
}

ByteArray MapMissionWrite(const MapMission& mission) {
    ByteWriter writer;
    MsWriteSignature<uint8_t>(writer, MISSION_MAGIC, MISSION_VERSION);
    writer.Write(mission.previewPosition);
    writer.Write(mission.previewTarget);
    for (uint32_t type = 0; type < PLAIN_TYPE; ++type) {
        TArray<StartRecord> records;
        for (const MapStartPoint& point : mission.startPoints[type]) {
            const float halfTurns = std::remainder(point.facingRadians / MATH_PI, 2.0f);
            records.Add({MathRoundToInt(point.position.x), MathRoundToInt(point.position.y),
                         static_cast<int8_t>(MathRoundToInt(halfTurns * HALF_TURN)), point.value});
        }
        MsWriteList<uint16_t>(writer, records);
    }
    TArray<Coord2f> positions;
    for (const MapStartPoint& point : mission.startPoints[PLAIN_TYPE]) positions.Add(point.position);
    MsWriteList<uint16_t>(writer, positions);
    return writer.Take();
}
