// The first stage of building: all that bounds the walkable area, plane by plane.
#pragma once

#include "Engine/Map/PathBuild/PathBloat.h"

// The builder's coordinates are whole multiples of 1/128 unit, which is finer than PATH_TOLERANCE. All its
// decisions are therefore exact, and within the limit a float holds each coordinate without rounding.
using PathFixed = Coord2i;
constexpr float PATH_FIXED_SCALE = 128;
constexpr float PATH_COORDINATE_LIMIT = 131071;

inline PathFixed PathToFixed(Coord2f point) {
    return {MathRoundToInt(point.x * PATH_FIXED_SCALE), MathRoundToInt(point.y * PATH_FIXED_SCALE)};
}
inline Coord2f PathToFloat(PathFixed point) {
    return Coord2f{float(point.x), float(point.y)} * (1 / PATH_FIXED_SCALE);
}

// At one y, the greater x counts as higher. So no two points are at one height, and no segment is level.
constexpr bool PathIsAbove(PathFixed a, PathFixed b) { return a.y != b.y ? a.y > b.y : a.x > b.x; }
constexpr int64_t PathCross(PathFixed a, PathFixed b) { return int64_t(a.x) * b.y - int64_t(a.y) * b.x; }

struct PathSegment {
    PathFixed start, end;  // the upper end, and the lower
    uint16_t portal;

    PathFixed Vector() const { return end - start; }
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
