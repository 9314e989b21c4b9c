// The pieces from which outfits are made. Meshes are right halves with bones, unless the comment says
// "single".
//
//     Part part = GarmentTop(body, FabricDyedCloth(), FabricCloth(FABRIC_LINEN), SLEEVE_SHORT);
//     part.dress.Add(GarmentBelt(body, 2, 0.9f), FabricLeather(FABRIC_HIDE));
#pragma once

#include "Sandbox/Content/People/Body/Head.h"
#include "Sandbox/Content/People/Dress/Fabrics.h"

// Hangs from the shoulders, and shows its whole picture, whose right edge is at the neck.
ModelClothDesc GarmentMakeCape(const Body& body, ModelLook look);

// On the trunk

// The ends of sleeves, as positions along the arm.
constexpr float SLEEVE_CAP = -3, SLEEVE_SHORT = -5, SLEEVE_ROLLED = -9.6f, SLEEVE_LONG = SEAM_FOREARM;
Part GarmentTop(const Body& body, Finish trunk, Finish sleeves, float sleeveEnd = SLEEVE_LONG,
                const LimbRows& armFit = {{0, 0.3f}});
Mesh GarmentArmBand(const Body& body, float along, float width, float lift);
// A belt around the waist, which covers the seam there.
Mesh GarmentBelt(const Body& body, float width, float lift);
// A stand-up collar, low enough for long hair to fall over it.
Mesh GarmentCollar(const Body& body, float height, float flare, float fromDegrees = 0);
// A thick roll around the neck: a scarf, a ruff or fur.
Mesh GarmentMuffler(const Body& body, float thickness, float frill = 0);
// Covers both shoulders down to `hem`. `dags` is the length of points at the hem.
Mesh GarmentCapelet(const Body& body, float hem, float lift, float fromDegrees = 0, float dags = 0);
// A buckle, a brooch or a gem on the front of the trunk. Single.
Mesh GarmentBoss(const Body& body, const LimbRow& where, Coord2f radii, uint32_t sides);
// Puts a mesh that was made upright at the origin, for a man, on the shoulder, and tilts it outwards.
Mesh GarmentOnShoulder(const Body& body, const Mesh& mesh, float leanRadians);
// A position for something strapped to the back.
Coord3f GarmentGetBack(const Body& body, float x, float height, float lift = 0);

// From the waist down

struct GarmentSkirtDesc {
    Outline hem;  // heights by degrees around the body
    float lift = 0.5f;
    float flare = 0.1f;  // per unit downwards
    LimbArc arc = LIMB_HALF;
    uint32_t sides = 8;
    float pleats = 0, dags = 0;  // how far every second column sticks out, and hangs lower
    float lip = 0;               // how far the hem is turned outwards
};
Mesh GarmentSkirt(const Body& body, const GarmentSkirtDesc& skirt);
// A long hem with a slit at the back, where a runner's heels would otherwise come through.
inline Outline GarmentVentedHem(float height) { return {{0, height}, {122, height}, {154, 20}, {180, 27}}; }
// Hides the thighs under a closed skirt, since they would come through in a long stride.
Mesh GarmentLegEnds(const Body& body);
// A skirt with such a slit, over stockings, with a dark lining that the slit shows.
Part GarmentRobe(const Body& body, const GarmentSkirtDesc& skirt, const Finish& cloth, Finish stockings);

// On the limbs

// A cuff from the wrist to `top`, where `flare` is its distance from the arm.
Mesh GarmentCuff(const Body& body, float top, float flare, float lift = 0.35f);
Mesh GarmentShaft(const Body& body, float bottom, float top, float lift, float flare = 0);
// Has a dark sole.
Part GarmentShoe(const Body& body, Finish finish, float lift = 0.15f);
inline Part GarmentOverSkin() {
    return {.bares = [](const Coord3f&) { return true; }};
}

// On the head

// Wide enough for all hair styles.
Mesh GarmentHeadband(float height, float width);
// GarmentDome and GarmentNeckGuard cover a head without hair: above the brows, and below them behind the
// face.
Mesh GarmentDome(float lift = 0);
Mesh GarmentNeckGuard(float bottom, float flare, float fromDegrees = 58);
// A profile of radii and heights above the chin, rotated around the head. Single.
Mesh GarmentHat(const Outline& profile, uint32_t sides = 14);
// A hood with a point at the back. Single.
Mesh GarmentHood(const Coord3f& tip);

// Ornaments, all single and without bones

// A flat, pointed shape for feathers, shards and blades. `across` is the direction of its width, and `belly`
// the relative position of its widest part.
Mesh GarmentBlade(const Coord3f& root, const Coord3f& tip, float width, const Coord3f& across,
                  float belly = 0.4f);
Mesh GarmentRod(const TArray<Coord3f>& path, float radius);
// Hangs from the origin.
Mesh GarmentBell(float size);
