// The tidewarden: fish scales and fins, a scallop on each shoulder, and a skirt like a wave.
#include "Sandbox/Content/People/Outfits/Outfits.h"

namespace {

constexpr PaintColor FOAM = PaintRgb(0xD8E4DC), SHELL = PaintRgb(0xE0C4B0);

Finish Scales(bool isGrand) {
    return FabricScaled(FabricMetal(PaintRgb(isGrand ? 0x2C7078 : 0x68A8A8)), 1.3f);
}
Finish Rope() { return FabricLapped(FabricLeather(PaintRgb(0xB09868)), 0.7f, 14); }
Finish Fin() { return FabricEdged(FabricDyedLeather(1.1f), FabricLeather(FOAM), 0.7f, FABRIC_TOP); }

// A ribbed fan at the origin, between two directions. `cup` bends its edge to one side.
Mesh MakeFan(const Coord3f& from, const Coord3f& to, uint32_t ribs, const Coord3f& cup = {}) {
    const Turn spread = TurnBetween(from, to);
    const Coord3f side = MathNormalize(MathCross(from, to));
    return ShapeGrid({2 * ribs, 2},
                     [&](uint32_t column, uint32_t row) {
                         const float share = float(column) / float(2 * ribs),
                                     out = PaintMix(0.15f, 1, float(row) / 2);
                         const float length =
                             PaintMix(1, MathLength(to) / MathLength(from), share) * (column % 2 ? 1 : 0.88f);
                         return MeshVertex{TurnScaled(spread, share).Apply(from) * (out * length) +
                                           side * (0.35f * out * float(column % 2)) + cup * (out * out)};
                     })
        .Smoothed(0.2f);
}

Part Chest(const Body& body, bool isGrand) {
    const Finish wrapped =
        FabricOver(Scales(isGrand), FabricDyedCloth(1, FABRIC_WRINKLES), [](const SurfacePoint& point) {
            return std::abs(FabricHeight(point) - 49 - 1.5f * point.position.x) - 2.6f;
        });
    Part part = GarmentTop(body, wrapped, Scales(isGrand), SLEEVE_CAP, {{0, 0.15f}});
    part.dress.Add(GarmentArmBand(body, SLEEVE_CAP - 0.2f, 1, 0.4f), Rope(), 0.6f);
    part.dress.Add(GarmentBelt(body, 2, 1), Rope());
    part.dress.AddSingle(GarmentBoss(body, {SEAM_WAIST - 0.3f, 1}, {1.6f, 1.6f}, 10),
                         FabricStriped(FabricLeather(SHELL), FabricLeather(SHELL * 0.8f), 1));
    part.dress.Add(GarmentMuffler(body, 0.6f, 0.35f), FabricMetal(FOAM), 0.7f);

    const float size = isGrand ? 10.5f : 7.6f;
    const Finish scallop =
        FabricEdged(FabricEdged(FabricLeather(SHELL), FabricDyedLeather(1.1f), 0.42f * size, FABRIC_TOP),
                    FabricLeather(FOAM), 0.8f, FABRIC_TOP);
    part.dress.Add(
        GarmentOnShoulder(body,
                          MakeFan(At(0.85f, 0, -0.35f) * size, At(-0.1f, 0, 1) * size, 5, At(0, -1.6f, 0))
                              .Moved(At(0.3f, -0.6f, 1.6f)),
                          0),
        scallop);
    part.dress.Add(
        GarmentOnShoulder(body, ShapeLathe({{3.5f, -0.2f}, {2.9f, 1.7f}, {1.5f, 3}, {0, 3.4f}}, 10), 0.6f),
        FabricStriped(FabricLeather(SHELL), FabricLeather(SHELL * 0.8f), 1.6f), 0.8f);
    return part;
}

Part Hands(const Body& body, bool isGrand) {
    Part part = GarmentOverSkin();
    part.dress.Add(GarmentCuff(body, -15, 0.35f, 0.25f), FabricEdged(Scales(isGrand), Rope(), 1));
    const Mesh fin = MakeFan(At(1, -0.7f, 0.1f) * 2.4f, At(0.45f, -0.35f, 1) * (isGrand ? 8 : 5.6f), 3);
    part.dress.Add(fin.Turned(body.arm.turn).Moved(body.arm.GetPoint({-19.6f}, 120)).OnBones({BONE_FOREARM}),
                   Fin());
    return part;
}

Part Legs(const Body& body, bool isGrand) {
    Part part = {.bares = [](const Coord3f& at) { return -at.z < 23.2f; }};
    part.dress.Add(
        body.MakeLeg({{23.2f, 0.1f}, {28, 0.35f}, {40, 0.05f}}).Where([](const Coord3f& at) {
            return -at.z >= 23.2f;
        }),
        FabricBelow(isGrand ? Scales(true) : FabricCloth(PaintRgb(0x384850), FABRIC_WRINKLES), Rope(), 24.4f),
        0.8f);
    part.dress.Add(
        GarmentSkirt(body, {{{0, 36}, {50, 27}, {110, isGrand ? 14.0f : 20}, {180, isGrand ? 10.0f : 17}},
                            0.6f,
                            0.17f,
                            {4, 180},
                            12,
                            0.7f}),
        FabricWaved(FabricDyedCloth(), FabricCloth(FOAM), 4.4f), 1.1f);
    if (isGrand)
        part.dress.Add(GarmentSkirt(body, {{{0, 38.5f}, {90, 35}}, 1.7f, 0.42f, {20, 180}, 10, 0.4f, 2}),
                       FabricEdged(Scales(true), FabricMetal(PAINT_GOLD), 0.7f, FABRIC_BOTTOM));
    return part;
}

Part Feet(const Body& body, bool isGrand) {
    Part part = GarmentOverSkin();
    part.dress.Add(GarmentShaft(body, 5.4f, isGrand ? 17 : 12, 0.45f),
                   FabricEdged(Scales(isGrand), Rope(), 1.1f));
    const Mesh fin = MakeFan(At(0.7f, -1, 0.1f) * 2.2f, At(0.4f, -0.45f, 1) * (isGrand ? 8.5f : 5.6f), 3);
    part.dress.Add(fin.Moved(body.leg.GetPoint({7}, 120)).OnBones({BONE_CALF}), Fin());
    return part;
}

Part Head(const Body&, bool isGrand) {
    Part part;
    const float size = isGrand ? 5.6f : 3.6f;
    part.dress.Add(MakeFan(At(0.55f, -0.8f, -0.3f) * size, At(0.5f, -0.2f, 1) * size, 3)
                       .Moved(HeadAt(4.1f, 0.8f, 6.8f))
                       .OnBones({BONE_HEAD}),
                   Fin());
    if (!isGrand) {
        part.dress.Add(GarmentHeadband(7.7f, 0.7f), FabricLapped(FabricMetal(FOAM), 0.7f, 14));
        return part;
    }
    part.dress.Add(GarmentDome(), FabricEdged(Scales(true), FabricMetal(PAINT_GOLD), 1.7f, FABRIC_BOTTOM));
    part.dress.Add(GarmentNeckGuard(0.6f, 0.5f, 60),
                   FabricEdged(Scales(true), FabricMetal(PAINT_GOLD), 0.5f, FABRIC_BOTTOM | FABRIC_START));
    part.dress.AddSingle(MakeFan(At(0, 0.75f, 0.66f) * 7, At(0, -0.97f, 0.2f) * 9.5f, 7)
                             .Moved(HeadAt(0, 0, 7))
                             .OnBones({BONE_HEAD}),
                         Fin());
    return part;
}

}  // namespace

const Outfit OUTFIT_TIDEWARDEN = {"Tidewarden", Feet, Legs, Hands, Chest, Head, {OUTFIT_MAIL, OUTFIT_MAIL}};
