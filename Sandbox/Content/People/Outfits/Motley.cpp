// Costumes for feast days: a fool's lozenges and bells, and the big clay head of the processions.
#include "Sandbox/Content/People/Outfits/Outfits.h"

namespace {

Finish Lozenges(float pitch) {
    return FabricLozenged(FabricDyedCloth(), FabricCloth(PaintRgb(0xD8CCAC)), pitch);
}
Finish Dagged() {
    return FabricEdged(FabricDyedCloth(0.7f), FabricLeather(FABRIC_THREAD), 0.8f, FABRIC_BOTTOM);
}
Finish Gold() { return FabricMetal(PAINT_GOLD); }

Part Chest(const Body& body, bool) {
    Part part =
        GarmentTop(body, Lozenges(2.8f), FabricStriped(FabricDyedCloth(), FabricCloth(FABRIC_SOOT), 2.4f),
                   SLEEVE_LONG, {{-14.3f, 1.1f}, {-3, 0.4f}});
    // Open at the back, where a cape hangs from the neck.
    part.dress.Add(GarmentCapelet(body, 56, 0.3f, 0, 3).Where([&](const Coord3f& middle) {
        return middle.y > 0 || middle.x > 0.8f * body.arm.origin.x;
    }),
                   Dagged());
    part.dress.Add(GarmentMuffler(body, 1.5f, 0.9f), FabricLeather(PaintRgb(0xE0DCD0)));
    part.dress.Add(GarmentBelt(body, 1.4f, 0.85f), Gold(), 0.6f);
    return part;
}

Part Hands(const Body& body, bool) {
    Part part;
    part.dress.Add(body.MakeHand(0.05f), FabricLeather(PaintRgb(0xE0DCD0)));
    part.dress.Add(GarmentCuff(body, -17, 1.2f), Dagged());
    return part;
}

Part Legs(const Body& body, bool) {
    Part part;
    part.dress.Add(body.MakeLeg(), Lozenges(3.4f));
    part.dress.Add(GarmentSkirt(body, {{{0, 38}, {80, 38}, {130, 41}}, 0.5f, 0.06f, LIMB_HALF, 10, 0.3f, 5}),
                   Dagged());
    return part;
}

Part Feet(const Body& body, bool) {
    const Coord3f toe = body.leg.GetPoint({1}, 0);
    Part part = GarmentShoe(body, FabricDyedLeather(0.7f), 0);
    part.dress.Add(
        ShapeLoft(
            {{toe + At(0, -1.6f, 0), {1.4f, 0.9f}}, {toe + At(0, 1.3f, 0.6f), 0.7f}, {toe + At(0, 2, 3), 0}},
            {.section = OutlineCircle(6), .steps = 2})
            .OnBones({BONE_TOES}),
        FabricDyedLeather(0.7f));
    part.dress.Add(ShapeBall({0.6f, 0.6f, 0.6f}, 6).Moved(toe + At(0, 2, 3.2f)).OnBones({BONE_TOES}), Gold());
    return part;
}

Part Cap(const Body&, bool) {
    const Coord3f tip = HeadAt(9.6f, 0, 9);
    Part part;
    part.dress.Add(GarmentDome(), FabricEdged(FabricDyedCloth(), Gold(), 1.7f, FABRIC_BOTTOM));
    // In a single colour it would look like hair.
    part.dress.Add(GarmentNeckGuard(0, 0.1f), FabricEdged(Lozenges(2.4f), Gold(), 0.8f, FABRIC_BOTTOM));
    part.dress.Add(ShapeLoft({{HeadAt(1.2f, -0.3f, 8.6f), 2.8f},
                              {HeadAt(4.4f, 0, 12.6f), 1.9f},
                              {HeadAt(8, 0, 12.8f), 1},
                              {tip, 0}},
                             {.steps = 2, .across = AXIS_FORWARD})
                       .OnBones({BONE_HEAD}),
                   Lozenges(2.4f));
    part.dress.Add(GarmentBell(0.9f).Moved(tip + AXIS_UP * 0.4f).OnBones({BONE_HEAD}), Gold());
    return part;
}

// The clay head extends down to the shoulders, since its wearer's neck is hidden.
void AddClayHead(CSheet& sheet) {
    const auto features = [](const SurfacePoint& point) {
        const Coord2f at = {std::abs(point.position.x), FabricHeight(point) - BODY_CHIN};
        const float eye = std::max(MathLength(at - Coord2f{2.5f, 5.4f}) - 1.4f,
                                   1.3f - MathLength(at - Coord2f{2.5f, 4.3f}));
        const float grin =
            std::max(MathLength(at - Coord2f{0, 4}) - 3.6f, 5.4f - MathLength(at - Coord2f{0, 7.4f}));
        return std::max(std::min(eye, grin), -point.position.y);
    };
    const Finish glazed =
        FabricOver(FabricLeather(PaintRgb(0xC07C50)), FabricScaled(FabricDyedEnamel(), 2),
                   [](const SurfacePoint& point) {
                       return BODY_CHIN + 5.5f + 0.55f * point.position.y - FabricHeight(point);
                   });
    sheet.AddSingle(
        GarmentHat({{3.2f, -3.2f}, {3.4f, -1}, {5.4f, 1}, {6.4f, 4.6f}, {5.6f, 8.6f}, {3.2f, 11.2f}, {0, 12}},
                   16),
        FabricOver(glazed, FabricLeather(PAINT_INK), features), 1.2f);
    sheet.AddSingle(ShapeBall({1, 1.3f, 1}, 8).Moved(HeadAt(0, 6.7f, 4)).OnBones({BONE_HEAD}),
                    FabricDyedEnamel());
}

Part EffigyChest(const Body& body, bool) {
    Part part = Chest(body, false);
    AddClayHead(part.dress);
    return part;
}

Part EffigyHead(const Body&, bool) {
    Part part;
    AddClayHead(part.dress);
    return part;
}

}  // namespace

const Outfit OUTFIT_MOTLEY = {"Motley", Feet, Legs, Hands, Chest, Cap, {OUTFIT_CLOTH}, {true}};
const Outfit OUTFIT_EFFIGY = {"Effigy",    nullptr,    nullptr,        nullptr,
                              EffigyChest, EffigyHead, {OUTFIT_CLOTH}, {true}};
