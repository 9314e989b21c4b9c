// The pieces that outfits are cut from. Meshes are right halves, with their bones, unless they are said to be
// single.
//
//     Part part = GarmentTop(body, FabricDyedCloth(), FabricCloth(FABRIC_LINEN), SLEEVE_SHORT);
//     part.dress.Add(GarmentBelt(body, 2, 0.9f), FabricLeather(FABRIC_HIDE));
#pragma once

#include "Sandbox/Content/People/Body/Head.h"
#include "Sandbox/Content/People/Dress/Fabrics.h"

// It hangs from the shoulders, and shows the whole of its picture, whose right edge is at the neck.
ModelClothDesc GarmentMakeCape(const Body& body, ModelLook look);

// On the trunk

// Where sleeves end, along the arm.
constexpr float SLEEVE_CAP = -3, SLEEVE_SHORT = -5, SLEEVE_ROLLED = -9.6f, SLEEVE_LONG = SEAM_FOREARM;
Part GarmentTop(const Body& body, Finish trunk, Finish sleeves, float sleeveEnd = SLEEVE_LONG,
                const LimbRows& armFit = {{0, 0.3f}});
Mesh GarmentArmBand(const Body& body, float along, float width, float lift);
// Round the waist, over the seam there.
Mesh GarmentBelt(const Body& body, float width, float lift);
// It stands round the neck, low enough for long hair to fall over it.
Mesh GarmentCollar(const Body& body, float height, float flare, float fromDegrees = 0);
// A thick roll round the neck: a scarf, a ruff or fur.
Mesh GarmentMuffler(const Body& body, float thickness, float frill = 0);
// Over both shoulders, down to the height. `dags` is how far points hang from its hem.
Mesh GarmentCapelet(const Body& body, float hem, float lift, float fromDegrees = 0, float dags = 0);
// A buckle, a brooch or a gem on the front of the trunk. Single.
Mesh GarmentBoss(const Body& body, const LimbRow& where, Coord2f radii, uint32_t sides);
// What was made upright about the origin, in a man's size, sits on the shoulder and leans outward.
Mesh GarmentOnShoulder(const Body& body, const Mesh& mesh, float leanRadians);
// Where something is strapped to the back.
Coord3f GarmentGetBack(const Body& body, float x, float height, float lift = 0);

// From the waist down

struct GarmentSkirtDesc {
    Outline hem;  // its heights, by the degrees round
    float lift = 0.5f;
    float flare = 0.1f;  // for each unit down
    LimbArc arc = LIMB_HALF;
    uint32_t sides = 8;
    float pleats = 0, dags = 0;  // how far every second column stands out, and hangs down
    float lip = 0;               // how far the hem turns out
};
Mesh GarmentSkirt(const Body& body, const GarmentSkirtDesc& skirt);
// A long hem that is cut up behind, where a runner's heels would come through it.
inline Outline GarmentVentedHem(float height) { return {{0, height}, {122, height}, {154, 20}, {180, 27}}; }
// A thigh would come through a closed skirt in a long stride, so under one the legs have none.
Mesh GarmentLegEnds(const Body& body);

// On the limbs

// From the wrist to `top`, where it stands off by `flare`.
Mesh GarmentCuff(const Body& body, float top, float flare, float lift = 0.35f);
Mesh GarmentShaft(const Body& body, float bottom, float top, float lift, float flare = 0);
// With a dark sole.
Part GarmentShoe(const Body& body, Finish finish, float lift = 0.15f);
inline Part GarmentOverSkin() {
    return {.bares = [](const Coord3f&) { return true; }};
}

// On the head

// Wide enough for any hair.
Mesh GarmentHeadband(float height, float width);
// These two cover a head without hair: down to the brows, and from there down behind the face.
Mesh GarmentDome(float lift = 0);
Mesh GarmentNeckGuard(float bottom, float flare, float fromDegrees = 58);
// A profile of radii and heights above the chin, turned round the head. Single.
Mesh GarmentHat(const Outline& profile, uint32_t sides = 14);
// It ends behind in a point. Single.
Mesh GarmentHood(const Coord3f& tip);

// Ornaments, all single and without bones

// A flat point, widest at `belly` of its length, whose width lies along `across`: a feather, a shard, a
// blade.
Mesh GarmentBlade(const Coord3f& root, const Coord3f& tip, float width, const Coord3f& across,
                  float belly = 0.4f);
Mesh GarmentRod(const TArray<Coord3f>& path, float radius);
// It hangs from the origin.
Mesh GarmentBell(float size);
