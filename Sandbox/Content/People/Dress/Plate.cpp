// Steel over mail, with great shoulders and a cloth that hangs from the belt.
#include "Sandbox/Content/People/Dress/Fabrics.h"
#include "Sandbox/Content/People/Dress/Outfits.h"

namespace {

constexpr PaintColor STEEL = PaintRgb(0x8E9BB0), CLOTH = PaintRgb(0xA8262C), STRAP = PaintRgb(0x5C3A24);

Finish Steel() { return FabricMetal(STEEL); }
Finish Gold() { return FabricMetal(PAINT_GOLD); }
Finish Gilded(float width = 1, uint32_t edges = FABRIC_RIMS) {
    return FabricEdged(Steel(), Gold(), width, edges);
}

// A dome over the shoulder, and a lame below it.
void AddPauldron(CSheet& sheet, const Body& body) {
    const float size = body.BySex(1, 0.74f);
    Limb dome = {.origin = body.arm.Place(At(0.5f, 0, 0.2f)), .turn = TurnAbout(AXIS_FORWARD, 0.75f)};
    for (const auto [along, radius] :
         {Coord2f{-5.5f, 3.7f}, {-2.2f, 4.7f}, {0, 4.5f}, {2.2f, 3.5f}, {3.5f, 1.9f}, {4, 0}})
        dome.sections.Add({along * size, radius * size, radius * size, -radius * size});
    const LimbArc outside = {-35, 215};
    sheet.Add(dome.Wrap({{-2.3f * size, -0.3f},
                         {-2.4f * size, 0.45f},
                         {-1.2f * size},
                         {0.6f * size},
                         {2.2f * size},
                         {3.5f * size},
                         {4 * size}},
                        8, outside)
                  .OnBones({BONE_SHOULDER}),
              FabricRiveted(Gilded(1.8f, FABRIC_BOTTOM), 2.6f), 1.2f);
    sheet.Add(dome.Wrap({{-5.2f * size, 0.3f}, {-2 * size, -0.7f}}, 6, {-15, 195})
                  .OnBones({BONE_SHOULDER, BONE_ARM}),
              Gilded(0.6f, FABRIC_BOTTOM));
}

Part Chest(const Body& body) {
    Body armoured = body;
    armoured.trunk.relief = [flesh = body.trunk.relief, bust = body.BySex(0.7f, 1.9f)](Coord2f at) {
        const float steel =
            bust * LimbBump(at, {1, 53}, {4, 2.8f}) + 0.55f * LimbBump(at, {0, 52}, {1.2f, 6});
        return at.y > SEAM_WAIST && at.y < SEAM_NECK ? steel : flesh(at);
    };
    const Finish breast = FabricOver(FabricLapped(Steel(), 1.7f), Steel(), [](const SurfacePoint& point) {
        return 49.4f + 0.35f * point.position.x - FabricHeight(point);
    });
    const Finish chased = FabricOver(breast, Gold(), [](const SurfacePoint& point) {
        return std::abs(FabricHeight(point) - 54.2f - 0.55f * point.position.x) - 0.35f;
    });

    Part part;
    const auto [trunk, sleeve] = armoured.MakeChest({{SEAM_WAIST, 0.4f}, {53, 0.6f}}, {{0, 0.2f}});
    part.dress.Add(trunk, chased, 1.25f).Add(sleeve, FabricMail(), 0.8f);
    part.dress.Add(OutfitCollar(body, 1.1f, 0.5f), Gilded(0.55f, FABRIC_TOP));
    AddPauldron(part.dress, body);
    part.dress.Add(body.arm
                       .Band({{BODY_ELBOW - 1.7f, 0.35f}, {BODY_ELBOW, 1.0f}, {BODY_ELBOW + 1.7f, 0.4f}}, 5,
                             {50, 290}, 0.3f)
                       .OnBones({BONE_ELBOW}),
                   Gilded(0.75f), 0.8f);
    part.dress.Add(OutfitBelt(body, 2.2f, 1.1f), FabricRiveted(FabricLeather(STRAP), 2.2f), 0.9f);
    part.dress.AddSingle(OutfitBoss(body, {SEAM_WAIST - 0.3f, 1.1f}, {1.7f, 1.6f}, 6), Gold());
    part.dress.AddSingle(OutfitBoss(armoured, {54.2f, 0.55f}, {1.1f, 1.5f}, 4), FinishGem(CLOTH));
    return part;
}

Part Hands(const Body& body) {
    Part part;
    part.dress.Add(body.MakeHand(0.1f), FabricOver(FabricLeather(STRAP), FabricLapped(Steel(), 1.3f),
                                                   [arm = body.arm](const SurfacePoint& point) {
                                                       return -arm.ToUpright(point.position).x - 0.1f;
                                                   }));
    part.dress.Add(
        body.arm.Band({{BODY_WRIST + 0.3f, 0.4f}, {-18, 0.45f}, {-15.2f, 0.85f}}, 8).OnBones({BONE_FOREARM}),
        Gilded());
    return part;
}

Part Legs(const Body& body) {
    const Limb hips = OutfitSkirt(body, 0.75f, 0.16f), under = OutfitSkirt(body, 0.5f, 0.02f);
    const Finish thighs = FabricOver(FabricMail(), Steel(), [](const SurfacePoint& point) {
        return std::max({-0.8f - point.position.y, 22 - FabricHeight(point), FabricHeight(point) - 35});
    });
    const Finish banner = FabricEmbroidered(
        FabricEdged(FabricCloth(CLOTH), Gold(), 0.5f, FABRIC_BOTTOM | FABRIC_END), PAINT_GOLD, 2.4f, 1.3f);
    Part part;
    part.dress.Add(body.MakeLeg({{0, 0.25f}}), thighs, 0.85f);
    part.dress.Add(
        body.OnSkirt(hips.Wrap({{33.2f, 0.1f}, {36.5f}, {40}, {43}, {SEAM_WAIST}}, 5, {24, 156})),
        FabricEdged(FabricLapped(Steel(), 3.1f), Gold(), 0.65f, FABRIC_BOTTOM | FABRIC_START | FABRIC_END));
    for (const LimbArc arc : {LimbArc{0, 21}, {180, 157}}) {
        const Mesh cloth =
            under.Wrap({{24, 0.3f}, {30, 0.3f}, {36.5f, 0.1f}, {40}, {43}, {SEAM_WAIST}}, 2, arc);
        part.dress.Add(body.OnSkirt(arc.from < arc.to ? cloth : cloth.InsideOut()), banner, 1.15f);
    }
    part.dress.Add(
        body.leg
            .Band({{BODY_KNEE - 2.2f, 0.5f, 0.9f}, {BODY_KNEE, 1.15f}, {BODY_KNEE + 2.6f, 0.6f, -1.1f}}, 6,
                  {-95, 95})
            .OnBones({BONE_KNEE}),
        Gilded(0.9f));
    return part;
}

Part Feet(const Body& body) {
    const Finish sabaton = FabricOver(FabricLeather(STRAP), FabricLapped(Steel(), 1.9f),
                                      [](const SurfacePoint& point) { return 0.55f - FabricHeight(point); });
    Part part;
    part.dress.Add(body.MakeFoot({{0, 0.2f}}), sabaton, 0.85f);
    part.dress.Add(
        body.leg
            .Wrap({{4.4f, 0.55f}, {6.5f, 0.55f}, {10, 0.55f}, {SEAM_CALF, 0.55f}, {18.2f, 0.75f, -0.9f}}, 10)
            .OnBones({BONE_CALF}),
        Gilded(0.7f));
    return part;
}

}  // namespace

const Outfit OUTFIT_PLATE = {"Plate", Chest, Hands, Legs, Feet};
