// The shape of a person, from a few numbers: limbs to cut clothes from, a skeleton, and the one skin that
// covers it in four parts. Everybody has the same heights, so that one description of a garment serves all.
//
//     const Body body({.feminine = 1});
//     const Mesh belt =
//         body.OnTrunk(body.trunk.Band({{44.5f, 0.8f}, {46.5f, 0.8f}}, TRUNK_SIDES, LIMB_HALF));
#pragma once

#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/People/Body/Bones.h"
#include "Sandbox/Content/People/Body/Limb.h"

// Above the ground.
constexpr float BODY_ANKLE = 3.8f, BODY_KNEE = 21, BODY_HIP = 38.5f, BODY_SHOULDER = 56.6f, BODY_CHIN = 61.4f,
                BODY_HEIGHT = 72;
// Along the arm, from the shoulder.
constexpr float BODY_ELBOW = -11.8f, BODY_WRIST = -21.8f, BODY_KNUCKLES = -25.9f;
// Where a foot rolls on the ground, ahead of its ankle.
constexpr float BODY_HEEL = -2, BODY_BALL = 4.4f;

// Where parts meet, along their limbs.
constexpr float SEAM_CALF = 14, SEAM_WAIST = 45.5f, SEAM_NECK = 59.3f, SEAM_FOREARM = -17.5f;
constexpr uint32_t TRUNK_SIDES = 8;  // of its half
constexpr uint32_t ARM_SIDES = 10, LEG_SIDES = 12;

struct BodyBuild {
    float feminine = 0;  // from 0 to 1
    float girth = 1;     // of arms and legs
};

// One surface, in two pieces that may be painted apart.
struct BodyChest {
    Mesh trunk, arm;
};

struct Body {
    explicit Body(const BodyBuild& build);

    BodyBuild build;
    Limb trunk, arm, leg;  // the arm stands off from the trunk

    // The first for a man, the second for a woman.
    float BySex(float man, float woman) const { return man + (woman - man) * build.feminine; }
    TArray<ModelBoneDesc> GetBones() const;
    TArray<ModelPointDesc> GetPoints() const;

    // The right halves of the parts, as skin or as close clothes: a fit says how far they stand off along the
    // limb. They come down to the skin at their seams.
    BodyChest MakeChest(const LimbRows& trunkFit = {{}}, const LimbRows& armFit = {{}}) const;
    Mesh MakeHand(float lift = 0) const;
    Mesh MakeLeg(const LimbRows& fit = {{}}) const;
    Mesh MakeFoot(const LimbRows& fit = {{}}) const;

    // These give each vertex the bones that move the skin beside it.
    Mesh OnTrunk(const Mesh& mesh) const;
    Mesh OnArm(const Mesh& mesh) const;
    Mesh OnLeg(const Mesh& mesh) const;
    Mesh OnSkirt(const Mesh& mesh) const;  // for what hangs round both legs

    // Gives the vertices that lie in a seam its keys and bones.
    Mesh Sewn(const Mesh& mesh) const;
    // Everything is cut in natural proportions. At the last, what hangs on the head or a hand grows with it,
    // so that faces and gestures can be read from afar. The skeleton has grown already.
    Mesh Grown(const Mesh& mesh) const;
};

// Where a point comes to lie when those who move it have grown.
Coord3f BodyGetGrown(const Body& body, const Coord3f& position, const MeshBones& bones);

// The left half for a right one.
Mesh BodyMirror(const Mesh& half);
