// Writes a map's path, sight and mesh chunks in the download format. Any thread may call.
//
//     const ByteArray path = TRY(PathContentWriteChunk(inputs, startPoints, {{"well", {120, -340}}}));
#pragma once

#include "Engine/Map/PathBuild/PathBloat.h"

// A place that players must be able to reach: an exit, or the position of a character.
struct PathContentSpot {
    std::string name;
    AgentPoint point;
};

// Without checks, for a first conversion of the whole map, which returns the inputs for
// PathContentWriteChunk.
ByteArray PathContentWriteUnchecked(std::span<const Coord2f> startPoints, uint32_t checksum = 0);

// Converts the map once to get the checksum. The inputs must be those that the client gets from its other
// layers. Fails if a start point or a spot is blocked, or can't be reached from the others.
Result<ByteArray> PathContentWriteChunk(const PathBloatInputs& inputs, std::span<const Coord2f> startPoints,
                                        std::span<const PathContentSpot> spots);

ByteArray PathContentWriteSightChunk();

// A navigation mesh of the tiles in `rect` whose centres are open. Altitudes are z, which points down.
ByteArray PathContentWriteMesh(const RectF& rect, const std::function<bool(Coord2f)>& isOpen,
                               const std::function<float(Coord2f)>& getAltitude);
