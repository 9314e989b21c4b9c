// The drover, dressed for any weather: a long riding coat with capes on the shoulders, and a wide hat.
#include "Sandbox/Content/People/Outfits/Outfits.h"

namespace {

Finish Oilskin(bool isGrand) { return FabricCloth(PaintRgb(isGrand ? 0x3C4450 : 0x7C6644)); }
Finish Piping(bool isGrand) { return FabricLeather(isGrand ? FABRIC_THREAD : FABRIC_HIDE); }
Finish Fleece() { return FabricScaled(FabricLeather(PaintRgb(0xD8CCB4)), 1); }

// Relative to the origin of a head.
Outline HatProfile(float brim) {
    return {{4, 7.2f},    {brim, 7.1f}, {brim + 0.2f, 7.5f}, {4.5f, 7.9f},
            {4.3f, 9.2f}, {3.7f, 12},   {2.4f, 12.6f},       {0, 12}};
}
Finish Felt(bool isGrand, float brim) {
    const auto band = [=](const SurfacePoint& point) {
        return std::abs(point.form.y - 2 * brim + 7.3f) - 0.7f;
    };
    return FabricOver(FabricLeather(isGrand ? PaintRgb(0x3C4048) : FABRIC_HIDE), FabricDyedCloth(), band);
}

Part Chest(const Body& body, bool isGrand) {
    const Finish waistcoat =
        FabricOver(FabricLeather(FABRIC_TAN), FabricMetal(PAINT_BRASS), [](const SurfacePoint& point) {
            return std::hypot(point.position.x - 0.6f, std::remainder(FabricHeight(point), 1.6f)) - 0.32f;
        });
    Part part = GarmentTop(
        body,
        FabricOpened(Oilskin(isGrand), waistcoat, Piping(isGrand), {{SEAM_WAIST, 1.6f}, {SEAM_NECK, 2.4f}}),
        Oilskin(isGrand), SLEEVE_LONG, {{0, 0.45f}});
    for (float layer = 0; layer < 2; ++layer) {
        const Finish cape = FabricEdged(FabricDyedCloth(0.8f + 0.2f * layer), Piping(isGrand), 0.55f,
                                        FABRIC_BOTTOM | FABRIC_START);
        part.dress.Add(
            GarmentCapelet(body, (isGrand ? 49 : 51) + 3.6f * layer, 0.25f + 0.55f * layer, 16 - 4 * layer),
            isGrand ? FabricEmbroidered(cape, FABRIC_THREAD, 1.6f, 0.8f)
                    : FabricStitched(cape, 1, FABRIC_BOTTOM),
            0.9f);
    }
    part.dress.Add(GarmentMuffler(body, isGrand ? 2.3f : 1.2f, isGrand ? 0.5f : 0),
                   isGrand ? Fleece() : FabricCloth(FABRIC_LINEN, FABRIC_WRINKLES));
    part.dress.Add(GarmentBelt(body, 2, 0.95f), FabricStitched(FabricLeather(FABRIC_HIDE), 1.3f), 0.8f);
    part.dress.AddSingle(GarmentBoss(body, {SEAM_WAIST - 0.3f, 0.95f}, {1.5f, 1.2f}, 8),
                         FabricMetal(PAINT_BRASS));
    // The plain outfit has its hat on the back.
    if (!isGrand)
        part.dress.AddSingle(ShapeLathe(HatProfile(8), 12)
                                 .Moved(At(0, 0, -7.2f))
                                 .Scaled({1, 1, 0.7f})
                                 .Turned(AXIS_X, -1.4f)
                                 .Moved(GarmentGetBack(body, 0, 52, 2.2f))
                                 .OnBones({BONE_CHEST}),
                             Felt(false, 8), 0.55f);
    return part;
}

Part Hands(const Body& body, bool isGrand) {
    Part part;
    part.dress.Add(body.MakeHand(0.08f), FabricLeather(FABRIC_TAN));
    part.dress.Add(
        GarmentCuff(body, -15.5f, 1.4f),
        FabricEdged(FabricDyedLeather(0.75f), isGrand ? Fleece() : Piping(false), 1.7f, FABRIC_TOP));
    return part;
}

Part Legs(const Body& body, bool isGrand) {
    const Finish tails =
        FabricEdged(FabricEdged(Oilskin(isGrand), FabricDyedCloth(0.85f), 2.2f, FABRIC_BOTTOM | FABRIC_START),
                    Piping(isGrand), 0.5f, FABRIC_ALL & ~FABRIC_TOP);
    Part part;
    part.dress.Add(body.MakeLeg({{SEAM_CALF, 0.1f}, {28, 0.3f}, {40, 0.05f}}),
                   FabricCloth(PaintRgb(isGrand ? 0xA89C84 : 0x4C4840), FABRIC_WRINKLES), 0.8f);
    part.dress.Add(
        GarmentSkirt(
            body,
            {{{20, isGrand ? 17.0f : 22}, {180, isGrand ? 13.0f : 19}}, 0.7f, 0.17f, {26, 176}, 8, 0.5f}),
        tails);
    return part;
}

Part Feet(const Body& body, bool isGrand) {
    Part part =
        GarmentShoe(body, FabricBanded(FabricLeather(FABRIC_HIDE), FabricMetal(PAINT_BRASS), 4.4f, 0.6f));
    part.dress.Add(
        GarmentShaft(body, 12, 19, 0.45f, 0.7f),
        FabricEdged(FabricStitched(isGrand ? FabricDyedLeather(0.7f) : FabricLeather(FABRIC_HIDE), 0.9f),
                    isGrand ? Fleece() : FabricDyedLeather(0.75f), 2.4f, FABRIC_TOP));
    return part;
}

Part Head(const Body&, bool isGrand) {
    Part part;
    if (!isGrand) {
        part.dress.Add(GarmentHeadband(7.8f, 0.9f), FabricLapped(FabricDyedLeather(0.8f), 0.8f, 12));
        return part;
    }
    constexpr float BRIM = 10;
    const auto cocked = [](const Coord3f& at) {
        return at + AXIS_UP * (0.028f * at.x * at.x - 0.06f * at.y);
    };
    part.dress.AddSingle(GarmentHat(HatProfile(BRIM), 16).Warped(cocked), Felt(true, BRIM));
    part.dress.Add(GarmentNeckGuard(0.6f, 0.6f, 68),
                   FabricEdged(FabricDyedCloth(0.8f), Piping(true), 0.45f, FABRIC_BOTTOM));
    for (const float i : {0.0f, 1.0f})
        part.dress.AddSingle(GarmentBlade(HeadAt(-4.2f, 1, 8.6f), HeadAt(-5.4f - i, -6 - 2 * i, 16 - 3 * i),
                                          1.2f, AXIS_UP, 0.6f)
                                 .OnBones({BONE_HEAD}),
                             FabricLapped(FabricLeather(FABRIC_LINEN), 1));
    return part;
}

}  // namespace

const Outfit OUTFIT_DROVER = {"Drover", Feet, Legs, Hands, Chest, Head, {OUTFIT_PADDED, OUTFIT_PADDED}};
