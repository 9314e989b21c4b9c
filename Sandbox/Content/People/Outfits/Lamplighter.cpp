// The lamplighter: a pale vestment with a stole, and a lantern on a crook above the shoulder.
#include "Sandbox/Content/People/Outfits/Outfits.h"

namespace {

Finish Vestment(EFabricFolds folds = FABRIC_HANGS) { return FabricCloth(PaintRgb(0xD4CCB8), folds); }
Finish Trim(bool isGrand) { return isGrand ? FabricMetal(PAINT_GOLD) : FabricLeather(PaintRgb(0x9C7840)); }

// A band down the front and the back, at the distance `middle` from the centre, with a row of lights.
Finish Stoled(bool isGrand, float middle, float halfWidth) {
    const auto getOffset = [=](const SurfacePoint& point) { return std::abs(point.position.x - middle); };
    const auto beside = [=](const SurfacePoint& point) { return getOffset(point) - halfWidth; };
    const Finish lights =
        FabricOver(FabricDyedCloth(), FabricLeather(FABRIC_THREAD), [=](const SurfacePoint& point) {
            return getOffset(point) + 0.55f * std::abs(std::remainder(FabricHeight(point) - 1, 5.0f)) - 0.9f;
        });
    return FabricOver(FabricOver(Vestment(), isGrand ? lights : FabricDyedCloth(), beside), Trim(isGrand),
                      [=](const SurfacePoint& point) { return std::abs(beside(point)) - 0.3f; });
}

void AddLantern(CSheet& sheet, const Body& body, bool isGrand) {
    const auto add = [&](const Mesh& mesh, Finish finish, float detail) {
        if (isGrand)
            sheet.Add(mesh.OnBones({BONE_CHEST}), std::move(finish), detail);
        else
            sheet.AddSingle(mesh.Mirrored().OnBones({BONE_CHEST}), std::move(finish), detail);
    };
    const auto at = [&](float x, float height, float lift) { return GarmentGetBack(body, x, height, lift); };
    const Coord3f hook = at(11.5f, 76, 1.5f);
    add(GarmentRod({at(1.5f, 49, 0.2f), at(4.2f, 60, 1.3f), at(5.8f, 73, 1.5f), at(8.3f, 78.5f, 1.5f),
                    hook + At(-0.3f, 0, 1.4f), hook},
                   0.42f),
        isGrand ? Trim(true) : FinishWood(FABRIC_HIDE), 0.4f);
    const Finish frame = FabricMetal(isGrand ? PAINT_GOLD : PAINT_BRASS * 0.7f);
    const Finish panes = FabricOver(frame, FabricGlow(), [](const SurfacePoint& point) {
        return std::max(std::abs(FabricHeight(point) - 71.6f) - 1.75f,
                        10 * std::abs(std::remainder(point.fraction.x + 1 / 12.0f, 1 / 6.0f)) - 0.62f);
    });
    add(ShapeLathe({{0, -7.3f}, {1.5f, -6.5f}, {2.1f, -2.5f}, {2.7f, -2.4f}, {0.8f, -0.8f}, {0, 0.2f}}, 6,
                   0.5f)
            .Moved(hook),
        panes, 1);
}

Part Chest(const Body& body, bool isGrand) {
    Part part = GarmentTop(body, Stoled(isGrand, 0, 2.2f), Vestment(FABRIC_WRINKLES), SLEEVE_LONG,
                           {{-14, 0.8f}, {-3, 0.3f}});
    const Finish yoke = FabricEdged(FabricDyedCloth(), Trim(isGrand), 0.7f, FABRIC_BOTTOM);
    part.dress.Add(GarmentCapelet(body, isGrand ? 54.4f : 55.4f, 0.25f, 0, isGrand ? 2 : 0),
                   isGrand ? FabricStriped(yoke, Trim(true), 4.4f) : yoke);
    part.dress.Add(GarmentCollar(body, 1.3f, 0.3f), FabricEdged(Vestment(), Trim(isGrand), 0.4f, FABRIC_TOP));
    part.dress.Add(GarmentBelt(body, 1.2f, 0.85f), FabricLapped(Trim(isGrand), 0.7f, 14), 0.8f);
    part.dress.AddSingle(GarmentBoss(body, {56.4f, 1.3f}, {1.2f, 1.2f}, 8),
                         FabricEdged(FabricGlow(), Trim(true), 0.9f, FABRIC_BOTTOM));
    AddLantern(part.dress, body, isGrand);
    return part;
}

Part Hands(const Body& body, bool isGrand) {
    Part part = GarmentOverSkin();
    part.dress.Add(GarmentCuff(body, -16, 0.75f, 0.25f), FabricEdged(FabricDyedCloth(), Trim(isGrand), 1));
    return part;
}

Part Legs(const Body& body, bool isGrand) {
    // The stole's ends are next to the centre, where a stride would stretch them.
    const Finish hemmed =
        FabricEdged(FabricEdged(Stoled(isGrand, 3.5f, 1.5f), FabricDyedCloth(0.8f), 2.6f, FABRIC_BOTTOM),
                    Trim(isGrand), 0.6f, FABRIC_BOTTOM);
    Part part = GarmentRobe(body, {GarmentVentedHem(isGrand ? 5 : 9), 0.45f, 0.09f, LIMB_HALF, 12, 0.45f},
                            hemmed, Vestment());
    if (isGrand)
        part.dress.Add(
            GarmentSkirt(body, {{{35, 33}, {90, 24}, {145, 33}}, 1.1f, 0.15f, {35, 145}, 6}),
            FabricEmbroidered(FabricEdged(FabricDyedCloth(), Trim(true), 0.7f, FABRIC_ALL & ~FABRIC_TOP),
                              FABRIC_THREAD, 2.6f, 1.2f));
    return part;
}

Part Feet(const Body& body, bool isGrand) {
    return GarmentShoe(
        body,
        FabricBanded(FabricBelow(FabricLapped(Vestment(), 1.5f, 1), FabricDyedLeather(0.6f), 4),
                     Trim(isGrand), 4, 0.6f),
        0);
}

Part Head(const Body&, bool isGrand) {
    Part part;
    if (isGrand) {
        part.dress.AddSingle(
            GarmentHood(HeadAt(0, -8, 2)),
            FabricEdged(FabricEdged(Vestment(FABRIC_WRINKLES), FabricDyedCloth(), 2, FABRIC_BOTTOM),
                        Trim(true), 0.6f, FABRIC_BOTTOM));
        // Rays around the hood.
        for (const float degrees : {13.0f, 39.0f, 65.0f}) {
            const Coord3f way =
                              At(0.8f * std::sin(degrees * TURN_DEGREE), 0, std::cos(degrees * TURN_DEGREE)),
                          middle = HeadAt(0, 1, 4.3f);
            part.dress.Add(GarmentBlade(middle + way * 6, middle + way * (10.6f - degrees / 50), 0.8f,
                                        MathCross(way, AXIS_FORWARD), 0.25f)
                               .OnBones({BONE_HEAD}),
                           Trim(true));
        }
    } else {
        part.dress.Add(GarmentHeadband(7.7f, 0.7f), FabricDyedEnamel());
    }
    const Coord3f brow = isGrand ? HeadAt(0, 5.3f, 8) : HeadAt(0, 4.9f, 6.9f);
    part.dress.AddSingle(GarmentBlade(brow, brow + AXIS_UP * 2.6f, 0.75f, AXIS_X, 0.3f).OnBones({BONE_HEAD}),
                         FabricGlow());
    return part;
}

}  // namespace

const Outfit OUTFIT_LAMPLIGHTER = {
    "Lamplighter", Feet, Legs, Hands, Chest, Head, {OUTFIT_CLOTH, OUTFIT_CLOTH}};
