// The chunks that MapWrite computes from a description.
#pragma once

#include "Sandbox/Content/Map/MapDesc.h"

MapChunkDesc MapWriteProps(std::span<const MapPropDesc> props);
// Uses the props' cylinders.
Result<ByteArray> MapWriteVisData(const MapDesc& map, const PrModelSource& models);
// The cube maps show the sky and the terrain.
ByteArray MapWriteCubeMaps(const MapDesc& map);
