// Two lists of places that a map keeps. Plain values; any thread.
//
//     const MapLocations locations = TRY(MapLocationsRead(MAP_STAGE_BLOAT, chunk));
#pragma once

#include <array>

#include "Base/Rtl/Coord.h"
#include "Engine/Map/Base/MsChunk.h"

struct MapLocation {
    Coord2f position;
    float value = 0;  // up to 65,534
    float angleRadians = 0;
};
using MapLocations = std::array<TArray<MapLocation>, 2>;

// Stripped, values are nearly whole numbers and angles 256ths of a turn.
Result<MapLocations> MapLocationsRead(EMapStage stage, std::span<const std::byte> chunk);
ByteArray MapLocationsWrite(EMapStage stage, const MapLocations& locations);
