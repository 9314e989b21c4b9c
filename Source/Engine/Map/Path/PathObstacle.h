// Small trees and stones. They aren't cut out of the path maps: they are circles that agents steer round, in
// a grid over the map. Plain values; any thread.
//
//     const PathObstacleGrid grid = TRY(ObstacleGridBuild(mapRect, circles));
//     const PathContact contact = ObstacleGridQuery(grid, mapRect, position, velocity, radius, sweep);
#pragma once

#include <limits>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"
#include "Base/Rtl/Result.h"

class ByteCursor;
class ByteWriter;

struct PathObstacle {
    Coord2f center;
    float radius;
};

struct PathObstacleGrid {
    struct [[gnu::packed]] Cell {
        uint8_t count;
        uint16_t first;
    };

    Coord2i dims{};
    TArray<Cell> cells;            // row by row, from the greatest y
    TArray<PathObstacle> circles;  // a copy for each cell that one is near
};

// As it stands, nothing is touched.
struct PathContact {
    static constexpr float NEVER = std::numeric_limits<float>::infinity();

    float time = NEVER;  // in lengths of the motion; 0 when the circles overlap already
    PathObstacle obstacle = {{NEVER, NEVER}, 0};
};

// Circles of radius 0 are left out.
Result<PathObstacleGrid> ObstacleGridBuild(const RectF& map, std::span<const PathObstacle> circles);
Result<PathObstacleGrid> ObstacleGridRead(ByteCursor& cursor);
void ObstacleGridWrite(const PathObstacleGrid& grid, ByteWriter& writer);

// A circle's rim is outside it.
bool ObstacleGridContains(const PathObstacleGrid& grid, const RectF& map, Coord2f point);
// The first obstacle that a moving circle touches. `sweep` bounds the area that the motion covers.
PathContact ObstacleGridQuery(const PathObstacleGrid& grid, const RectF& map, Coord2f start, Coord2f motion,
                              float radius, const RectF& sweep);
