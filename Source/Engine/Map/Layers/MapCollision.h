// Lines that a map's maker drew for walkers not to cross. Only the conversion reads them, to build the paths.
// Plain values; any thread.
//
//     CollAddPathingPoints(TRY(CollRead(chunk)), points, linkLines);
#pragma once

#include "Engine/Map/PathBuild/PathBloat.h"

// The segment to the next point is a portal that opens on that side.
enum ECollFlags : uint8_t { COLL_PORTAL_LEFT = 0x1, COLL_PORTAL_RIGHT = 0x2 };

struct [[gnu::packed]] CollPoint {
    int32_t x, y;
    uint8_t flags = 0;
};
// At most 255 points. A closed shape repeats its first.
using CollShape = TArray<CollPoint>;

Result<TArray<CollShape>> CollRead(std::span<const std::byte> chunk);
ByteArray CollWrite(std::span<const CollShape> shapes);

// Appends what PathBloatInputs wants.
void CollAddPathingPoints(std::span<const CollShape> shapes, TArray<PathPoint>& points,
                          TArray<Coord2f>& linkLines);
