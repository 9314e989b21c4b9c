// The chunks that MapWrite works out from a description.
#pragma once

#include "Sandbox/Content/Map/MapDesc.h"

MapChunkDesc MapWriteProps(std::span<const MapPropDesc> props);
// From the props' cylinders.
Result<ByteArray> MapWriteVisData(const MapDesc& map, const PrModelSource& models);
// They show the sky and the terrain.
ByteArray MapWriteCubeMaps(const MapDesc& map);
