// The glazier, a dandy: puffed sleeves, a skirt of points, and a fan of shards behind the shoulders.
#include "Sandbox/Content/People/Outfits/Outfits.h"

namespace {

Finish Lead(bool isGrand) { return FabricMetal(isGrand ? PAINT_GOLD : PaintRgb(0xB0B8C0)); }
Finish Hose(bool isGrand) { return FabricCloth(PaintRgb(isGrand ? 0xD0CCC4 : 0x343C54), FABRIC_WRINKLES); }

Finish Glass() {
    return [](const SurfacePoint& point) {
        const float glint = PaintStep(0.55f, 0.8f, std::sin(1.1f * (point.position.z + point.position.x)));
        return PaintTexel{PaintLit(PaintMix(PaintRgb(0x3888C8), PaintRgb(0x90ECE4), point.fraction.y),
                                   0.35f * glint + 0.3f * point.normal.x + point.edge),
                          0};
    };
}

Part Chest(const Body& body, bool isGrand) {
    const Finish doublet =
        FabricOpened(FabricStriped(FabricDyedCloth(), FabricDyedCloth(0.72f), 1.8f), FabricLeadedGlass(1.5f),
                     Lead(isGrand), {{SEAM_WAIST, 0.4f}, {54, isGrand ? 4.2f : 2.8f}, {SEAM_NECK, 1.8f}});
    Part part = GarmentTop(body, doublet, Hose(isGrand), SLEEVE_LONG, {{0, 0.12f}});
    const Mesh puff = body.arm.Wrap(
        {{-6.6f, 0.2f}, {-5.6f, 1.3f}, {-3, 1.5f}, {-0.2f, 1}, {1.9f, -0.2f}, {2.8f, -2}}, ARM_SIDES);
    part.dress.Add(body.OnArm(puff),
                   FabricEdged(FabricStriped(FabricDyedCloth(), FabricCloth(FABRIC_LINEN), 2.6f),
                               Lead(isGrand), 0.8f, FABRIC_BOTTOM));
    part.dress.Add(GarmentCollar(body, 1.3f, 0.8f, 20),
                   FabricEdged(FabricDyedCloth(0.7f), Lead(isGrand), 0.45f, FABRIC_TOP | FABRIC_START));
    part.dress.Add(GarmentBelt(body, 1.3f, 0.8f), Lead(isGrand), 0.6f);
    part.dress.AddSingle(GarmentBoss(body, {SEAM_WAIST - 0.3f, 0.8f}, {1.4f, 2}, 4), Glass());

    const float count = isGrand ? 4 : 2;
    for (float i = 0; i < count; ++i) {
        const float radians = isGrand ? 0.42f + 0.36f * i : 0.6f + 0.45f * i;
        const float length = (isGrand ? 22 : 17) * (1 - 0.09f * i) * body.BySex(1, 0.92f);
        const Coord3f root = GarmentGetBack(body, 2.2f, 54, 0.6f),
                      way = At(std::sin(radians), -0.16f, std::cos(radians));
        part.dress.Add(GarmentBlade(root, root + way * length, 1.9f, MathCross(way, AXIS_FORWARD), 0.72f)
                           .OnBones({BONE_CHEST}),
                       FabricEdged(Glass(), Lead(isGrand), 3.5f, FABRIC_BOTTOM), 0.6f);
    }
    return part;
}

Part Hands(const Body& body, bool isGrand) {
    Part part;
    part.dress.Add(body.MakeHand(), isGrand ? FabricDyedLeather(0.7f) : FabricLeather(PaintRgb(0xD0CCC4)));
    part.dress.Add(GarmentCuff(body, -16.6f, 0.6f, 0.25f),
                   FabricEdged(isGrand ? FabricLeadedGlass(1.4f) : FabricDyedLeather(), Lead(isGrand), 1));
    return part;
}

Part Legs(const Body& body, bool isGrand) {
    Part part;
    part.dress.Add(body.MakeLeg(), Hose(isGrand), 0.8f);
    if (isGrand)
        part.dress.Add(GarmentSkirt(body, {{{30, 31}, {180, 23}}, 0.4f, 0.2f, {28, 180}, 8, 0.4f, 7}),
                       FabricEdged(FabricLeadedGlass(2.6f), Lead(true), 0.8f, FABRIC_BOTTOM | FABRIC_START));
    part.dress.Add(GarmentSkirt(body, {{{0, 38}}, 0.75f, 0.42f, LIMB_HALF, 10, 0.6f, 5.5f}),
                   FabricEdged(FabricDyedCloth(), Lead(isGrand), 0.9f, FABRIC_BOTTOM), 1.1f);
    return part;
}

Part Feet(const Body& body, bool isGrand) {
    Part part = GarmentShoe(body, FabricDyedLeather(0.6f), 0);
    part.dress.Add(GarmentShaft(body, 12.5f, 17.5f, 0.3f, 0.6f),
                   FabricEdged(FabricDyedLeather(0.6f), Lead(isGrand), 1, FABRIC_TOP));
    part.dress.Add(
        GarmentBlade(body.leg.GetPoint({13.5f, 0.5f}, 0), body.leg.GetPoint({21, 1.3f}, 0), 1.2f, AXIS_X)
            .OnBones({BONE_CALF}),
        Glass());
    return part;
}

Part Head(const Body&, bool isGrand) {
    Part part;
    part.dress.Add(GarmentHeadband(7.8f, 0.7f), isGrand ? FabricDyedEnamel() : FabricDyedLeather(0.6f));
    if (isGrand) {
        for (const auto [degrees, length] : {Coord2f{14, 5.6f}, {42, 4.2f}, {68, 3}}) {
            const Coord3f out = At(std::sin(degrees * TURN_DEGREE), std::cos(degrees * TURN_DEGREE), 0),
                          root = HeadAt(0, 0, 7.3f) + out * 4.8f;
            part.dress.Add(
                GarmentBlade(root, root + (AXIS_UP + out * 0.2f) * length, 0.85f, MathCross(out, AXIS_UP))
                    .OnBones({BONE_HEAD}),
                Glass());
        }
        return part;
    }
    // Lenses that are pushed up to the brow.
    const Mesh lens = ShapeLathe({{1.3f, 0}, {1.3f, 0.9f}, {1, 0.9f}, {0, 1.1f}}, 10)
                          .Turned(AXIS_X, 1.2f)
                          .Turned(AXIS_UP, -0.25f);
    part.dress.Add(lens.Moved(HeadAt(1.5f, 4.1f, 8)).OnBones({BONE_HEAD}),
                   FabricEdged(Glass(), FabricMetal(PAINT_BRASS), 1.25f, FABRIC_BOTTOM), 2);
    return part;
}

}  // namespace

const Outfit OUTFIT_GLAZIER = {"Glazier",     Feet, Legs, Hands, Chest, Head, {OUTFIT_CLOTH, OUTFIT_CLOTH},
                               {false, false}};
