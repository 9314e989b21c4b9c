// Fields of outlines for the path layer's tests, and plain geometry that says what is right on them.
#pragma once

#include "Base/Rtl/Random.h"
#include "Engine/Map/Path/Path.h"
#include "Engine/Map/PathBuild/PathBloat.h"

using PathPolygon = TArray<Coord2f>;

PathPolygon PathMakeRect(const RectF& rect);
// A closed chain.
void PathAddOutline(TArray<PathPoint>& points, const PathPolygon& polygon,
                    uint32_t plane = AGENT_PLANE_GROUND);
PathPoint PathMakeSeed(Coord2f at, uint32_t plane = AGENT_PLANE_GROUND);
// Builds and loads outlines without terrain.
Result<PathState> PathMake(std::span<const PathPoint> points);

// All within the rectangle is walkable that lies in no block.
struct PathField {
    RectF rect;
    TArray<PathPolygon> blocks;  // may cross themselves, each other and the rectangle
    TArray<PathLine> fences;     // walkable on both sides

    TArray<PathLine> GetWalls() const;
    bool IsOpen(Coord2f point) const;
    float GetDistanceToWall(Coord2f point) const;
    // How far the line goes through a wall: the least by which one of them would have to move to clear the
    // other.
    float GetDeepestCrossing(const PathLine& line) const;

    // The field is cut into strips at every corner and crossing, and those at every wall.
    struct Survey {
        double area = 0;
        TArray<Coord2f> openPoints;  // one in each piece, but for slivers
    };
    Survey TakeSurvey() const;
    Result<PathState> Build(std::span<const Coord2f> seeds) const;

    Coord2f GetRandomPoint(CRandom& random) const;
};

// Small, and all special cases: its corners lie on a coarse lattice, so that edges are horizontal, collinear,
// doubled, crossing, and end on each other.
PathField PathMakeTangledField(uint32_t seed);
// One turned block in each of that many squares a side, and none touches another.
PathField PathMakeBlockField(uint32_t seed, int32_t squares, float squareSize);
