// What a prop's model says about walking and seeing, made from its footprints and floors: outlines with their
// portals and seed points, collision meshes that face up, and sight solids. In the model's space, where z
// points down. Polygons run counterclockwise, as seen with x to the right and y up.
//
//     CPathShape shape;
//     shape.AddBox({-150, -100, 150, 100}, 260);                                    // a house
//     shape.AddFloor({{{-50, -300, 0}, PATH_OPEN_TO_GROUND}, {{50, -300, 0}}, ...});  // a ramp
//     model.outlines = shape.GetOutlines();
#pragma once

#include "Engine/Model/Format/ModelGeometry.h"
#include "Engine/Model/Format/ModelInfo.h"

// Agents are points on a path map, so outlines keep this far from walls and from drops.
constexpr float PATH_HALF_BODY = 18;
constexpr float PATH_HEADROOM = 100;

// Where the edge from a floor's corner to the next one leads.
enum EPathOpening {
    PATH_CLOSED,
    PATH_OPEN_TO_GROUND,
    PATH_OPEN_TO_FLOOR,  // to the other floor of this shape that has the same edge
};
struct PathFloorCorner {
    Coord3f position;
    EPathOpening opening = PATH_CLOSED;
};

enum EPathUnderneath { PATH_SOLID, PATH_HOLLOW };  // under a hollow floor one passes where there is headroom

// What a solid blocks: MDLEXP_SIGHT_FLAGS of this are its flags.
enum EPathSolidKind {
    PATH_SOLID_ALWAYS,
    PATH_SOLID_IN_STATE_1,
    PATH_SOLID_IN_STATE_2,
    PATH_SOLID_CAMERA,
    PATH_SOLID_SIGHT
};

class CPathShape {
public:
    // Nobody walks into it.
    void AddFootprint(std::span<const Coord2f> polygon);
    // An upright prism over a convex polygon.
    void AddSolid(std::span<const Coord2f> polygon, float topZ, float bottomZ,
                  EPathSolidKind kind = PATH_SOLID_ALWAYS);
    void AddSolid(const RectF& rect, float topZ, float bottomZ, EPathSolidKind kind = PATH_SOLID_ALWAYS);
    // Both at once.
    void AddBox(const RectF& rect, float height);
    // The next layer, counted from 1. It also closes the ground under it.
    void AddFloor(const TArray<PathFloorCorner>& corners, EPathUnderneath underneath = PATH_SOLID);

    TArray<ModelOutlinePoint> GetOutlines() const;                            // in ascending layers
    const TArray<ModelCollisionMesh>& GetMeshes() const { return m_meshes; }  // one for each floor
    const TArray<ModelSightSolid>& GetSolids() const { return m_solids; }

private:
    // Of a polygon, with what its edge to the next corner is.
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
    TArray<std::array<Coord3f, 2>> m_portalEdges;  // by their number, less 1
};

// These run along y, about the origin. The bridge and the gate are passed from end to end; the stairs and the
// jetty are entered at y = 0.
CPathShape PathContentMakeBridge(float length, float width, float rise);
// The stairs are layer 1, and lead to the terrace, layer 2.
CPathShape PathContentMakeTerrace(float stairsLength, float stairsWidth, Coord2f terraceSize, float height);
CPathShape PathContentMakeJetty(float length, float width, float height);
// Its passage is layer 1, which the server disables when it shuts the gate. The door blocks sight in state 1.
CPathShape PathContentMakeGate(float passageWidth, float depth, float towerWidth, float height);
