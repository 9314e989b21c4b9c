// Writes a map's path, sight and mesh chunks as they are downloaded. Any thread.
//
//     const ByteArray path = TRY(PathContentWriteChunk(inputs, startPoints, {{"well", {120, -340}}}));
#pragma once

#include "Engine/Map/PathBuild/PathBloat.h"

// A place that everybody must be able to walk to: an exit, or where somebody stands.
struct PathContentSpot {
    std::string name;
    AgentPoint point;
};

// As it is given. That serves for a first conversion of the whole map, which gives the inputs for the next.
ByteArray PathContentWriteUnchecked(std::span<const Coord2f> startPoints, uint32_t checksum = 0);

// Converts the map once, for the checksum: the inputs must be those that the client will get from its other
// layers. Refuses a map on which a start point or a spot is blocked, or can't reach the others.
Result<ByteArray> PathContentWriteChunk(const PathBloatInputs& inputs, std::span<const Coord2f> startPoints,
                                        std::span<const PathContentSpot> spots);

ByteArray PathContentWriteSightChunk();

// A navigation mesh of the tiles within `rect` whose middle is open. Altitudes are z, which points down.
ByteArray PathContentWriteMesh(const RectF& rect, const std::function<bool(Coord2f)>& isOpen,
                               const std::function<float(Coord2f)>& getAltitude);
