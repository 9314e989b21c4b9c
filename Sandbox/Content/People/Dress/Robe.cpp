// A scholar's robe to the ground, with bell sleeves, a sash, and a mantle with a high collar.
#include "Sandbox/Content/People/Dress/Fabrics.h"
#include "Sandbox/Content/People/Dress/Outfits.h"

namespace {

constexpr PaintColor CLOTH = PaintRgb(0x3A56A8), MANTLE = PaintRgb(0x2A3068), LINING = PaintRgb(0xCDBE9E),
                     SASH = PaintRgb(0xB8442E), THREAD = PaintRgb(0xF0C454);

Finish Braid() { return FabricLeather(THREAD); }

// The robe is open in front, by so much to each side, over a pale gown.
Finish Opened(Finish robe, Outline halfWidths) {
    const auto beside = [=](const SurfacePoint& point) {
        return point.position.y > 0 ? point.position.x - CurveValue(halfWidths, FabricHeight(point))
                                    : INFINITY;
    };
    return FabricOver(FabricOver(robe, FabricUndyed(FabricCloth(LINING, FABRIC_PLEATED)), beside), Braid(),
                      [=](const SurfacePoint& point) { return std::abs(beside(point)) - 0.38f; });
}

// It lies on the shoulders, and sweeps up to a point beyond each.
Mesh Mantle(const Body& body) {
    const auto point = [&](Coord2f at) {
        const float degrees = PaintMix(14, 180, at.x), side = PaintStep(50, 0, std::abs(degrees - 92));
        const Coord3f neck = body.trunk.GetPoint({SEAM_NECK, 0.3f}, degrees) + AXIS_UP * 0.3f;
        const float hem = CurveValue({{14, 54.6f}, {60, 55.6f}, {125, 55}, {180, 51.5f}}, degrees);
        const Coord3f onTrunk =
            body.trunk.GetPoint({PaintMix(hem, SEAM_NECK, at.y), 0.75f}, degrees) + AXIS_UP * (0.5f * at.y);
        const Coord3f tip = body.arm.origin + At(body.BySex(4.6f, 3.8f), 4 * std::cos(degrees * TURN_DEGREE),
                                                 body.BySex(3.4f, 2.7f));
        return PaintMix(onTrunk, PaintMix(tip, neck, at.y), side);
    };
    return ShapeSurface({12, 3}, point).Changed([&](MeshVertex& vertex) {
        vertex.bones = vertex.position.x > body.arm.origin.x ? MeshBones{BONE_CHEST, BONE_SHOULDER}
                                                             : MeshBones{BONE_CHEST};
    });
}

Part Chest(const Body& body) {
    const auto [trunk, sleeve] = body.MakeChest({{0, 0.3f}}, {{BODY_ELBOW, 0.45f}, {-3, 0.3f}});
    Part part;
    part.dress.Add(trunk, Opened(FabricCloth(CLOTH), {{SEAM_WAIST, 0.7f}, {SEAM_NECK, 2.4f}}), 1.1f);
    part.dress.Add(sleeve, FabricCloth(CLOTH, FABRIC_WRINKLES), 0.8f);
    const Mesh bell =
        body.arm.Wrap({{-19.2f, 2.2f, -0.9f}, {-16, 1.15f, -0.3f}, {BODY_ELBOW - 1.3f, 0.45f}}, ARM_SIDES);
    part.dress.Add(
        bell.OnBones({BONE_FOREARM}),
        FabricEmbroidered(FabricEdged(FabricCloth(CLOTH), Braid(), 0.6f, FABRIC_BOTTOM), THREAD, 2, 0.95f),
        0.9f);
    part.dress.Add(Mantle(body),
                   FabricEdged(FabricCloth(MANTLE), Braid(), 0.75f, FABRIC_BOTTOM | FABRIC_START), 1.1f);
    part.dress.Add(OutfitCollar(body, 3, 1.9f, 38),
                   FabricEdged(FabricCloth(MANTLE), Braid(), 0.5f, FABRIC_TOP | FABRIC_START));
    part.dress.Add(
        OutfitBelt(body, 3.2f, 0.85f),
        FabricEdged(FabricLapped(FabricUndyed(FabricCloth(SASH, FABRIC_WRINKLES)), 1.7f, 1), Braid(), 1.15f));
    part.dress.AddSingle(OutfitBoss(body, {SEAM_WAIST - 0.3f, 0.85f}, {1.5f, 1.9f}, 4),
                         FabricMetal(PAINT_GOLD));
    part.dress.AddSingle(OutfitBoss(body, {56, 0.5f}, {0.9f, 1.1f}, 6), FinishGem(PaintRgb(0x38C8C0)));
    return part;
}

Part Hands(const Body& body) {
    Part part = {.bares = [](const Coord3f&) { return true; }};
    part.dress.Add(
        body.arm.Band({{BODY_WRIST + 0.3f, 0.2f}, {SEAM_FOREARM + 0.5f, 0.2f}}, ARM_SIDES, LIMB_ROUND, 0.25f)
            .OnBones({BONE_FOREARM}),
        FabricEdged(FabricLapped(FabricCloth(LINING), 1, 1), Braid(), 0.8f, FABRIC_BOTTOM));
    return part;
}

Part Legs(const Body& body) {
    constexpr uint32_t SIDES = 14;
    const Limb skirt = OutfitSkirt(body, 0.4f, 0.085f);
    const float heights[] = {4.5f, 12, BODY_KNEE, 29, 36.5f, 40, 43, SEAM_WAIST};
    const Mesh pleated = ShapeGrid({SIDES, std::size(heights) - 1}, [&](uint32_t side, uint32_t row) {
        const float pleat = (side % 2 ? 0.6f : -0.2f) * PaintStep(42, 5, heights[row]);
        return MeshVertex{skirt.GetPoint({heights[row], pleat}, LIMB_HALF.to * float(side) / SIDES)};
    });
    const Finish hemmed =
        FabricEmbroidered(FabricEdged(FabricEdged(FabricCloth(CLOTH), FabricCloth(MANTLE), 5, FABRIC_BOTTOM),
                                      Braid(), 0.8f, FABRIC_BOTTOM),
                          THREAD, 2.9f, 1.5f);
    // A thigh would come through the skirt in a long stride, so the legs are there only at their seams.
    const auto isAtSeam = [](const Coord3f& middle) {
        return -middle.z < SEAM_CALF + 2.5f || -middle.z > 43;
    };
    Part part;
    part.dress.Add(body.MakeLeg({{0, -1.5f}}).Where(isAtSeam), FabricCloth(MANTLE), 0.4f);
    part.dress.Add(body.OnSkirt(pleated.Smoothed()), Opened(hemmed, {{3, 4.2f}, {SEAM_WAIST, 0.7f}}));
    return part;
}

Part Feet(const Body& body) {
    const Finish shoe = FabricOver(
        FabricLapped(FabricCloth(LINING), 1.5f, 1), FabricLeather(PaintRgb(0x6A3A28)),
        [](const SurfacePoint& point) { return FabricHeight(point) - 3.6f + 0.25f * point.position.y; });
    Part part;
    part.dress.Add(body.MakeFoot(), shoe);
    return part;
}

}  // namespace

const Outfit OUTFIT_ROBE = {"Robe", Chest, Hands, Legs, Feet};
