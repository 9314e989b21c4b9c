// Makes a prop model's data for walking and sight from footprints and floors: outlines with portals and seed
// points, collision meshes that face up, and sight solids. Positions are in the model's space, where z points
// down. Polygons are counterclockwise, seen with x to the right and y up.
//
//     CPathShape shape;
//     shape.AddBox({-150, -100, 150, 100}, 260);                                    // a house
//     shape.AddFloor({{{-50, -300, 0}, PATH_OPEN_TO_GROUND}, {{50, -300, 0}}, ...});  // a ramp
//     model.outlines = shape.GetOutlines();
#pragma once

#include "Engine/Model/Format/ModelGeometry.h"
#include "Engine/Model/Format/ModelInfo.h"

// Agents are points on a path map, so outlines keep this distance from walls and edges.
constexpr float PATH_HALF_BODY = 18;
constexpr float PATH_HEADROOM = 100;

// What is on the other side of the edge from a floor's corner to the next.
enum EPathOpening {
    PATH_CLOSED,
    PATH_OPEN_TO_GROUND,
    PATH_OPEN_TO_FLOOR,  // another floor of this shape with the same edge
};
struct PathFloorCorner {
    Coord3f position;
    EPathOpening opening = PATH_CLOSED;
};

enum EPathUnderneath { PATH_SOLID, PATH_HOLLOW };  // under a hollow floor one passes where there is headroom

// What a solid blocks. MDLEXP_SIGHT_FLAGS has the flags for each value.
enum EPathSolidKind {
    PATH_SOLID_ALWAYS,
    PATH_SOLID_IN_STATE_1,
    PATH_SOLID_IN_STATE_2,
    PATH_SOLID_CAMERA,
    PATH_SOLID_SIGHT
};

class CPathShape {
public:
    // An area that players can't enter.
    void AddFootprint(std::span<const Coord2f> polygon);
    // Adds an upright prism with a convex base.
    void AddSolid(std::span<const Coord2f> polygon, float topZ, float bottomZ,
                  EPathSolidKind kind = PATH_SOLID_ALWAYS);
    void AddSolid(const RectF& rect, float topZ, float bottomZ, EPathSolidKind kind = PATH_SOLID_ALWAYS);
    // Adds a footprint and a solid.
    void AddBox(const RectF& rect, float height);
    // Adds the next layer, counted from 1. It also closes the ground below.
    void AddFloor(const TArray<PathFloorCorner>& corners, EPathUnderneath underneath = PATH_SOLID);

    TArray<ModelOutlinePoint> GetOutlines() const;                            // sorted by layer
    const TArray<ModelCollisionMesh>& GetMeshes() const { return m_meshes; }  // one per floor
    const TArray<ModelSightSolid>& GetSolids() const { return m_solids; }

private:
    // A polygon's corner, with the kind of the edge to the next one.
    struct Corner {
        Coord3f position;
        uint8_t portal = 0;  // 0: a wall
        bool isToGround = false;
    };

    uint8_t NumberPortal(const Coord3f& from, const Coord3f& to);
    void AddOutline(uint8_t layer, std::span<const Corner> corners, float outward);
    void CloseGround(TArray<Corner> corners, EPathUnderneath underneath);

    TArray<ModelOutlinePoint> m_outlines;
    TArray<ModelCollisionMesh> m_meshes;
    TArray<ModelSightSolid> m_solids;
    TArray<std::array<Coord3f, 2>> m_portalEdges;  // indexed by portal number − 1
};

// Props along y, centred at the origin. Players cross the bridge and the gate from end to end, and enter the
// stairs and the jetty at y = 0.
CPathShape PathContentMakeBridge(float length, float width, float rise);
// The stairs are layer 1, and the terrace is layer 2.
CPathShape PathContentMakeTerrace(float stairsLength, float stairsWidth, Coord2f terraceSize, float height);
CPathShape PathContentMakeJetty(float length, float width, float height);
// The passage is layer 1, which the server disables when it shuts the gate. The door blocks sight in state 1.
CPathShape PathContentMakeGate(float passageWidth, float depth, float towerWidth, float height);
