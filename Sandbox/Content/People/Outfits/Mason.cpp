// The mason, like a wall: square shoulders, rows of bricks, and a helm like a tower.
#include "Sandbox/Content/People/Outfits/Outfits.h"

namespace {

Finish Plate(bool isGrand) { return FabricMetal(PaintRgb(isGrand ? 0x8E9BB0 : 0x727780)); }
Finish Trim(bool isGrand) { return FabricMetal(isGrand ? PAINT_GOLD : PaintRgb(0xA8A8A4)); }
Finish Rimmed(bool isGrand, float width = 1, uint32_t edges = FABRIC_RIMS) {
    return FabricEdged(Plate(isGrand), Trim(isGrand), width, edges);
}

void AddPauldron(CSheet& sheet, const Body& body, bool isGrand) {
    const float size = isGrand ? 1.18f : 1;
    const Limb block = {{{-2.6f, 4.1f, 4.1f, -4.1f, 0, 4},
                         {2.2f, 3.7f, 3.7f, -3.7f, 0, 4},
                         {3.3f, 2.8f, 2.8f, -2.8f, 0, 4},
                         {3.6f, 0, 0, 0}}};
    const Mesh shell =
        block.Wrap({{-1.4f, -0.6f}, {-1.4f, 0.25f}, {-0.2f}, {2.2f}, {3.3f}, {3.6f}}, 12, {-75, 285});
    sheet.Add(GarmentOnShoulder(body, shell.Smoothed(0.7f).Scaled(size).Moved(At(0.9f, 0, 0)), 0.3f),
              FabricRiveted(Rimmed(isGrand, 2, FABRIC_BOTTOM), 2.8f), 1.1f);
    sheet.Add(body.arm.Wrap({{-6.4f, 1.2f}, {-2.5f, 0.8f}}, 6, {-15, 195}).OnBones({BONE_SHOULDER, BONE_ARM}),
              FabricLapped(Rimmed(isGrand, 0.6f, FABRIC_BOTTOM), 2));
    if (!isGrand) return;
    for (const float y : {-2.7f, 0.0f, 2.7f})
        sheet.Add(GarmentOnShoulder(body, ShapeBox({1.3f, 1.7f, 3}).Moved(At(3.9f, y, 3)), 0.3f), Trim(true),
                  0.4f);
}

Part Breastplate(const Body& body) {
    Body armoured = body;
    armoured.trunk.relief = [flesh = body.trunk.relief, bust = body.BySex(0.7f, 1.9f)](Coord2f at) {
        const float steel =
            bust * LimbBump(at, {1, 53}, {4, 2.8f}) + 0.55f * LimbBump(at, {0, 52}, {1.2f, 6});
        return at.y > SEAM_WAIST && at.y < SEAM_NECK ? steel : flesh(at);
    };
    const Finish breast = FabricOver(
        FabricLapped(Plate(true), 1.7f), Plate(true),
        [](const SurfacePoint& point) { return 49.4f + 0.35f * point.position.x - FabricHeight(point); });
    const auto chevron = [](const SurfacePoint& point) {
        return 54.2f + 0.55f * point.position.x - FabricHeight(point);
    };
    const Finish chased =
        FabricOver(FabricOver(breast, FabricDyedEnamel(), chevron), Trim(true),
                   [=](const SurfacePoint& point) { return std::abs(chevron(point)) - 0.35f; });
    Part part;
    const auto [trunk, sleeve] = armoured.MakeChest({{SEAM_WAIST, 0.4f}, {53, 0.6f}}, {{0, 0.2f}});
    part.dress.Add(trunk, chased, 1.25f).Add(sleeve, FabricMail(), 0.8f);
    part.dress.AddSingle(GarmentBoss(armoured, {54.2f, 0.55f}, {1.2f, 1.6f}, 4), Trim(true));
    return part;
}

Part Chest(const Body& body, bool isGrand) {
    const Finish surcoat =
        FabricOver(FabricMail(), FabricBricked(FabricDyedLeather(0.9f), 1.9f), [](const SurfacePoint& point) {
            return std::max(1.6f - std::abs(point.position.y), FabricHeight(point) - 56.6f);
        });
    Part part = isGrand ? Breastplate(body) : GarmentTop(body, surcoat, FabricMail());
    part.dress.Add(GarmentCollar(body, 1.1f, 0.5f), Rimmed(isGrand, 0.55f, FABRIC_TOP));
    AddPauldron(part.dress, body, isGrand);
    const LimbRows couter = {{BODY_ELBOW - 1.7f, 0.35f}, {BODY_ELBOW, 1.0f}, {BODY_ELBOW + 1.7f, 0.4f}};
    part.dress.Add(body.arm.Band(couter, 5, {50, 290}, 0.3f).OnBones({BONE_ELBOW}), Rimmed(isGrand, 0.75f),
                   0.8f);
    part.dress.Add(GarmentBelt(body, 2.2f, 1.1f), FabricRiveted(FabricLeather(FABRIC_HIDE), 2.2f), 0.9f);
    part.dress.AddSingle(GarmentBoss(body, {SEAM_WAIST - 0.3f, 1.1f}, {1.7f, 1.6f}, 6), Trim(isGrand));
    return part;
}

Part Hands(const Body& body, bool isGrand) {
    const auto back = [arm = body.arm](const SurfacePoint& point) {
        return -arm.ToUpright(point.position).x - 0.1f;
    };
    Part part;
    part.dress.Add(body.MakeHand(0.1f),
                   FabricOver(FabricLeather(FABRIC_HIDE), FabricLapped(Plate(isGrand), 1.3f), back));
    part.dress.Add(GarmentCuff(body, -15.2f, isGrand ? 1.2f : 0.8f),
                   FabricEdged(FabricDyedEnamel(), Trim(isGrand), 1.3f));
    return part;
}

Part Legs(const Body& body, bool isGrand) {
    const Finish cuisses = FabricOver(FabricMail(), Plate(true), [](const SurfacePoint& point) {
        return std::max({-0.8f - point.position.y, 22 - FabricHeight(point), FabricHeight(point) - 35});
    });
    Part part;
    part.dress.Add(body.MakeLeg({{0, 0.25f}}),
                   isGrand ? cuisses : FabricQuilted(FabricCloth(PaintRgb(0x5C5448)), 2.6f), 0.85f);
    part.dress.Add(
        GarmentSkirt(body, {{{0, isGrand ? 31.0f : 34}}, 0.85f, isGrand ? 0.26f : 0.16f, {24, 156}, 5}),
        FabricEdged(FabricLapped(Plate(isGrand), 3.1f), Trim(isGrand), 0.65f, FABRIC_ALL & ~FABRIC_TOP));
    const Finish banner = FabricEdged(FabricDyedCloth(), Trim(isGrand), 0.5f, FABRIC_BOTTOM | FABRIC_END);
    for (const LimbArc arc : {LimbArc{0, 23}, {180, 157}})
        part.dress.Add(GarmentSkirt(body, {{{0, isGrand ? 25.0f : 30}}, 0.65f, 0.03f, arc, 2}),
                       isGrand ? FabricEmbroidered(banner, PAINT_GOLD, 2.4f, 1.3f) : banner, 1.15f);
    const LimbRows poleyn = {
        {BODY_KNEE - 2.2f, 0.5f, 0.9f}, {BODY_KNEE, 1.15f}, {BODY_KNEE + 2.6f, 0.6f, -1.1f}};
    part.dress.Add(body.leg.Band(poleyn, 6, {-95, 95}).OnBones({BONE_KNEE}), Rimmed(isGrand, 0.9f));
    return part;
}

Part Feet(const Body& body, bool isGrand) {
    Part part =
        GarmentShoe(body, isGrand ? FabricLapped(Plate(true), 1.9f) : FabricLeather(FABRIC_HIDE), 0.25f);
    const LimbRows greave = {
        {4.4f, 0.6f}, {6.5f, 0.6f}, {10, 0.6f}, {SEAM_CALF, 0.55f}, {18.2f, 0.75f, -0.9f}};
    part.dress.Add(body.leg.Wrap(greave, 10).OnBones({BONE_CALF}),
                   FabricBanded(Rimmed(isGrand, 0.7f), FabricDyedLeather(0.8f), 14.6f, 1.2f));
    return part;
}

Part Head(const Body&, bool isGrand) {
    Part part;
    if (!isGrand) {
        part.dress.Add(GarmentHeadband(7.7f, 1.2f), FabricRiveted(Plate(false), 1.65f));
        part.dress.AddSingle(ShapeExtrude({{-0.6f, 0}, {0.6f, 0}, {1, 2.1f}, {-1, 2.1f}}, 0.7f, 0.2f)
                                 .Moved(HeadAt(0, 4.8f, 6.7f))
                                 .OnBones({BONE_HEAD}),
                             FabricDyedEnamel());
        return part;
    }
    part.dress.Add(GarmentDome(), Rimmed(true, 1.9f, FABRIC_BOTTOM));
    part.dress.Add(GarmentNeckGuard(0.2f, 0.5f, 42),
                   FabricRiveted(Rimmed(true, 0.6f, FABRIC_BOTTOM | FABRIC_START), 1.3f));
    part.dress.AddSingle(GarmentHat({{3.6f, 8.6f}, {3.7f, 10.6f}, {4.3f, 11.2f}, {4.3f, 12}, {0, 11.6f}}, 12),
                         FabricBricked(FabricDyedLeather(1.3f), 1.3f));
    const Mesh merlons = ShapeBox({2.1f, 0.8f, 1.6f}).Moved(At(0, 3.85f, 11.8f)).Around(AXIS_UP, 6);
    part.dress.AddSingle(merlons.Scaled({1, 1.1f, 1}).Moved(HeadAt(0, -0.2f, 0)).OnBones({BONE_HEAD}),
                         Trim(true), 0.4f);
    part.dress.AddSingle(
        GarmentBlade(HeadAt(0, 4.9f, 8), HeadAt(0, 5.2f, 3.4f), 0.6f, AXIS_X).OnBones({BONE_HEAD}),
        Trim(true));
    return part;
}

}  // namespace

const Outfit OUTFIT_MASON = {"Mason", Feet, Legs, Hands, Chest, Head, {OUTFIT_MAIL, OUTFIT_METAL}};
