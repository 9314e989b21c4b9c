// Makes a map's path chunk, which is downloaded without its path maps: floods the terrain from the start
// points, adds the outlines of collision lines and props, and cuts what can be reached into trapezoids.
//
// The conversion takes plain values and touches nothing else, so any thread may call it. The bytes are the
// same on every run and machine, since the server checks them. Bad input fails with a message that names the
// place.
//
//     ByteWriter bloated;
//     TRY(PathBloat({.params = params, .heights = {dims, samples}, .points = outlines},
//                   stripped, progress, bloated));
#pragma once

#include "Engine/Map/Base/MsProgress.h"
#include "Engine/Map/Path/PathChunk.h"

constexpr uint32_t PATH_POINT_SEED = 0x1;       // stands alone, and marks the area around it as walkable
constexpr uint32_t PATH_POINT_CHAIN_END = 0x2;  // no segment leads from it to the next
constexpr uint32_t PATH_POINT_PORTAL = 0x4;     // the segment to the next point is a portal
// The side on which a portal within one plane opens. With only one of them, searches pass it in one
// direction.
constexpr uint32_t PATH_POINT_PORTAL_LEFT = 0x8;
constexpr uint32_t PATH_POINT_PORTAL_RIGHT = 0x10;

// Outlines are chains of these. A closed one repeats its first point. The props chunk stores them as they
// are.
struct PathPoint {
    float x = 0, y = 0, z = 0;
    uint32_t plane = 0;  // its low 16 bits
    uint32_t flags = 0;
    uint16_t portalId = 0;  // the same on both planes
    uint16_t pairPlane = 0;

    Coord2f Xy() const { return {x, y}; }
};
static_assert(sizeof(PathPoint) == 24);

// The terrain's samples, XY_DIST apart, row by row from the map's corner of least x and greatest y.
struct PathHeights {
    Coord2i dims{};
    std::span<const float> samples;
};

// All of it is borrowed.
struct PathBloatInputs {
    MapParams params{};
    PathHeights heights{};
    std::span<const PathPoint> points{};  // the collision lines', then the props'
    // Pairs of points: where a portal meets the ground, which is walkable there however steep it is.
    std::span<const Coord2f> linkLines{};
    std::span<const uint16_t> planeProps{};  // each plane's prop; empty when there is only the ground
    std::span<const PathObstacle> obstacles{};
};

// Appends the Bloated chunk for a Stripped one. Returns the checksum of what it built, which is what the
// Stripped chunk must hold for the map to be in sync.
Result<uint32_t> PathBloat(const PathBloatInputs& inputs, std::span<const std::byte> stripped,
                           MsProgress& progress, ByteWriter& bloated);

// A Bloated chunk without terrain: the outlines alone close the ground, and it has seed points among them.
Result<ByteArray> PathBuildFromOutlines(std::span<const PathPoint> points);
