// What the terrain's queries ask of single triangles, whether these are the ground's own or those of a
// coarser surface that is drawn.
#pragma once

#include <limits>

#include "Engine/Map/Terrain/Ground/TrnQuery.h"

// Clockwise as seen from above.
using TrnTriangle = std::array<Coord3f, 3>;

inline Coord2f TrnFlatten(const Coord3f& point) { return {point.x, point.y}; }

// Points up, and has nearly unit length.
inline Coord3f TrnTriangleNormal(const TrnTriangle& corners) {
    return MathNormalizeRoughly(MathCross(corners[2] - corners[1], corners[0] - corners[1]));
}

// The tiles, or chunks, that a rectangle reaches into; empty when it only touches the terrain.
RectI TrnGetCells(const TrnGround& ground, const RectF& rect, float cellSize);

// Both triangles of each tile of a rectangle.
template <class Visitor>
void TrnForEachTriangle(const TrnGround& ground, const RectI& tiles, Visitor&& visit) {
    MapForEachCell(tiles, [&](Coord2i tile) {
        const Coord3f northEast = ground.GetPosition(tile + Coord2i{1, 0});
        const Coord3f southWest = ground.GetPosition(tile + Coord2i{0, 1});
        visit(TrnTriangle{ground.GetPosition(tile), northEast, southWest});
        visit(TrnTriangle{northEast, ground.GetPosition(tile + Coord2i{1, 1}), southWest});
    });
}

// Finds what a disc comes to rest on when it is lowered onto triangles.
class CTrnDiscProbe {
public:
    explicit CTrnDiscProbe(const TrnCircle& circle) : m_circle(circle) {}

    // True when the disc touches the triangle.
    bool Add(const TrnTriangle& triangle);
    float GetAltitude() const { return m_altitude; }  // infinite while nothing was touched

private:
    bool AddEdge(const Coord3f& from, const Coord3f& to);
    bool IsInside(const Coord3f& point) const;

    TrnCircle m_circle;
    float m_altitude = std::numeric_limits<float>::infinity();
};

// The altitude queries take no smaller circle.
TrnCircle TrnGetFootprint(const TrnCircle& circle);
// What they answer when they have probed the surface: a terrain with a ground floor has nothing below z = 0.
std::optional<float> TrnGetAltitude(const TrnGround& ground, const CTrnDiscProbe& probe);
