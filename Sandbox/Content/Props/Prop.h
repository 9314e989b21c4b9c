// A prop in the making. Its maker adds pieces, each of some stuff, and says what is in the way of walkers and
// of the sun. Finishing it works out the ambient occlusion of each vertex.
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

// How far walls reach into the ground, for where that falls away.
constexpr float PROP_FOOTING = 50;

class CProp {
public:
    ModelDesc model = {.costLimits = {0.3f, 1}, .allowsImpostors = true};
    CPathShape shape;
    PropOutline outline;
    float groundHeight = 0;  // of the ground that shades it

    // Leaves bring their light along, in `secondUv.x`.
    void Add(Stuff stuff, const Mesh& mesh);
    // On what faces up. Only rock and marble have moss beside them in the palette.
    void AddMossy(Stuff stuff, const Mesh& mesh, float moss);
    // What `build` adds is turned anticlockwise and then moved.
    void Within(float turnRadians, const Coord3f& offset, const std::function<void()>& build);
    // Once for each side of a rectangle, front first, as if that were the front at y = 0.
    void OnSides(Coord2f halfSize, const std::function<void(uint32_t side, float width)>& build);
    // Where a point of what is being built lies in the model.
    Coord3f Place(const Coord3f& point) const { return m_turn.Apply(point) + m_offset; }

    // It stops walkers, sight and the sun. These two ignore Within.
    void Occupy(Coord2f halfSize, float height, Coord2f at = {});
    void OccupyRound(float radius, float height, Coord2f at = {});
    // For what stands open, and yet is no place for the camera: it comes before it, and shows no inside.
    void KeepCameraOut(Coord2f halfSize, float height);

    ModelDesc Finish() const;

private:
    std::array<Mesh, PATTERNS> m_meshes;
    Turn m_turn;
    Coord3f m_offset{};
};

// One of Props.h, for those who build it into a larger model.
ModelDesc PropDescribe(FileId model);

// Pieces. Heights count upward. Masonry runs on from one block into the next.
Mesh PieceBlock(const RectF& rect, float bottom, float top);
// With the grain along it, and no joint.
Mesh PieceBeam(const Coord3f& from, const Coord3f& to, float width, float depth = 0);
// The same on a wall that faces +y at y = 0, from which it stands out. Points are x and height.
Mesh PieceStrip(Coord2f from, Coord2f to, float width, float proud);
// Facing +y, with a whole texture.
Mesh PiecePane(const RectF& rect, float y);
Mesh PieceDisc(float radius, float height);  // facing up, the same
// A lathe round which its pattern fits a whole number of times.
Mesh PieceRound(const Outline& profile, uint32_t sides, EPropPattern pattern);
// A round-headed opening that stands on the origin.
Outline PieceArchOutline(float halfWidth, float height);
// A ball of leaves on cards, lit as if it were round.
Mesh PieceFoliage(const Coord3f& middle, float radius, EPropLeaves leaves, uint32_t cards, uint32_t seed);
// A head of blossoms on two upright cards, which look full from the side and from a little above.
Mesh PieceBloom(const Coord3f& middle, float size, float turnRadians);
