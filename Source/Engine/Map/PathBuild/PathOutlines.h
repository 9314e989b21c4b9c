// The first stage of building: all that bounds the walkable area, plane by plane.
#pragma once

#include "Engine/Map/PathBuild/PathBloat.h"

using Coord2d = TCoord2<double>;

constexpr double PathCross(Coord2d a, Coord2d b) { return a.x * b.y - a.y * b.x; }
// At one y, the greater x counts as higher. So no two points are at one height, and no segment is level. The
// query nodes need an exact comparison: with a tolerance, three points could each lie above the next.
constexpr bool PathIsAbove(Coord2d a, Coord2d b) { return a.y != b.y ? a.y > b.y : a.x > b.x; }

struct PathSegment {
    Coord2d start, end;  // the upper end, and the lower
    uint16_t portal;

    Coord2d Vector() const { return end - start; }
    // Positive on the side of greater x, and under a horizontal segment.
    double GetSide(Coord2d point) const { return PathCross(Vector(), point - start); }
};

struct PathPortalDef {
    uint16_t pairMap, id;
    uint8_t sides;
};

struct PathOutlines {
    TArray<PathSegment> segments;
    TArray<PathPortalDef> portals;
    TArray<Coord2f> seedPoints;
};

// The boundary of the terrain that the start points reach, and the outlines of the inputs.
Result<TArray<PathOutlines>> PathGatherSegments(const PathBloatInputs& inputs,
                                                std::span<const Coord2f> startPoints);
// Adds planes as the points need them.
Result<void> PathAddPoints(std::span<const PathPoint> points, TArray<PathOutlines>& planes);
