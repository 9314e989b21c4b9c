// The kilnwright: bare arms, big mitts and a leather apron, and on the back a small kiln with two flues.
#include "Sandbox/Content/People/Outfits/Outfits.h"

namespace {

constexpr PaintColor CLAY = PaintRgb(0xA85C38), IRON = PaintRgb(0x55555C);

Finish Iron(bool isGrand) { return FabricMetal(isGrand ? PaintRgb(0x8C7C70) : IRON); }
Finish Apron(bool isGrand) {
    return isGrand ? FabricScaled(FabricDyedEnamel(), 1.9f) : FabricLeather(FABRIC_HIDE);
}
Finish Brick(bool isGrand) { return FabricBricked(FabricLeather(isGrand ? PaintRgb(0x4C4448) : CLAY), 1.3f); }

void AddKiln(CSheet& sheet, const Body& body, bool isGrand) {
    const Coord3f foot = GarmentGetBack(body, 0, 46.5f, 2.6f);
    const Finish stoked = FabricOver(Brick(isGrand), FabricGlow(), [=](const SurfacePoint& point) {
        const float height = FabricHeight(point) - 50;
        return std::max({std::hypot(point.position.x, std::max(height, 0.0f)) - 1.7f, -1.4f - height,
                         point.position.y - foot.y});
    });
    const Mesh pot = ShapeLathe({{0, 0}, {3.6f, 0.2f}, {4.3f, 3}, {4, 6.5f}, {2.4f, 9.2f}, {0, 10}}, 10);
    sheet.AddSingle(pot.Scaled({1.15f, 0.8f, 1}).Moved(foot).OnBones({BONE_CHEST}),
                    FabricBanded(stoked, Iron(isGrand), 53.4f, 0.9f), 0.8f);

    const float height = isGrand ? 21 : 17;
    const Mesh flue = ShapeLathe(
        {{1.5f, 0}, {1.25f, height - 2.6f}, {2, height - 2}, {2, height}, {1.3f, height}, {0, height - 0.5f}},
        8);
    const auto place = [&](const Mesh& mesh) {
        return mesh.Turned(AXIS_FORWARD, -0.36f).Moved(foot + At(3.2f, 0, 6)).OnBones({BONE_CHEST});
    };
    sheet.Add(place(flue),
              FabricEdged(FabricEdged(Brick(isGrand), Iron(isGrand), 5, FABRIC_TOP), FabricGlow(), 1.4f,
                          FABRIC_TOP),
              0.8f);
    if (!isGrand) return;
    for (const auto [x, tall] : {Coord2f{0, 5}, {0.9f, 3}, {-0.9f, 3.4f}})
        sheet.Add(place(GarmentBlade(At(x / 2, 0, height - 0.6f), At(1.4f * x, x, height + tall), 1.1f,
                                     At(1, 0.8f * x, 0), 0.3f)),
                  FabricGlow(), 0.4f);
}

Part Chest(const Body& body, bool isGrand) {
    const Finish shirt = isGrand ? FabricCloth(FABRIC_SOOT) : FabricDyedCloth();
    const Finish strapped =
        FabricOver(shirt, FabricLeather(FABRIC_TAN), [x = body.BySex(3.6f, 2.8f)](const SurfacePoint& point) {
            return std::abs(point.position.x - x) - 0.6f;
        });
    const auto bib = [half = body.BySex(4.5f, 3.7f)](const SurfacePoint& point) {
        return std::max({point.position.x - half, FabricHeight(point) - 55.6f, -point.position.y});
    };
    Part part = GarmentTop(body,
                           FabricOver(FabricOver(strapped, Iron(isGrand), bib), Apron(isGrand),
                                      [=](const SurfacePoint& point) { return bib(point) + 0.45f; }),
                           shirt, SLEEVE_CAP);
    part.dress.Add(GarmentArmBand(body, SLEEVE_CAP - 0.2f, 1.2f, 0.5f), FabricLeather(FABRIC_TAN), 0.6f);
    part.dress.Add(GarmentBelt(body, 3, 1.1f),
                   FabricRiveted(FabricStitched(FabricLeather(FABRIC_TAN), 1.5f), 2.6f), 0.9f);
    part.dress.AddSingle(GarmentBoss(body, {SEAM_WAIST - 0.3f, 1.1f}, {2, 2}, 8),
                         FabricEdged(FabricGlow(), Iron(isGrand), 1.1f, FABRIC_BOTTOM));
    if (isGrand)
        part.dress.Add(GarmentOnShoulder(
                           body, ShapeLathe({{4.4f, -1.4f}, {3.6f, 1.2f}, {1.9f, 3}, {0, 3.6f}}, 10), 0.6f),
                       FabricEdged(Apron(true), Iron(true), 0.7f, FABRIC_BOTTOM));
    AddKiln(part.dress, body, isGrand);
    return part;
}

Part Hands(const Body& body, bool isGrand) {
    Part part;
    part.dress.Add(body.MakeHand(0.4f), FabricLeather(isGrand ? FABRIC_SOOT : FABRIC_TAN));
    part.dress.Add(GarmentCuff(body, -13.6f, 1.7f, 0.8f),
                   FabricEdged(isGrand ? Apron(true) : FabricQuilted(FabricDyedLeather(0.8f), 1.8f),
                               Iron(isGrand), 1.3f));
    return part;
}

Part Legs(const Body& body, bool isGrand) {
    const Finish edged = FabricEdged(Apron(isGrand), isGrand ? Iron(true) : FabricDyedLeather(0.8f), 0.9f,
                                     FABRIC_BOTTOM | FABRIC_END);
    Part part;
    part.dress.Add(body.MakeLeg({{SEAM_CALF, 0.3f}, {18, 0.9f}, {28, 0.5f}, {40, 0.1f}}),
                   FabricCloth(PaintRgb(isGrand ? 0x3C3434 : 0x6C6458), FABRIC_WRINKLES), 0.8f);
    part.dress.Add(
        GarmentSkirt(body, {{{0, 23}, {50, 24}, {78, 28}}, 1.2f, 0.08f, {0, 78}, 5}),
        isGrand ? edged : FabricRiveted(FabricStitched(edged, 1.4f, FABRIC_BOTTOM | FABRIC_END), 2.4f), 1.1f);
    if (isGrand) part.dress.Add(GarmentSkirt(body, {{{0, 33}}, 0.9f, 0.25f, {180, 84}, 5}), edged);
    return part;
}

Part Feet(const Body& body, bool isGrand) {
    Part part = GarmentShoe(body,
                            FabricOver(FabricLeather(FABRIC_SOOT), Iron(isGrand),
                                       [](const SurfacePoint& point) { return 4.2f - point.position.y; }),
                            0.45f);
    part.dress.Add(GarmentShaft(body, 9, 15, 0.8f, 0.3f),
                   FabricEdged(isGrand ? Apron(true) : FabricQuilted(FabricDyedLeather(0.8f), 1.8f),
                               Iron(isGrand), 1.3f));
    return part;
}

Part Head(const Body&, bool isGrand) {
    Part part;
    if (!isGrand) {
        part.dress.Add(GarmentHeadband(7.8f, 1.6f),
                       FabricLapped(FabricDyedCloth(0.9f, FABRIC_WRINKLES), 0.9f, 2));
        return part;
    }
    part.dress.Add(GarmentDome(0.1f), FabricEdged(Apron(true), Iron(true), 1.9f, FABRIC_BOTTOM));
    part.dress.Add(GarmentNeckGuard(-0.2f, 1.5f, 62),
                   FabricEdged(FabricLapped(FabricLeather(FABRIC_SOOT), 1.7f), Iron(true), 0.6f,
                               FABRIC_BOTTOM | FABRIC_START));
    // The visor is raised, and still glowing.
    const Finish grille = FabricEdged(FabricStriped(FabricGlow(), FabricMetal(IRON), 0.9f), Iron(true), 0.6f,
                                      FABRIC_RIMS | FABRIC_END);
    const Limb visor = {{{7.2f, 4.7f, 5.3f, -5}, {11.4f, 4.2f, 5.2f, -5}}, HeadAt(0, 0, 0)};
    part.dress.Add(visor.Wrap({{7.2f}, {11.4f, 0, -2}}, 5, {0, 76}).OnBones({BONE_HEAD}), grille, 1.4f);
    return part;
}

}  // namespace

const Outfit OUTFIT_KILNWRIGHT = {"Kilnwright", Feet, Legs, Hands, Chest, Head, {OUTFIT_PADDED, OUTFIT_MAIL}};
