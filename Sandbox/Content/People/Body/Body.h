// The shape of a person, from a few numbers: limbs from which clothes are cut, a skeleton, and the skin in
// four parts. Everybody has the same heights, so that a garment fits all bodies.
//
//     const Body body({.feminine = 1});
//     const Mesh belt =
//         body.OnTrunk(body.trunk.Band({{44.5f, 0.8f}, {46.5f, 0.8f}}, TRUNK_SIDES, LIMB_HALF));
#pragma once

#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/People/Body/Bones.h"
#include "Sandbox/Content/People/Body/Limb.h"

// Heights above the ground.
constexpr float BODY_ANKLE = 3.8f, BODY_KNEE = 21, BODY_HIP = 38.5f, BODY_SHOULDER = 56.6f, BODY_CHIN = 61.4f,
                BODY_HEIGHT = 72;
// Positions along the arm, relative to the shoulder.
constexpr float BODY_ELBOW = -11.8f, BODY_WRIST = -21.8f, BODY_KNUCKLES = -25.9f;
// The points over which a foot rolls, relative to its ankle.
constexpr float BODY_HEEL = -2, BODY_BALL = 4.4f;

// The seams between parts, by their position along the limb.
constexpr float SEAM_CALF = 14, SEAM_WAIST = 45.5f, SEAM_NECK = 59.3f, SEAM_FOREARM = -17.5f;
constexpr uint32_t TRUNK_SIDES = 8;  // for its right half
constexpr uint32_t ARM_SIDES = 10, LEG_SIDES = 12;

struct BodyBuild {
    float feminine = 0;  // from 0 to 1
    float girth = 1;     // of arms and legs
};

// One surface in two pieces, which can be painted separately.
struct BodyChest {
    Mesh trunk, arm;
};

struct Body {
    explicit Body(const BodyBuild& build);

    BodyBuild build;
    Limb trunk, arm, leg;  // the arm is spread away from the trunk

    // Interpolates between a value for a man and one for a woman.
    float BySex(float man, float woman) const { return man + (woman - man) * build.feminine; }
    TArray<ModelBoneDesc> GetBones() const;
    TArray<ModelPointDesc> GetPoints() const;

    // The right halves of the parts, as skin or as close-fitting clothes. A fit gives the distance from the
    // skin along the limb, which is 0 at the seams.
    BodyChest MakeChest(const LimbRows& trunkFit = {{}}, const LimbRows& armFit = {{}}) const;
    Mesh MakeHand(float lift = 0) const;
    Mesh MakeLeg(const LimbRows& fit = {{}}) const;
    Mesh MakeFoot(const LimbRows& fit = {{}}) const;

    // Assign bones to each vertex, as for the skin next to it.
    Mesh OnTrunk(const Mesh& mesh) const;
    Mesh OnArm(const Mesh& mesh) const;
    Mesh OnLeg(const Mesh& mesh) const;
    Mesh OnSkirt(const Mesh& mesh) const;  // for clothes around both legs

    // Gives vertices on a seam the same data as in the neighbouring part.
    Mesh Sewn(const Mesh& mesh) const;
    // Enlarges head and hands, with everything on them, so that faces and gestures are visible from afar.
    // Done last, since everything is modelled with natural proportions. The skeleton is already enlarged.
    Mesh Grown(const Mesh& mesh) const;
};

// The position of a point after enlarging the head or hand that moves it.
Coord3f BodyGetGrown(const Body& body, const Coord3f& position, const MeshBones& bones);

// Returns the left half for a right one.
Mesh BodyMirror(const Mesh& half);
