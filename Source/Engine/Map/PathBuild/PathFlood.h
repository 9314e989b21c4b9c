// Which of the terrain can be walked to: its triangles, flooded from the start points, and the boundary of
// what the flood reached.
#pragma once

#include "Base/Spatial/GridWalker.h"
#include "Engine/Map/PathBuild/PathBloat.h"

constexpr uint32_t FLOOD_BLOCKED = 0x1;
constexpr uint32_t FLOOD_STEEP = 0x2;  // entered only from a triangle of nearly the same slope
constexpr uint32_t FLOOD_REACHED = 0x4;
constexpr uint32_t FLOOD_LINK = 0x10;       // under a link line or a start point
constexpr uint32_t FLOOD_NEAR_LINK = 0x20;  // within two cells of such a one

// A cell is cut from its top right corner to its bottom left one.
enum EFloodHalf { FLOOD_UPPER_LEFT, FLOOD_LOWER_RIGHT };

struct FloodPlace {
    Coord2i cell;  // rows count downward
    EFloodHalf half;
};

// The map's tiles, with a blocked border of one cell around them.
class CPathFlood {
public:
    static Result<CPathFlood> Create(const PathBloatInputs& inputs, std::span<const Coord2f> startPoints);

    // From one of the start points. False when it reaches nothing new.
    bool FloodFrom(Coord2f start);

    Coord2i GetDims() const { return m_dims; }
    size_t GetIndex(const FloodPlace& place) const {
        return (size_t(place.cell.y) * m_dims.x + place.cell.x) * 2 + place.half;
    }
    uint32_t GetFlags(const FloodPlace& place) const { return m_triangles[GetIndex(place)].flags; }
    // The position of the cell's top left corner.
    Coord2f GetPosition(Coord2i cell) const {
        return {m_rect.x0 + XY_DIST * cell.x, m_rect.y1 - XY_DIST * cell.y};
    }
    bool CrossesLink(Coord2f from, Coord2f to) const;

private:
    struct Triangle {
        float slope;  // in radians
        uint32_t flags;
    };
    struct SlopeLimits {
        float steep, blocked, step;
    };

    CPathFlood(const MapParams& params, Coord2i samples);
    std::span<Triangle, 2> GetCell(Coord2i cell) {
        return std::span<Triangle, 2>(&m_triangles[GetIndex({cell, FLOOD_UPPER_LEFT})], 2);
    }
    FloodPlace Locate(Coord2f point) const;
    void Classify(const PathHeights& heights, bool hasFloor);
    void MarkLink(Coord2i cell);
    void BlockBorder();

    Coord2i m_dims;
    RectF m_rect;
    SlopeLimits m_limits;
    TArray<Triangle> m_triangles;
};

// The boundary's loops, each simplified and with its first point once more at its end. The reached ground
// lies on their right.
TArray<TArray<Coord2f>> PathTraceBoundary(const CPathFlood& flood);
