// The weaver: a long robe with bell sleeves and a pointed mantle. The grand outfit has a ring of threads at
// the back.
#include "Sandbox/Content/People/Outfits/Outfits.h"

namespace {

Finish Braid() { return FabricLeather(FABRIC_THREAD); }
Finish Facing(bool isGrand) { return isGrand ? FabricCloth(PaintRgb(0x282438)) : FabricDyedCloth(0.58f); }

// In the gown's material, since a long stride may show them through it.
Finish Stockings(bool isGrand) { return isGrand ? Facing(true) : FabricCloth(FABRIC_LINEN); }

// The robe is open at the front, over a gown.
Finish Opened(Finish robe, bool isGrand, Outline halfWidths) {
    const Finish gown = isGrand ? FabricLozenged(Facing(true), FabricDyedCloth(0.6f), 1.8f)
                                : FabricCloth(FABRIC_LINEN, FABRIC_PLEATED);
    return FabricOpened(std::move(robe), gown, Braid(), std::move(halfWidths));
}

// Lies on the shoulders, and ends in an upward point beyond each.
Mesh Mantle(const Body& body, float reach) {
    const auto point = [&](Coord2f at) {
        const float degrees = PaintMix(14, 180, at.x), side = PaintStep(50, 0, std::abs(degrees - 92));
        const Coord3f neck = body.trunk.GetPoint({SEAM_NECK, 0.3f}, degrees) + AXIS_UP * 0.3f;
        const float hem = CurveValue({{14, 54.6f}, {60, 55.6f}, {125, 55}, {180, 51.5f}}, degrees);
        const Coord3f onTrunk =
            body.trunk.GetPoint({PaintMix(hem, SEAM_NECK, at.y), 0.75f}, degrees) + AXIS_UP * (0.5f * at.y);
        const Coord3f tip =
            body.arm.origin + At(reach * body.BySex(4.6f, 3.8f), 4 * std::cos(degrees * TURN_DEGREE),
                                 (1.2f * reach - 0.2f) * body.BySex(3.4f, 2.7f));
        return PaintMix(onTrunk, PaintMix(tip, neck, at.y), side);
    };
    return ShapeSurface({12, 3}, point).Changed([&](MeshVertex& vertex) {
        vertex.bones = vertex.position.x > body.arm.origin.x ? MeshBones{BONE_CHEST, BONE_SHOULDER}
                                                             : MeshBones{BONE_CHEST};
    });
}

constexpr float RADIUS = 11.5f;  // of the ring

void AddLoom(CSheet& sheet, const Body& body) {
    const auto onRing = [middle = GarmentGetBack(body, 0, 64, 4.6f)](float degrees, float radius = RADIUS) {
        return middle + At(std::sin(degrees * TURN_DEGREE), 0, std::cos(degrees * TURN_DEGREE)) * radius;
    };
    TArray<Coord3f> ring;
    for (float degrees = 0; degrees < 160; degrees += 30) ring.Add(onRing(degrees));
    ring.Add(GarmentGetBack(body, 1.5f, 52));
    Mesh threads, spools;
    for (const float degrees : {22.5f, 67.5f, 112.5f}) {
        threads += GarmentRod({onRing(degrees), onRing(degrees - 90)}, 0.11f);
        spools += GarmentRod({onRing(degrees, RADIUS - 0.8f), onRing(degrees, RADIUS + 2.2f)}, 0.85f);
    }
    sheet.Add(GarmentRod(ring, 0.5f).OnBones({BONE_CHEST}), FabricMetal(PAINT_GOLD), 0.4f);
    sheet.Add(threads.OnBones({BONE_CHEST}), FabricLeather(FABRIC_LINEN), 0.15f);
    sheet.Add(spools.OnBones({BONE_CHEST}), FabricLapped(FabricDyedLeather(1.1f), 0.6f), 0.5f);
}

Part Chest(const Body& body, bool isGrand) {
    Part part =
        GarmentTop(body, Opened(FabricDyedCloth(), isGrand, {{SEAM_WAIST, 0.7f}, {SEAM_NECK, 2.4f}}),
                   FabricDyedCloth(1, FABRIC_WRINKLES), SLEEVE_LONG, {{BODY_ELBOW, 0.45f}, {-3, 0.3f}});
    const float wide = isGrand ? 1.5f : 1.15f;
    const Mesh bell = body.arm.Wrap(
        {{-19, 2.2f * wide, -1.3f * wide}, {-16, 1.15f * wide, -0.4f}, {BODY_ELBOW - 1.3f, 0.45f}},
        ARM_SIDES);
    part.dress.Add(bell.OnBones({BONE_FOREARM}),
                   FabricEmbroidered(
                       FabricEdged(isGrand ? Facing(true) : FabricDyedCloth(), Braid(), 0.6f, FABRIC_BOTTOM),
                       FABRIC_THREAD, 2, 0.95f),
                   0.9f);
    part.dress.Add(Mantle(body, isGrand ? 1.4f : 1),
                   FabricEdged(Facing(isGrand), Braid(), 0.75f, FABRIC_BOTTOM | FABRIC_START), 1.1f);
    part.dress.Add(GarmentCollar(body, 1.3f, 0.5f, 38),
                   FabricEdged(Facing(isGrand), Braid(), 0.5f, FABRIC_TOP | FABRIC_START));
    part.dress.Add(GarmentBelt(body, 3.2f, 0.85f),
                   FabricEdged(FabricLapped(Facing(isGrand), 1.7f, 1), Braid(), 1.15f));
    part.dress.AddSingle(GarmentBoss(body, {SEAM_WAIST - 0.3f, 0.85f}, {1.5f, 1.9f}, 4),
                         FabricMetal(PAINT_GOLD));
    if (isGrand) AddLoom(part.dress, body);
    return part;
}

Part Hands(const Body& body, bool isGrand) {
    Part part = GarmentOverSkin();
    part.dress.Add(
        GarmentCuff(body, -17, 0.25f, 0.25f),
        FabricEdged(FabricLapped(FabricDyedCloth(isGrand ? 1.1f : 0.8f), 1, 1), Braid(), 1, FABRIC_BOTTOM));
    return part;
}

Part Legs(const Body& body, bool isGrand) {
    const float band = isGrand ? 8 : 5;
    const Finish hemmed =
        FabricEmbroidered(FabricEdged(FabricEdged(FabricDyedCloth(), Facing(isGrand), band, FABRIC_BOTTOM),
                                      Braid(), 0.8f, FABRIC_BOTTOM),
                          FABRIC_THREAD, band / 2 + 0.4f, 0.3f * band);
    return GarmentRobe(body, {GarmentVentedHem(4.5f), 0.4f, isGrand ? 0.17f : 0.12f, LIMB_HALF, 14, 0.7f},
                       Opened(hemmed, isGrand, {{3, 4.6f}, {SEAM_WAIST, 0.7f}}), Stockings(isGrand));
}

Part Feet(const Body& body, bool isGrand) {
    return GarmentShoe(
        body,
        FabricBanded(FabricBelow(Stockings(isGrand), FabricDyedLeather(0.5f), 3.6f), Braid(), 3.6f, 0.5f), 0);
}

Part Head(const Body&, bool isGrand) {
    Part part;
    if (!isGrand) {
        part.dress.Add(GarmentHeadband(7.8f, 1.2f),
                       FabricLozenged(FabricDyedCloth(), FabricLeather(FABRIC_LINEN), 0.9f), 1.5f);
        return part;
    }
    // Shaped like a full spindle.
    const Mesh spindle = GarmentHat(
        {{3.6f, 6.5f}, {4.7f, 6.7f}, {5.4f, 8.4f}, {4.6f, 10.8f}, {2.4f, 13.6f}, {0.5f, 15.4f}, {0, 19}}, 12);
    part.dress.AddSingle(spindle, FabricEdged(FabricLapped(FabricDyedCloth(1, FABRIC_WRINKLES), 1.5f, 2),
                                              FabricMetal(PAINT_GOLD), 4.6f, FABRIC_TOP));
    part.dress.Add(GarmentNeckGuard(-1, 0.6f, 64),
                   FabricEmbroidered(FabricEdged(Facing(true), Braid(), 0.5f, FABRIC_BOTTOM | FABRIC_START),
                                     FABRIC_THREAD, 1.7f, 0.8f));
    part.dress.AddSingle(
        GarmentBlade(HeadAt(0, 5.2f, 6.4f), HeadAt(0, 5.9f, 10.6f), 1.1f, AXIS_X, 0.5f).OnBones({BONE_HEAD}),
        FabricMetal(PAINT_GOLD));
    return part;
}

}  // namespace

const Outfit OUTFIT_WEAVER = {"Weaver", Feet, Legs, Hands, Chest, Head, {OUTFIT_CLOTH, OUTFIT_CLOTH}};
