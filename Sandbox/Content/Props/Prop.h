// A prop that is being made. Its maker adds pieces with their materials, and the areas that block walkers and
// the sun. Finish computes the ambient occlusion of each vertex.
//
//     void MakeShed(CProp& shed, uint32_t form) {
//         shed.Add(STUFF_WOOD, PieceBlock({-80, -60, 80, 60}, 0, 110));
//         shed.Within(0, At(0, 60, 0), [&] { PartDoor(shed, TINT_RED); });
//         shed.Occupy({80, 60}, 110);
//     }
#pragma once

#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Paint/Color.h"
#include "Sandbox/Content/Path/PathShape.h"
#include "Sandbox/Content/Props/Props.h"
#include "Sandbox/Content/Props/Stuff.h"

// How far walls extend into the ground, which may slope.
constexpr float PROP_FOOTING = 50;

class CProp {
public:
    ModelDesc model = {.costLimits = {0.3f, 1}, .allowsImpostors = true};
    CPathShape shape;
    PropOutline outline;
    float groundHeight = 0;  // height of the ground that shades it

    // Leaves have their own light in `secondUv.x`.
    void Add(Stuff stuff, const Mesh& mesh);
    // Adds moss on surfaces that face up. Only rock and marble have moss next to them in the palette.
    void AddMossy(Stuff stuff, const Mesh& mesh, float moss);
    // Rotates everything that `build` adds anticlockwise, and then moves it.
    void Within(float turnRadians, const Coord3f& offset, const std::function<void()>& build);
    // Calls `build` for each side of a rectangle, front first, in coordinates as for a front at y = 0.
    void OnSides(Coord2f halfSize, const std::function<void(uint32_t side, float width)>& build);
    // Converts a point from the coordinates inside Within to the model's.
    Coord3f Place(const Coord3f& point) const { return m_turn.Apply(point) + m_offset; }

    // Occupy and OccupyRound block walkers, sight and the sun. They ignore Within.
    void Occupy(Coord2f halfSize, float height, Coord2f at = {});
    void OccupyRound(float radius, float height, Coord2f at = {});
    // For open structures: keeps the camera out, so that it doesn't show their inside.
    void KeepCameraOut(Coord2f halfSize, float height);

    ModelDesc Finish() const;

private:
    std::array<Mesh, PATTERNS> m_meshes;
    Turn m_turn;
    Coord3f m_offset{};
};

// The description of a prop in Props.h, for use in a larger model.
ModelDesc PropDescribe(FileId model);

// Pieces. Heights point up. The masonry's pattern continues from one block to the next.
Mesh PieceBlock(const RectF& rect, float bottom, float top);
// A beam with the grain along its length, and no joints.
Mesh PieceBeam(const Coord3f& from, const Coord3f& to, float width, float depth = 0);
// A beam on a wall that faces +y at y = 0, from which it stands out by `proud`. Points are x and height.
Mesh PieceStrip(Coord2f from, Coord2f to, float width, float proud);
// A rectangle that faces +y and shows a whole texture.
Mesh PiecePane(const RectF& rect, float y);
Mesh PieceDisc(float radius, float height);  // faces up; shows a whole texture
// A lathe shape around which the pattern fits a whole number of times.
Mesh PieceRound(const Outline& profile, uint32_t sides, EPropPattern pattern);
// An opening with a round top that stands on the origin.
Outline PieceArchOutline(float halfWidth, float height);
// A ball of leaves on cards, lit as a sphere.
Mesh PieceFoliage(const Coord3f& middle, float radius, EPropLeaves leaves, uint32_t cards, uint32_t seed);
// A head of blossoms on two upright cards, which look full from the side and from slightly above.
Mesh PieceBloom(const Coord3f& middle, float size, float turnRadians);
