// The cutler: dark and tight above, wide at the knees, with a long scarf and many knives.
#include "Sandbox/Content/People/Outfits/Outfits.h"

namespace {

Finish Dark(bool isGrand) { return FabricLeather(PaintRgb(isGrand ? 0x302C38 : 0x484038)); }
Finish Steel() { return FabricMetal(PAINT_STEEL); }
Finish Knife(float grip) {
    return FabricEdged(Steel(), FabricLapped(FabricDyedLeather(0.8f), 0.6f), grip, FABRIC_BOTTOM);
}
Finish Wrappings(bool isGrand) {
    return FabricLapped(isGrand ? FabricDyedCloth(0.8f) : FabricCloth(FABRIC_LINEN * 0.85f), 1.1f, 1);
}

// A ribbon in the wind.
Mesh MakeStreamer(const TArray<Coord3f>& path, float width) {
    TArray<LoftRing> rings;
    for (const Coord3f& point : path) rings.Add({point, {width * (rings.IsEmpty() ? 0.6f : 1), 0.15f}});
    rings.Top().radius = 0;
    return ShapeLoft(rings,
                     {.section = OutlineCircle(4), .steps = 2, .isCapped = false, .creaseRadians = 1.2f});
}

Part Chest(const Body& body, bool isGrand) {
    const auto belts = [](const SurfacePoint& point) {
        return std::abs(FabricHeight(point) - 51.5f) * 0.62f - 0.78f * point.position.x;
    };
    const Finish crossed = FabricOver(
        FabricLapped(Dark(isGrand), 1.9f, -2), isGrand ? FabricDyedLeather(0.8f) : FabricLeather(FABRIC_TAN),
        [=](const SurfacePoint& point) { return std::abs(belts(point)) - 0.65f; });
    Part part = GarmentTop(body, crossed, Dark(isGrand), isGrand ? SLEEVE_LONG : SLEEVE_SHORT, {{0, 0.12f}});
    part.dress.Add(GarmentArmBand(body, SLEEVE_SHORT - 0.2f, 1, 0.35f), FabricDyedLeather(0.8f), 0.6f);
    part.dress.AddSingle(GarmentBoss(body, {51.5f, 0.3f}, {1, 1}, 6), Steel());
    part.dress.Add(GarmentBelt(body, 3, 0.75f),
                   FabricLapped(FabricDyedCloth(0.9f, FABRIC_WRINKLES), 1.1f, 1));
    part.dress.Add(GarmentMuffler(body, 1.6f), FabricLapped(FabricDyedCloth(1, FABRIC_WRINKLES), 1.6f, 1));
    const auto back = [&](float x, float height, float lift) {
        return GarmentGetBack(body, x, height, lift);
    };
    part.dress.AddSingle(MakeStreamer({back(-1, 60, -0.6f), back(-4.5f, 57, 2), back(-9.5f, 52, 4),
                                       back(-14, 49.5f, 6.5f), back(-17, 43, 8)},
                                      1.7f)
                             .OnBones({BONE_CHEST}),
                         FabricDyedCloth(), 0.5f);
    // The knives' grips stick out beyond the hips.
    part.dress.Add(
        GarmentBlade(back(11, 47.5f, -1), back(-3, 40.5f, 1.2f), 1.1f, AXIS_UP, 0.45f).OnBones({BONE_PELVIS}),
        Knife(5), 0.7f);
    if (!isGrand) return part;
    part.dress.Add(
        GarmentOnShoulder(body, ShapeLathe({{3.5f, -0.4f}, {2.9f, 1.6f}, {1.5f, 2.9f}, {0, 3.3f}}, 8), 0.6f),
        FabricEdged(Dark(true), Steel(), 0.6f, FABRIC_BOTTOM), 0.8f);
    for (const float i : {0.0f, 1.0f, 2.0f})
        part.dress.Add(
            GarmentOnShoulder(
                body, GarmentBlade(At(i, 0, 2.4f - 0.8f * i), At(3 + 2.8f * i, -2, 10 - 3.2f * i), 1, AXIS_X),
                0),
            Steel(), 0.6f);
    return part;
}

Part Hands(const Body& body, bool isGrand) {
    Part part = isGrand ? Part() : GarmentOverSkin();
    if (isGrand) part.dress.Add(body.MakeHand(), Dark(true));
    part.dress.Add(GarmentCuff(body, -14.3f, 0.3f, 0.2f),
                   FabricEdged(Wrappings(isGrand), FabricDyedLeather(0.8f), 1.2f));
    part.dress.Add(
        GarmentBlade(body.arm.GetPoint({-20}, 110), body.arm.GetPoint({-11, isGrand ? 3.6f : 2.2f}, 120), 1,
                     body.arm.turn.Apply(AXIS_X), 0.5f)
            .OnBones({BONE_FOREARM}),
        Steel());
    return part;
}

Part Legs(const Body& body, bool isGrand) {
    const Finish cloth = isGrand ? FabricStriped(FabricCloth(PaintRgb(0x302C38)), FabricDyedCloth(0.8f), 4.2f)
                                 : FabricCloth(PaintRgb(0x585058), FABRIC_PLEATED);
    Part part;
    part.dress.Add(body.MakeLeg({{SEAM_CALF, 0},
                                 {16.5f, 0.3f},
                                 {18.8f, 1.5f},
                                 {23.2f, 1.9f},
                                 {30, 1},
                                 {36.5f, 0.4f},
                                 {43, 0.1f}}),
                   FabricBelow(cloth, Wrappings(isGrand), 16.6f));
    part.dress.Add(GarmentSkirt(body, {{{0, 30}, {20, 35}}, 1, 0.04f, {0, 20}, 2}),
                   FabricEdged(FabricDyedCloth(0.9f), isGrand ? Steel() : Dark(false), 0.45f,
                               FABRIC_BOTTOM | FABRIC_END));
    return part;
}

Part Feet(const Body& body, bool isGrand) {
    Part part = GarmentShoe(body,
                            FabricBanded(FabricBelow(Wrappings(isGrand), Dark(isGrand), 4.4f),
                                         FabricDyedLeather(0.8f), 4.6f, 0.8f),
                            0);
    part.dress.Add(GarmentBlade(body.leg.GetPoint({15, 0.9f}, 90), body.leg.GetPoint({5.5f, 0.4f}, 90), 0.8f,
                                AXIS_FORWARD)
                       .OnBones({BONE_CALF}),
                   Knife(3));
    return part;
}

Part Head(const Body& body, bool isGrand) {
    Part part;
    if (!isGrand) {
        part.dress.Add(GarmentHeadband(7.7f, 1), FabricDyedCloth(0.9f, FABRIC_WRINKLES));
        part.dress.Add(MakeStreamer({HeadAt(0.6f, -5, 7), HeadAt(2, -7.4f, 6), HeadAt(3.6f, -8.4f, 3),
                                     HeadAt(5.4f, -10, 1.4f)},
                                    0.6f)
                           .OnBones({BONE_HEAD}),
                       FabricDyedCloth(0.9f));
        return part;
    }
    part.dress.AddSingle(GarmentHood(HeadAt(0, -9.5f, 6.5f)),
                         FabricEdged(Dark(true), FabricDyedLeather(), 0.7f, FABRIC_BOTTOM));
    // A cloth over nose and mouth.
    Limb face = HeadGetShape(body);
    face.relief = [](Coord2f at) { return 1.15f * LimbBump(at, {0, 3}, {1.2f, 2.2f}); };
    part.dress.Add(face.Wrap({{0, 0.9f}, {1.2f, 0.75f}, {3.3f, 0.45f}, {4.35f, 0.2f, -0.3f}}, 7, {0, 91})
                       .OnBones({BONE_HEAD}),
                   FabricLapped(FabricDyedCloth(0.9f, FABRIC_WRINKLES), 1.5f, -1));
    return part;
}

}  // namespace

const Outfit OUTFIT_CUTLER = {"Cutler", Feet, Legs, Hands, Chest, Head, {OUTFIT_CLOTH, OUTFIT_PADDED}};
