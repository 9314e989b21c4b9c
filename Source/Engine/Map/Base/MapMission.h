// Where people enter a map, and the camera of its preview. Plain values; any thread.
//
//     const MapMission mission = TRY(MapMissionRead(bytes));
//     if (const MapStartPoint* start = mission.GetStartPoint(0, index)) ...
#pragma once

#include <array>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"
#include "Base/Rtl/Result.h"

constexpr uint32_t MAP_MISSION_START_TYPES = 3;

struct MapStartPoint {
    Coord2f position{};
    float facingRadians = 0;  // this and the value are stored for the first two types only
    uint32_t value = 0;
};

struct MapMission {
    std::array<TArray<MapStartPoint>, MAP_MISSION_START_TYPES> startPoints;
    Coord3f previewPosition = {0, 0, -7000};
    Coord3f previewTarget = {0, 1, 0};

    size_t GetStartPointCount(uint32_t type) const;
    const MapStartPoint* GetStartPoint(uint32_t type, size_t index) const;  // null past the end
};

MapMission MapMissionCreateDefault();
// A list that is cut short counts as empty.
Result<MapMission> MapMissionRead(std::span<const std::byte> bytes);
ByteArray MapMissionWrite(const MapMission& mission);
