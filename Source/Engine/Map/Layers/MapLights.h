// The point lights that stand on a map. The chunk is read and written on any thread; the lights shine, on the
// interactive thread, as long as their handles live.
//
//     const TArray<HGrLight> lights = MapLightsCreate(TRY(MapLightsRead(chunk)));
#pragma once

#include "Base/Rtl/Result.h"
#include "Engine/Gr/Scene/GrLight.h"

struct MapLight {
    Coord3f position;  // whole units, as the distances are
    uint32_t color;    // RGB 888
    float intensity;   // from −30 to 30, in steps of about a quarter
    float nearDistance, farDistance;
};

Result<TArray<MapLight>> MapLightsRead(std::span<const std::byte> chunk);
ByteArray MapLightsWrite(std::span<const MapLight> lights);

TArray<HGrLight> MapLightsCreate(std::span<const MapLight> lights);
