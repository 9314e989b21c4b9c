// The townspeople's clothes: a waistcoat over rolled sleeves, breeches or a skirt with an apron, and a straw
// hat.
#include "Sandbox/Content/People/Outfits/Outfits.h"

namespace {

Finish Linen(EFabricFolds folds = FABRIC_WRINKLES) { return FabricCloth(FABRIC_LINEN, folds); }

Part Chest(const Body& body, bool) {
    const Finish waistcoat =
        FabricOpened(FabricDyedCloth(0.9f), Linen(FABRIC_PLEATED), FabricLeather(FABRIC_HIDE),
                     {{49, 0.2f}, {53, body.BySex(1.6f, 3.2f)}, {SEAM_NECK, 2.6f}});
    Part part = GarmentTop(body, waistcoat, Linen(), SLEEVE_ROLLED, {{SLEEVE_ROLLED, 0.7f}, {-3, 0.4f}});
    part.dress.Add(GarmentArmBand(body, SLEEVE_ROLLED + 0.2f, 1.5f, 0.9f), Linen(), 0.7f);
    part.dress.Add(GarmentMuffler(body, 0.8f), FabricDyedCloth(0.6f, FABRIC_WRINKLES));
    part.dress.Add(GarmentBelt(body, 1.4f, 0.85f), FabricStitched(FabricLeather(FABRIC_HIDE), 1.1f), 0.8f);
    const Coord3f hip = body.trunk.GetPoint({40.8f, 1.4f}, 70);
    part.dress.AddSingle(ShapeLathe({{0, 0}, {1.5f, 0.5f}, {1.7f, 1.8f}, {0.6f, 3.4f}, {1, 4.2f}, {0, 4}}, 8)
                             .Moved(hip)
                             .OnBones({BONE_PELVIS}),
                         FabricLeather(FABRIC_TAN), 0.6f);
    return part;
}

Part Hands(const Body& body, bool) {
    Part part = GarmentOverSkin();
    part.dress.Add(GarmentCuff(body, -19.6f, 0.25f, 0.25f), FabricDyedLeather(0.6f));
    return part;
}

Part Legs(const Body& body, bool) {
    Part part;
    if (body.build.feminine == 0) {
        part.dress.Add(body.MakeLeg({{SEAM_CALF, 0.1f}, {19, 0.8f}, {30, 0.5f}, {40, 0.1f}}),
                       FabricBelow(FabricCloth(PaintRgb(0x64543C), FABRIC_WRINKLES), Linen(), 16.6f));
        part.dress.Add(GarmentSkirt(body, {{{0, 36}}, 0.5f, 0.15f, {6, 180}}),
                       FabricEdged(FabricDyedCloth(0.9f), FabricLeather(FABRIC_HIDE), 0.6f,
                                   FABRIC_BOTTOM | FABRIC_START));
        return part;
    }
    const auto apron = [](const SurfacePoint& point) {
        return std::max({point.position.x - 3 - 0.09f * (SEAM_WAIST - FabricHeight(point)),
                         17 - FabricHeight(point), -point.position.y});
    };
    part.dress.Add(GarmentLegEnds(body), Linen(), 0.4f);
    part.dress.Add(GarmentSkirt(body, {{{0, 8}}, 0.7f, 0.11f, LIMB_HALF, 14, 0.6f}),
                   FabricOver(FabricEmbroidered(FabricDyedCloth(0.75f), FABRIC_LINEN, 2.4f, 1.2f),
                              Linen(FABRIC_PLEATED), apron));
    return part;
}

Part Feet(const Body& body, bool) {
    return GarmentShoe(body, FabricBanded(FabricBelow(Linen(), FabricLeather(FABRIC_TAN), 4.6f),
                                          FabricDyedLeather(0.6f), 4.8f, 0.7f));
}

Part Head(const Body&, bool) {
    Part part;
    part.dress.AddSingle(GarmentHat({{3.8f, 7.6f}, {8.6f, 6.8f}, {4.4f, 8.4f}, {3.7f, 10.8f}, {0, 11.6f}}),
                         FabricBanded(FabricLapped(FabricLeather(PaintRgb(0xC8A860)), 0.7f),
                                      FabricDyedCloth(), BODY_CHIN + 9, 1));
    part.dress.Add(GarmentNeckGuard(1.6f, 0.3f, 70), Linen(FABRIC_PLEATED));
    return part;
}

}  // namespace

const Outfit OUTFIT_SMOCK = {"Smock", Feet, Legs, Hands, Chest, Head, {OUTFIT_CLOTH}, {true}};
