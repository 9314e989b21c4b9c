// The bellringer, in cast bronze: skirt and shoulders like bells, and a yoke with more of them.
#include "Sandbox/Content/People/Outfits/Outfits.h"

namespace {

Finish Bronze(bool isGrand) { return FabricMetal(PaintRgb(isGrand ? 0xB88838 : 0x9C7444)); }
Finish Verdigris() { return FabricMetal(PaintRgb(0x4C9484)); }
Finish Quilt() { return FabricQuilted(FabricDyedCloth(), 2); }
Finish Cast(bool isGrand, float band) {
    const Finish lipped = FabricEdged(
        FabricEdged(Bronze(isGrand), isGrand ? FabricDyedEnamel() : Verdigris(), 3 * band, FABRIC_BOTTOM),
        Bronze(isGrand), band, FABRIC_BOTTOM);
    return FabricEmbroidered(lipped, FABRIC_THREAD, 2 * band, 0.8f * band);
}

void AddYoke(CSheet& sheet, const Body& body, bool isGrand) {
    const float reach = body.arm.origin.x + (isGrand ? 10.5f : 8.5f);
    const auto at = [&](float share, float height) {
        return GarmentGetBack(body, share * reach, height, 0.6f);
    };
    sheet.Add(GarmentRod({at(0, 57), at(0.35f, 59), at(0.72f, 64), at(1, 65), at(1.1f, 67)}, 0.8f)
                  .OnBones({BONE_CHEST}),
              FabricEdged(FabricLapped(FabricLeather(FABRIC_HIDE), 2.4f), Bronze(isGrand), 3, FABRIC_TOP),
              0.5f);
    sheet.Add(GarmentBell(isGrand ? 2.7f : 2.2f).Moved(at(0.97f, 64.2f)).OnBones({BONE_CHEST}), Bronze(true),
              0.7f);
}

Part Chest(const Body& body, bool isGrand) {
    const Finish cuirass = FabricOver(FabricLapped(Bronze(true), 2.4f), Quilt(),
                                      [](const SurfacePoint& point) { return FabricHeight(point) - 50.4f; });
    Part part =
        GarmentTop(body, isGrand ? cuirass : Quilt(),
                   isGrand ? Quilt() : FabricCloth(FABRIC_LINEN, FABRIC_WRINKLES), SLEEVE_LONG, {{0, 0.45f}});
    part.dress.Add(
        GarmentOnShoulder(body,
                          ShapeLathe({{4.7f, -3}, {3.7f, -1.6f}, {3.2f, 1.4f}, {2, 3}, {0, 3.5f}}, 10)
                              .Scaled(1.3f)
                              .Moved(At(0.5f, 0, -0.2f)),
                          0.5f),
        Cast(isGrand, 0.7f));
    part.dress.Add(GarmentCollar(body, 1.2f, 0.9f), Bronze(isGrand), 0.7f);
    part.dress.AddSingle(GarmentBoss(body, {54, 0.9f}, {2.3f, 2.3f}, 12),
                         FabricEdged(Bronze(true), Verdigris(), 1, FABRIC_BOTTOM));
    part.dress.Add(GarmentBelt(body, 1.8f, 1), FabricLapped(FabricLeather(FABRIC_LINEN), 0.9f, 14));
    AddYoke(part.dress, body, isGrand);
    return part;
}

Part Hands(const Body& body, bool isGrand) {
    Part part;
    part.dress.Add(body.MakeHand(0.08f), FabricDyedLeather(0.6f));
    part.dress.Add(
        body.arm.Band({{-21.6f, 1.5f}, {-20.2f, 0.75f}, {-15.4f, 0.5f}}, 8).OnBones({BONE_FOREARM}),
        Cast(isGrand, 0.8f));
    return part;
}

Part Legs(const Body& body, bool isGrand) {
    const Finish padded = FabricEdged(FabricStriped(FabricDyedCloth(), FabricDyedCloth(0.7f), 3.2f),
                                      Cast(false, 1.1f), 4.6f, FABRIC_BOTTOM);
    const Finish ribbed = FabricBanded(FabricLapped(Cast(true, 1.9f), 6.2f),
                                       FabricEmbroidered(Verdigris(), FABRIC_THREAD, 16.6f, 1), 38.6f, 2.6f);
    Part part;
    part.dress.Add(body.MakeLeg({{0, 0.1f}}), FabricCloth(FABRIC_SOOT, FABRIC_WRINKLES), 0.7f);
    part.dress.Add(
        GarmentSkirt(
            body,
            {.hem = {{0, isGrand ? 23.0f : 26}}, .lift = 1.2f, .flare = 0.14f, .sides = 10, .lip = 1.9f}),
        isGrand ? ribbed : padded, 1.1f);
    return part;
}

Part Feet(const Body& body, bool isGrand) {
    Part part = GarmentShoe(body, FabricDyedLeather(0.55f));
    part.dress.Add(
        body.leg
            .Band({{4.6f, 1.6f}, {6.4f, 0.9f}, {10, 0.65f}, {13.8f, 0.6f}, {isGrand ? 18.0f : 15, 0.6f}}, 10)
            .OnBones({BONE_CALF}),
        Cast(isGrand, 0.9f));
    return part;
}

Part Head(const Body&, bool isGrand) {
    Part part;
    // Ear muffs against the noise.
    const Mesh muff =
        ShapeLathe({{1.9f, 0}, {2, 0.8f}, {1.3f, 1.5f}, {0, 1.8f}}, 10).Turned(AXIS_FORWARD, -MATH_PI / 2);
    part.dress.Add(muff.Moved(HeadAt(isGrand ? 4.2f : 3.8f, -0.3f, 4.7f)).OnBones({BONE_HEAD}),
                   FabricEdged(Bronze(isGrand), FabricDyedLeather(), 1.1f, FABRIC_BOTTOM));
    if (!isGrand) {
        part.dress.Add(GarmentRod({HeadAt(4.9f, -0.2f, 5.8f), HeadAt(4.4f, 0, 9), HeadAt(2.4f, 0.2f, 11),
                                   HeadAt(0, 0.3f, 11.6f)},
                                  0.36f)
                           .OnBones({BONE_HEAD}),
                       Bronze(false));
        return part;
    }
    part.dress.AddSingle(
        GarmentHat({{3.8f, 7}, {6.6f, 6.6f}, {5, 8}, {4.3f, 9.6f}, {3.9f, 12.2f}, {2.4f, 13.5f}, {0, 13.8f}}),
        FabricBanded(FabricBanded(Bronze(true), FabricDyedEnamel(), BODY_CHIN + 8.9f, 1.4f), Verdigris(),
                     BODY_CHIN + 12, 0.5f));
    part.dress.AddSingle(ShapeTorus(1.2f, 0.4f, 8, 4)
                             .Turned(AXIS_X, MATH_PI / 2)
                             .Moved(HeadAt(0, -0.2f, 14.6f))
                             .OnBones({BONE_HEAD}),
                         Bronze(true));
    part.dress.Add(GarmentNeckGuard(0.2f, 0.4f, 60), Quilt());
    return part;
}

}  // namespace

const Outfit OUTFIT_BELLRINGER = {
    "Bellringer", Feet, Legs, Hands, Chest, Head, {OUTFIT_PADDED, OUTFIT_METAL}};
