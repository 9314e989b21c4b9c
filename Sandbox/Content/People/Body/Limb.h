// A smooth tube through a few cross-sections: a trunk, an arm or a skirt. Clothes are cut from the limb that
// they cover, so they fit all builds.
//
//     const Mesh cuff = body.arm.Wrap({{-21, 0.2f}, {-16, 1.1f}}, ARM_SIDES);
//
// Only the right half of a figure is modelled, with positive x. Angles around a limb are in degrees: 0 is the
// front, 90 the outer side, and 180 the back.
#pragma once

#include "Sandbox/Content/Shape/Curve.h"
#include "Sandbox/Content/Shape/Shapes.h"

struct LimbSection {
    float along;  // height of its front, with the limb upright
    float wide, front, back;
    float rise = 0;   // additional height of its sides; twice as much at the back
    float power = 2;  // a higher value is more square, a lower one more pointed
};

LimbSection LimbMix(const LimbSection& a, const LimbSection& b, float share);

// A ring of a mesh on a limb, at the distance `lift` from it.
struct LimbRow {
    float along;
    float lift = 0;
    float rise = 0;
};
using LimbRows = TArray<LimbRow>;

struct LimbArc {
    float from, to;
};
constexpr LimbArc LIMB_ROUND = {-90, 270};  // with a cut on the inner side
constexpr LimbArc LIMB_HALF = {0, 180};     // for clothes around the body's centre

struct Limb {
    TArray<LimbSection> sections = {};  // from bottom to top
    Coord3f origin = {};
    Turn turn = {};
    // Additional distance of the front, by x and height.
    std::function<float(Coord2f)> relief = {};

    Coord3f Place(const Coord3f& upright) const { return origin + turn.Apply(upright); }
    Coord3f ToUpright(const Coord3f& position) const { return turn.Inverse().Apply(position - origin); }
    float GetAlong(const Coord3f& position) const { return -ToUpright(position).z; }

    Coord3f GetPoint(const LimbRow& row, float degrees) const;
    // Rows are ordered from bottom to top.
    Mesh Wrap(const LimbRows& rows, uint32_t sides, LimbArc arc = LIMB_ROUND) const;
    // A strap or a plate, with edges that show its thickness.
    Mesh Band(LimbRows rows, uint32_t sides, LimbArc arc = LIMB_ROUND, float thickness = 0.45f) const;
};

// A bump with height 1, which almost vanishes at twice its radii.
inline float LimbBump(Coord2f at, Coord2f middle, Coord2f radii) {
    return std::exp(-MathLengthSq(Coord2f{(at.x - middle.x) / radii.x, (at.y - middle.y) / radii.y}));
}
