// A hunter's laced jerkin over a tunic, with bare arms, a hood thrown back, and boots with cuffs.
#include "Sandbox/Content/People/Dress/Fabrics.h"
#include "Sandbox/Content/People/Dress/Outfits.h"

namespace {

constexpr PaintColor TAN = PaintRgb(0x8C5830), DARK = PaintRgb(0x553624), CLOTH = PaintRgb(0x42733C),
                     TROUSERS = PaintRgb(0x57504A), LACE = PaintRgb(0xD0BA88);
constexpr float SLEEVE_END = -5;

Finish Jerkin() {
    // It is open in a V, down to where the laces hold it.
    const auto opening = [](const SurfacePoint& point) {
        const float half = 0.45f + 0.33f * std::max(FabricHeight(point) - 51.5f, 0.0f);
        return point.position.y > 0 ? half - point.position.x : -1;
    };
    const Finish yoked = FabricOver(
        FabricLapped(FabricLeather(TAN), 2.3f, 3), FabricLeather(TAN),
        [](const SurfacePoint& point) { return 51 + 0.2f * point.position.x - FabricHeight(point); });
    const Finish panels = FabricOver(yoked, FabricLeather(DARK), [](const SurfacePoint& point) {
        return std::abs(point.position.y) - 2.2f + 0.06f * (FabricHeight(point) - 50) +
               PaintStep(54, 57, FabricHeight(point)) * 9;
    });
    return FabricOver(FabricOver(FabricCloth(CLOTH), panels, opening), FinishPlain(LACE),
                      [](const SurfacePoint& point) {
                          const float zigzag =
                              std::abs(std::remainder(FabricHeight(point), 1.3f)) - 0.5f * point.position.x;
                          return 2 * std::max({std::abs(zigzag) - 0.12f, point.position.x - 1.25f,
                                               FabricHeight(point) - 54.2f, -point.position.y});
                      });
}

// It lies round the neck, and hangs in a point behind.
Mesh Hood(const Body& body) {
    const auto point = [&](Coord2f at) {
        const float degrees = 180 * at.x, behind = PaintStep(95, 180, degrees);
        const float drop = 1.2f + 2 * PaintStep(50, 0, degrees) + 6 * behind;
        const Coord2f roll = CurveAt<Coord2f>(
            {{0, 0.55f}, {0.35f, 1.2f + behind}, {0.7f, 1.3f + 0.8f * behind}, {1, 0.1f}}, at.y);
        return body.trunk.GetPoint({SEAM_NECK - drop * (1 - PaintStep(-0.3f, 0.8f, at.y)), roll.y}, degrees) +
               AXIS_UP * CurveValue({{0, 0.3f}, {0.5f, 0.9f}, {0.8f, 1.3f + 0.5f * behind}, {1, 0.4f}}, at.y);
    };
    return ShapeSurface({TRUNK_SIDES, 5}, point).OnBones({BONE_CHEST});
}

Part Chest(const Body& body) {
    const auto [trunk, sleeve] = body.MakeChest({{0, 0.3f}}, {{0, 0.25f}});
    const auto isCovered = [arm = body.arm](const Coord3f& at) { return arm.GetAlong(at) > SLEEVE_END; };
    Part part = {.bares = [=, arm = body.arm](const Coord3f& at) {
        return !isCovered(at) && arm.ToUpright(at).x > -3;
    }};
    part.dress.Add(trunk, Jerkin(), 1.3f)
        .Add(sleeve.Where(isCovered), FabricCloth(CLOTH, FABRIC_WRINKLES), 0.8f);
    part.dress.Add(
        body.OnArm(body.arm.Band({{SLEEVE_END - 0.8f, 0.4f}, {SLEEVE_END + 0.3f, 0.5f}}, ARM_SIDES)),
        FabricCloth(LACE), 0.7f);
    part.dress.Add(Hood(body),
                   FabricEdged(FabricLapped(FabricCloth(CLOTH, FABRIC_WRINKLES), 3.6f, -1),
                               FabricLeather(LACE), 0.5f, FABRIC_BOTTOM),
                   1.2f);

    const float size = body.arm.sections.Top().wide + 0.75f;
    Limb pad = {{{-3.4f, size, size, -size},
                 {0, size, size, -size},
                 {0.65f * size, 0.75f * size, 0.75f * size, -0.75f * size},
                 {size, 0, 0, 0}},
                body.arm.origin,
                body.arm.turn};
    part.dress.Add(
        pad.Wrap({{-3.2f, 0.35f}, {-0.8f, 0.1f}, {0.4f * size}, {0.8f * size}, {size}}, 6, {-10, 190})
            .OnBones({BONE_SHOULDER}),
        FabricRiveted(FabricStitched(FabricLapped(FabricLeather(TAN), 2.6f), 0.5f, FABRIC_BOTTOM), 1.3f));

    part.dress.Add(OutfitBelt(body, 2, 0.95f), FabricStitched(FabricLeather(DARK), 1.3f));
    part.dress.AddSingle(OutfitBoss(body, {SEAM_WAIST - 0.3f, 0.95f}, {1.35f, 1.35f}, 8),
                         FabricMetal(PAINT_BRASS));
    const Coord3f hip = body.trunk.GetPoint({41.2f, 0.8f}, 125);
    part.dress.AddSingle(
        ShapeBox({3.4f, 1.9f, 3.6f}, 0.55f).Turned(AXIS_UP, 2.4f).Moved(hip).OnBones({BONE_PELVIS}),
        FabricOver(FabricLeather(DARK), FabricLeather(TAN),
                   [](const SurfacePoint& point) { return 43 - FabricHeight(point); }),
        0.6f);
    return part;
}

Part Hands(const Body& body) {
    Part part = {.bares = [](const Coord3f&) { return true; }};
    part.dress.Add(
        body.arm.Band({{BODY_WRIST + 0.5f, 0.35f}, {SEAM_FOREARM, 0.35f}, {-14.6f, 0.5f}}, ARM_SIDES)
            .OnBones({BONE_FOREARM}),
        FabricStitched(
            FabricEdged(FabricLapped(FabricLeather(TAN), 1.6f, 1), FabricDyed(FabricLeather(DARK)), 1.4f),
            0.9f));
    return part;
}

Part Legs(const Body& body) {
    const Limb tunic = OutfitSkirt(body, 0.45f, 0.1f), flaps = OutfitSkirt(body, 0.75f, 0.16f);
    Part part;
    part.dress.Add(body.MakeLeg({{SEAM_CALF, 0.1f}, {BODY_KNEE, 0.35f}, {28, 0.4f}, {40, 0.1f}}),
                   FabricCloth(TROUSERS, FABRIC_WRINKLES), 0.9f);
    part.dress.Add(
        body.OnSkirt(tunic.Wrap({{31.5f}, {36.5f}, {40}, {43}, {SEAM_WAIST}}, TRUNK_SIDES, {3, 177})),
        FabricEmbroidered(
            FabricEdged(FabricCloth(CLOTH), FabricCloth(LACE), 0.4f, FABRIC_BOTTOM | FABRIC_START), LACE,
            1.5f, 0.7f));
    part.dress.Add(body.OnSkirt(flaps.Wrap({{33.4f, 0.45f}, {36.5f, 0.25f}, {40, 0.15f}, {43}, {SEAM_WAIST}},
                                           5, {25, 133})),
                   FabricRiveted(FabricStitched(FabricLeather(TAN), 0.55f, FABRIC_ALL), 1.4f));
    return part;
}

Part Feet(const Body& body) {
    const Finish strapped =
        FabricOver(FabricLeather(DARK), FabricLeather(TAN), [](const SurfacePoint& point) {
            const float height = FabricHeight(point) - 0.25f * point.position.y;
            return std::min({std::abs(height - 4.2f), std::abs(height - 6.4f), FabricHeight(point)}) - 0.5f;
        });
    Part part;
    part.dress.Add(body.MakeFoot({{0, 0.1f}, {6.5f, 0.35f}}), strapped);
    part.dress.Add(
        body.leg.Band({{12.6f, 0.85f, 0.3f}, {15.5f, 0.75f}, {17.6f, 0.85f, -0.4f}}, 10, LIMB_ROUND, 0.7f)
            .OnBones({BONE_CALF}),
        FabricDyed(FabricStitched(FabricLeather(TAN), 1.3f)));
    return part;
}

}  // namespace

const Outfit OUTFIT_LEATHER = {"Leather", Chest, Hands, Legs, Feet};
