// Questions about the ground at its full resolution. They keep no state, so any thread may ask. Points may
// lie anywhere, or be no numbers. (Terrain.h has the questions about the surface that is drawn.)
//
//     const float z = TrnQueryAltitude(ground, {{x, y}, radius}).value_or(0);
//     if (const auto distance = TrnQueryIntersect(ground, eye, direction, 25000)) ...
#pragma once

#include <optional>

#include "Engine/Map/Terrain/Ground/TrnGround.h"

constexpr Coord3f TRN_UP = {0, 0, -1};

struct TrnCircle {
    Coord2f center;
    float radius = 0;  // not negative

    RectF GetBounds() const {
        return {center.x - radius, center.y - radius, center.x + radius, center.y + radius};
    }
};

// The highest ground under the circle, and the mean normal of the triangles there. Nothing beside the
// terrain.
std::optional<float> TrnQueryAltitude(const TrnGround& ground, const TrnCircle& circle,
                                      Coord3f* normal = nullptr);

// The normal of the triangle under the point, or under the nearest point of the terrain.
Coord3f TrnQueryGeoCellNormal(const TrnGround& ground, Coord2f point);
// The normal of the ground, smoothed over the circle.
Coord3f TrnQueryGeoCircle(const TrnGround& ground, const TrnCircle& circle);

// Where a segment first goes into the ground, from 0 at its start to 1 at its end. From below it passes.
std::optional<float> TrnQueryIntersectSimple(const TrnGround& ground, const Coord3f& start,
                                             const Coord3f& end);
// Where a ray first goes into the ground, as a distance along its unit direction. No ray reaches farther than
// 40,000 units.
std::optional<float> TrnQueryIntersect(const TrnGround& ground, const Coord3f& start,
                                       const Coord3f& direction, float distance);

// The nearest sample, when that is within half a tile.
std::optional<Coord2i> TrnQueryTileCoord(const TrnGround& ground, Coord2f point);

enum EMapElement { MAP_ELEMENT_CHUNK, MAP_ELEMENT_SAMPLE, MAP_ELEMENTS };
Coord2f TrnGetElementSize(EMapElement element);
inline RectI TrnGetVertexRect(const TrnGround& ground) {
    return {0, 0, ground.dims.x + 1, ground.dims.y + 1};
}

struct TrnVertices {
    RectI rect;      // the samples that the terrain has of them; all zeros when there are none
    Coord2i center;  // may lie outside
    Coord2i size;    // of the whole rectangle
};
// The samples under a rectangle of the world, whose middle is first moved onto one. The alignment is a power
// of two.
TrnVertices TrnQueryVertices(const TrnGround& ground, const RectF& worldRect, uint32_t alignment);
