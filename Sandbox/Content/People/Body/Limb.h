// A smooth tube through a few cross-sections: a trunk, an arm, a skirt. Clothes are cut from the limb that
// they cover, so they fit every build.
//
//     const Mesh cuff = body.arm.Wrap({{-21, 0.2f}, {-16, 1.1f}}, ARM_SIDES);
//
// Only the right half of a figure is made, where x is positive. Angles round a limb are in degrees: 0 in
// front, 90 on the outside, 180 behind.
#pragma once

#include "Sandbox/Content/Shape/Curve.h"
#include "Sandbox/Content/Shape/Shapes.h"

struct LimbSection {
    float along;  // its height in front, as the limb stands upright
    float wide, front, back;
    float rise = 0;   // its sides lie so much higher than its front, and its back twice so much
    float power = 2;  // a higher one is squarer, a lower one more pointed
};

LimbSection LimbMix(const LimbSection& a, const LimbSection& b, float share);

// A ring of a mesh that lies on a limb, or stands off from it.
struct LimbRow {
    float along;
    float lift = 0;
    float rise = 0;
};
using LimbRows = TArray<LimbRow>;

struct LimbArc {
    float from, to;
};
constexpr LimbArc LIMB_ROUND = {-90, 270};  // cut open on the inside
constexpr LimbArc LIMB_HALF = {0, 180};     // of what stands in the middle

struct Limb {
    TArray<LimbSection> sections = {};  // from the bottom up
    Coord3f origin = {};
    Turn turn = {};
    // How far the front stands out, by x and height.
    std::function<float(Coord2f)> relief = {};

    Coord3f Place(const Coord3f& upright) const { return origin + turn.Apply(upright); }
    Coord3f ToUpright(const Coord3f& position) const { return turn.Inverse().Apply(position - origin); }
    float GetAlong(const Coord3f& position) const { return -ToUpright(position).z; }

    Coord3f GetPoint(const LimbRow& row, float degrees) const;
    // Rows go from the bottom up.
    Mesh Wrap(const LimbRows& rows, uint32_t sides, LimbArc arc = LIMB_ROUND) const;
    // A strap or a plate, with rims that show its thickness.
    Mesh Band(LimbRows rows, uint32_t sides, LimbArc arc = LIMB_ROUND, float thickness = 0.45f) const;
};

// A hill of height 1, which has all but ended at twice its radii.
inline float LimbBump(Coord2f at, Coord2f middle, Coord2f radii) {
    return std::exp(-MathLengthSq(Coord2f{(at.x - middle.x) / radii.x, (at.y - middle.y) / radii.y}));
}
