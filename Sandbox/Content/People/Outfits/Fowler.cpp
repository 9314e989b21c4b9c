// The fowler: a laced jerkin over a tunic, and a quiver. The grand outfit has a mantle of feathers, and a
// hood with a beak.
#include "Sandbox/Content/People/Outfits/Outfits.h"

namespace {

Finish Feather(const PaintColor& tip) {
    return FabricEdged(FabricStriped(FabricDyedLeather(0.9f), FabricDyedLeather(0.7f), 1.2f),
                       FabricLeather(tip), 2, FABRIC_TOP);
}

Finish Jerkin() {
    // Open in a V down to the laces.
    const auto opening = [](const SurfacePoint& point) {
        const float half = 0.45f + 0.33f * std::max(FabricHeight(point) - 51.5f, 0.0f);
        return point.position.y > 0 ? half - point.position.x : -1;
    };
    const Finish yoked = FabricOver(
        FabricLapped(FabricLeather(FABRIC_TAN), 2.3f, 3), FabricLeather(FABRIC_TAN),
        [](const SurfacePoint& point) { return 51 + 0.2f * point.position.x - FabricHeight(point); });
    const Finish panels = FabricOver(yoked, FabricLeather(FABRIC_HIDE), [](const SurfacePoint& point) {
        return std::abs(point.position.y) - 2.2f + 0.06f * (FabricHeight(point) - 50) +
               PaintStep(54, 57, FabricHeight(point)) * 9;
    });
    return FabricOver(FabricOver(FabricDyedCloth(0.85f), panels, opening), FinishPlain(FABRIC_LINEN),
                      [](const SurfacePoint& point) {
                          const float zigzag =
                              std::abs(std::remainder(FabricHeight(point), 1.3f)) - 0.5f * point.position.x;
                          return 2 * std::max({std::abs(zigzag) - 0.12f, point.position.x - 1.25f,
                                               FabricHeight(point) - 54.2f, -point.position.y});
                      });
}

// Lies around the neck, and ends in a point at the back.
Mesh Cowl(const Body& body) {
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

void AddQuiver(CSheet& sheet, const Body& body) {
    const Coord3f foot = GarmentGetBack(body, -3.6f, 43, 1.2f), mouth = GarmentGetBack(body, 5.2f, 60, 2.8f);
    const Coord3f along = MathNormalize(mouth - foot);
    sheet.AddSingle(
        ShapeLoft({{foot, 1.3f}, {mouth, 1.9f}}).OnBones({BONE_CHEST}),
        FabricEdged(FabricLapped(FabricLeather(FABRIC_TAN), 3, 1), FabricLeather(FABRIC_HIDE), 1.6f), 0.6f);
    Mesh arrows;
    for (const Coord3f spread : {At(-1.1f, 0, 0.8f), At(1.1f, 0.3f, -0.6f), At(0, -1, 0.8f)})
        arrows += GarmentBlade(mouth + spread * 0.5f - along, mouth + spread * 1.9f + along * 7.5f, 0.85f,
                               AXIS_X, 0.78f);
    sheet.AddSingle(arrows.OnBones({BONE_CHEST}),
                    FabricEdged(FabricLeather(FABRIC_TAN), FabricLeather(FABRIC_LINEN), 4, FABRIC_TOP), 0.5f);
}

void AddPlumage(CSheet& sheet, const Body& body) {
    sheet.Add(GarmentCapelet(body, 54.5f, 0.35f, 24, 2.6f), FabricScaled(FabricDyedLeather(0.8f), 2));
    Mesh feathers;
    for (const auto [y, rise] :
         {Coord2f{2.4f, -0.35f}, {0.8f, 0.1f}, {-0.9f, 0.5f}, {-2.4f, 0.15f}, {-3.4f, -0.4f}})
        feathers +=
            GarmentBlade(At(0, 0.6f * y, 3), At(9.5f * std::cos(rise), 1.7f * y, 3 + 9.5f * std::sin(rise)),
                         1.5f, At(0, 0.7f, 1), 0.55f);
    sheet.Add(GarmentOnShoulder(body, feathers, 0), Feather(FABRIC_LINEN), 0.6f);
}

Part Chest(const Body& body, bool isGrand) {
    Part part = GarmentTop(
        body, Jerkin(),
        isGrand ? FabricQuilted(FabricLeather(FABRIC_HIDE), 2) : FabricDyedCloth(0.85f, FABRIC_WRINKLES),
        isGrand ? SLEEVE_LONG : SLEEVE_SHORT);
    if (isGrand) {
        AddPlumage(part.dress, body);
    } else {
        part.dress.Add(GarmentArmBand(body, SLEEVE_SHORT - 0.2f, 1.1f, 0.45f), FabricCloth(FABRIC_LINEN),
                       0.7f);
        part.dress.Add(Cowl(body),
                       FabricEdged(FabricLapped(FabricDyedCloth(0.85f, FABRIC_WRINKLES), 3.6f, -1),
                                   FabricLeather(FABRIC_LINEN), 0.5f, FABRIC_BOTTOM),
                       1.2f);
        part.dress.Add(
            GarmentOnShoulder(body, ShapeLathe({{3.6f, -0.6f}, {3.1f, 1.4f}, {1.8f, 2.9f}, {0, 3.4f}}, 10),
                              0.65f),
            FabricRiveted(FabricStitched(FabricLeather(FABRIC_TAN), 0.5f, FABRIC_BOTTOM), 1.3f));
    }
    part.dress.Add(GarmentBelt(body, 2, 0.95f), FabricStitched(FabricLeather(FABRIC_HIDE), 1.3f));
    part.dress.AddSingle(GarmentBoss(body, {SEAM_WAIST - 0.3f, 0.95f}, {1.35f, 1.35f}, 8),
                         FabricMetal(PAINT_BRASS));
    AddQuiver(part.dress, body);
    return part;
}

Part Hands(const Body& body, bool isGrand) {
    Part part = isGrand ? Part() : GarmentOverSkin();
    if (isGrand) part.dress.Add(body.MakeHand(0.05f), FabricLeather(FABRIC_HIDE));
    part.dress.Add(GarmentCuff(body, -14.6f, 0.5f),
                   FabricStitched(FabricEdged(FabricLapped(FabricLeather(FABRIC_TAN), 1.6f, 1),
                                              FabricDyedLeather(0.6f), 1.4f),
                                  0.9f));
    return part;
}

Part Legs(const Body& body, bool isGrand) {
    const Finish tunic =
        FabricEdged(FabricDyedCloth(0.85f), FabricCloth(FABRIC_LINEN), 0.4f, FABRIC_BOTTOM | FABRIC_START);
    Part part;
    part.dress.Add(body.MakeLeg({{SEAM_CALF, 0.1f}, {BODY_KNEE, 0.35f}, {28, 0.4f}, {40, 0.1f}}),
                   FabricCloth(PaintRgb(0x57504A), FABRIC_WRINKLES), 0.9f);
    if (isGrand)
        part.dress.Add(GarmentSkirt(body, {{{0, 33}, {180, 23}}, 0.5f, 0.15f, {8, 180}, 12, 0.3f, 3.5f}),
                       FabricEdged(FabricScaled(FabricDyedLeather(0.8f), 2.4f), FabricLeather(FABRIC_LINEN),
                                   1.6f, FABRIC_BOTTOM));
    else
        part.dress.Add(GarmentSkirt(body, {{{0, 31.5f}}, 0.45f, 0.1f, {3, 177}}),
                       FabricEmbroidered(tunic, FABRIC_LINEN, 1.5f, 0.7f));
    part.dress.Add(GarmentSkirt(body, {{{0, 33.4f}}, 1, 0.2f, {25, 133}, 5}),
                   FabricRiveted(FabricStitched(FabricLeather(FABRIC_TAN), 0.55f, FABRIC_ALL), 1.4f));
    return part;
}

Part Feet(const Body& body, bool isGrand) {
    const Finish strapped =
        FabricOver(FabricLeather(FABRIC_HIDE), FabricLeather(FABRIC_TAN), [](const SurfacePoint& point) {
            const float height = FabricHeight(point) - 0.25f * point.position.y;
            return std::min(std::abs(height - 4.2f), std::abs(height - 6.4f)) - 0.5f;
        });
    Part part = GarmentShoe(body, strapped);
    part.dress.Add(GarmentShaft(body, 12.6f, 17.6f, 0.8f),
                   isGrand ? FabricScaled(FabricDyedLeather(0.8f), 1.7f)
                           : FabricStitched(FabricDyedLeather(0.6f), 1.3f));
    return part;
}

Part Head(const Body&, bool isGrand) {
    Part part;
    if (!isGrand) {
        part.dress.Add(GarmentHeadband(7.8f, 0.8f), FabricLeather(FABRIC_HIDE));
        for (const float i : {0.0f, 1.0f})
            part.dress.AddSingle(
                GarmentBlade(HeadAt(-4.5f, 0, 7.2f), HeadAt(-6 - i, -3 - 3 * i, 15.5f - 3 * i), 1,
                             At(1, 0.6f, 0), 0.6f)
                    .OnBones({BONE_HEAD}),
                Feather(FABRIC_LINEN));
        return part;
    }
    const Finish eyed = FabricOver(
        FabricEdged(FabricScaled(FabricDyedLeather(0.8f), 1.7f), FabricLeather(FABRIC_LINEN), 0.9f,
                    FABRIC_BOTTOM),
        FabricMetal(PAINT_GOLD), [](const SurfacePoint& point) {
            const Coord3f& at = point.position;
            return std::abs(MathLength(Coord3f{std::abs(at.x), at.y, at.z} - HeadAt(2.7f, 3, 9)) - 0.75f) -
                   0.3f;
        });
    part.dress.AddSingle(GarmentHood(HeadAt(0, -10.5f, 11)), eyed);
    part.dress.AddSingle(
        ShapeLoft(
            {{HeadAt(0, 3, 9), {2, 1.4f}}, {HeadAt(0, 6.2f, 8.7f), {1.2f, 0.9f}}, {HeadAt(0, 8.4f, 6.6f), 0}},
            {.section = OutlineCircle(6), .steps = 2})
            .OnBones({BONE_HEAD}),
        FabricMetal(PAINT_BRASS));
    return part;
}

}  // namespace

const Outfit OUTFIT_FOWLER = {"Fowler", Feet, Legs, Hands, Chest, Head, {OUTFIT_PADDED, OUTFIT_PADDED}};
