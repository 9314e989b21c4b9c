#include "Sandbox/Content/Foley/Foley.h"
#include "Sandbox/Content/Things/Makers.h"

namespace {

constexpr PaintColor IRON = PaintRgb(0x6E7684), ASH = PaintRgb(0xA87C4A), BRONZE = PaintRgb(0xC8903C);
constexpr PaintColor FLAME = PaintRgb(0xFFB040), AMETHYST = PaintRgb(0xB060F0);

// A blade from an outline of forward distance and height, with its edge towards +y.
Mesh Blade(const Outline& outline, float thickness, float bevel) {
    return ShapeExtrude(outline, thickness, bevel).Warped([](const Coord3f& at) {
        return Coord3f{-at.y, at.x, at.z};
    });
}

// Dark on the flat, and bright where it is sharpened.
PaintTexel PaintGround(const SurfacePoint& point) {
    PaintTexel texel = FinishMetal(PAINT_STEEL)(point);
    const float isFlat = PaintStep(0.93f, 0.99f, std::abs(point.normal.x));
    texel.color = PaintLit(texel.color, 0.45f - 0.7f * isFlat + 0.2f * std::sin(0.5f * point.position.z));
    return texel;
}

CSculpture SculptHammer() {
    const Mesh head = ShapeLoft({{At(0, -8.5f, 20.2f), {1.9f, 0.25f}},
                                 {At(0, -3, 21.5f), {2.1f, 2.1f}},
                                 {At(0, 3.2f, 21.5f), {2.1f, 2.1f}},
                                 {At(0, 4, 21.5f), {2.9f, 2.9f}},
                                 {At(0, 6.6f, 21.5f), {2.9f, 2.9f}},
                                 {At(0, 7.2f, 21.5f), {2.3f, 2.3f}}},
                                {.section = OutlineCircle(8, 6), .creaseRadians = 0.5f});
    const Mesh tile = ShapeExtrude(OutlineMirrored({{0, 19.9f}, {1.6f, 21.5f}, {0, 23.1f}}), 4.9f, 0.3f)
                          .Turned(AXIS_UP, MATH_PI / 2);
    return CSculpture({256, 256})
        .Add(head, FinishMetal(PaintLit(IRON, 0.3f)), 1.3f)
        .Add(tile, FinishGem(PaintRgb(0x2E9BE0)))
        .Add(ThingPost(0.85f, -5, 24.4f), FinishWood(ASH, 0.3f))
        .Add(ThingPost(1.05f, -4.5f, 5), FinishWrapped(PaintRgb(0x5A3220), 1))
        .Add(ThingBand(1.35f, -6.4f, -4.4f) + ThingBand(1.25f, 5, 6) + ThingBand(1.3f, 16.5f, 19.3f),
             FinishMetal(PAINT_BRASS));
}

CSculpture SculptGlaive() {
    Outline outline = OutlineSmooth({{1, 27}, {3.8f, 30}, {4.8f, 37}, {3.2f, 44.5f}, {-2.4f, 51}}, 3);
    outline.Append(Outline{{-0.9f, 43}, {-1, 36.5f}, {-5, 36}, {-1.2f, 33}, {-1, 27}});
    const Mesh ribbon = ShapeLoft({{At(0, -1, 24), {0.2f, 0.5f}},
                                   {At(0, -3, 21), {0.2f, 1}},
                                   {At(0, -2.6f, 17), {0.2f, 1.1f}},
                                   {At(0, -3.8f, 13), 0}},
                                  {.steps = 3});
    return CSculpture({256, 256})
        .Add(Blade(outline, 0.8f, 0.38f), PaintGround, 1.4f)
        .Add(ThingPost(0.8f, -24, 26), FinishWood(PaintRgb(0x6A4428), 0.3f))
        .Add(ThingPost(1, -5, 5), FinishWrapped(PaintRgb(0x3C5A30)))
        .Add(ribbon, FinishPlain(PAINT_RED))
        .Add(ThingBand(1.3f, 23, 28) + ThingBand(1.15f, 5, 6) + ThingBand(1.15f, -6, -5) +
                 ShapeLathe({{0, -29}, {1.1f, -25}, {0.9f, -23}}, 8),
             FinishMetal(PAINT_BRASS));
}

CSculpture SculptKnife() {
    Outline outline = OutlineSmooth({{1.1f, 3}, {1.9f, 7}, {1.7f, 12}, {-1.6f, 18.5f}}, 3);
    outline.Append(Outline{{-0.6f, 12}, {-0.9f, 3}});
    const Mesh guard = ThingBent({{At(0, -2.4f, 4), 0.3f},
                                  {At(0, 0, 2.8f), 0.8f},
                                  {At(0, 2.4f, 2.2f), 0.45f},
                                  {At(0, 2.7f, 0.4f), 0.25f}});
    const Mesh grip =
        ThingBent({{At(0, 0, 2.6f), 0.65f}, {At(0, -0.15f, 0), 0.85f}, {At(0, 0.4f, -3), 0.7f}}, 8);
    return CSculpture({128, 128})
        .Add(Blade(outline, 0.6f, 0.28f), PaintGround)
        .Add(grip, FinishWood(PaintRgb(0x4A2C2A), 0.25f))
        .Add(guard + ShapeBall({1, 1.1f, 0.9f}, 8).Moved(At(0, 0.5f, -3.4f)), FinishMetal(PAINT_GOLD));
}

// Hangs from the origin, with its opening down.
Mesh Bell(float size) {
    const Outline profile = {{0, -6.4f},    {3.6f, -7.6f}, {4.3f, -7.6f}, {3.3f, -6},
                             {2.6f, -3.4f}, {2.2f, -1.2f}, {1.2f, -0.2f}, {0, 0}};
    return ShapeLathe(profile, 12, 1).Scaled(size);
}

CSculpture SculptFlail() {
    Mesh chain;
    for (int link = 0; link < 5; ++link) {
        const float radians = 0.55f * float(link) + 0.2f;
        chain += ShapeTorus(0.85f, 0.27f, 8, 4)
                     .Scaled({1, 1.45f, 1})
                     .Turned(AXIS_FORWARD, link % 2 ? 0 : MATH_PI / 2)
                     .Turned(AXIS_X, radians - MATH_PI / 2)
                     .Moved(At(0, 3.4f - 3.4f * std::cos(radians), 30.5f + 3.4f * std::sin(radians)));
    }
    const Turn swung = TurnAbout(AXIS_X, -0.6f);
    const Coord3f hook = At(0, 6.5f, 32);
    return CSculpture({256, 256})
        .Add(Bell(1.1f).Turned(swung).Moved(hook) + ThingBand(1.25f, 26.5f, 30.4f) +
                 ThingBand(1.3f, -15.5f, -13.5f),
             FinishMetal(BRONZE), 1.3f)
        .Add(chain + ShapeBall({1.2f, 1.2f, 1.2f}, 8).Moved(At(0, 0, -8.4f)).Turned(swung).Moved(hook),
             FinishMetal(IRON))
        .Add(ThingPost(0.9f, -14, 28), FinishWood(ASH, 0.3f))
        .Add(ThingPost(1.25f, -8, 6), FinishWrapped(PaintRgb(0xA02828), 1.6f));
}

CSculpture SculptJavelin() {
    const Mesh head =
        Blade(OutlineMirrored({{0, 24}, {0.5f, 25}, {2.3f, 24}, {1.6f, 28}, {0, 35}}), 0.7f, 0.32f);
    const Mesh vane = Blade({{0.4f, -24}, {2.2f, -25.5f}, {1.9f, -20}, {0.4f, -17}}, 0.15f, 0);
    return CSculpture({256, 128})
        .Add(head, PaintGround, 1.5f)
        .Add(ThingPost(0.55f, -25, 24), FinishWood(PaintRgb(0xC0A060), 0.25f))
        .Add(ThingPost(0.75f, -3.5f, 3.5f) + ThingPost(0.8f, 19, 24.5f),
             FinishWrapped(PaintRgb(0x2C6070), 0.6f))
        .Add(vane.Around(AXIS_UP, 3), FinishPlain(PAINT_BONE, 1));
}

CSculpture SculptBow() {
    const Mesh limb = ThingBent({{At(0, 0, 0), {0.8f, 1}},
                                 {At(0, 0.6f, 6), {1.15f, 0.85f}},
                                 {At(0, -1, 14), {1.25f, 0.7f}},
                                 {At(0, -5.4f, 22), {0.9f, 0.55f}},
                                 {At(0, -6.8f, 26.5f), 0.5f},
                                 {At(0, -5.6f, 29), 0.45f}});
    const Mesh nock = ThingBent({{At(0, -6.2f, 28), 0.7f}, {At(0, -4.8f, 30), 0.55f}, {At(0, -3, 30.8f), 0}});
    const auto both = [](const Mesh& upper) { return upper + upper.Turned(AXIS_FORWARD, MATH_PI); };
    return CSculpture({256, 256})
        .Add(both(limb), FinishWood(PaintRgb(0x9A5A2C), 0.3f))
        .Add(both(nock), FinishPlain(PAINT_BONE, 1))
        .Add(both(ThingBand(1.4f, 3.4f, 4.6f).Moved(At(0, 0.4f, 0))), FinishMetal(PAINT_BRASS))
        .Add(ThingPost(1.25f, -3.5f, 3.5f).Moved(At(0, 0.15f, 0)), FinishWrapped(PaintRgb(0x3C5A30), 0.9f))
        .Add(ThingPost(0.2f, -26.5f, 26.5f).Moved(At(0, -7.1f, 0)), FinishPlain(PAINT_BONE), 0.4f);
}

CSculpture SculptRod() {
    const Mesh claw = ThingBent({{At(0.5f, 0, 14), 0.45f},
                                 {At(1.9f, 0, 16), 0.42f},
                                 {At(1.9f, 0, 18.6f), 0.3f},
                                 {At(1.2f, 0, 20), 0}});
    const Finish ruled = [wood = FinishWood(PaintRgb(0x3A2A48), 0.3f)](const SurfacePoint& point) {
        PaintTexel texel = wood(point);
        texel.Cover(PAINT_GOLD,
                    FinishInside(point, std::abs(std::remainder(point.position.z, 2.2f)) - 0.12f));
        return texel;
    };
    return CSculpture({128, 128})
        .Add(ShapeLathe({{0.55f, -4.5f}, {0.8f, 0}, {0.55f, 4}, {0.65f, 14}}, 8), ruled)
        .Add(claw.Around(AXIS_UP, 4) + ThingBand(1.1f, 12.8f, 14.4f) +
                 ShapeBall({0.95f, 0.95f, 1.2f}, 8).Moved(At(0, 0, -5)),
             FinishMetal(PAINT_GOLD))
        .Add(ShapeLathe({{0, 14.4f}, {1.75f, 17}, {1.5f, 19.4f}, {0, 23}}, 6, 0), FinishGem(AMETHYST), 1.3f);
}

constexpr float WICK = 8.4f;

CSculpture SculptLantern() {
    const Mesh bar =
        ShapeLoft({{At(2.5f, 0, 5), 0.3f}, {At(3.3f, 0, 11.6f), 0.3f}}, {.section = OutlineCircle(4)});
    const Mesh base =
        ShapeLathe({{0.7f, 2.6f}, {1.3f, 3.8f}, {2.9f, 4.4f}, {2.9f, 5.2f}, {0, 5.2f}}, 6, 0.5f);
    const Mesh cowl = ShapeLathe(
        {{0, 11.4f}, {4.1f, 11.4f}, {3.9f, 12.1f}, {1.5f, 13.8f}, {0.9f, 15.2f}, {0, 15.6f}}, 6, 0.5f);
    const Mesh ring = ShapeTorus(1.1f, 0.25f, 10, 4).Turned(AXIS_X, MATH_PI / 2).Moved(At(0, 0, 16.4f));
    const Finish lit = [](const SurfacePoint& point) {
        const float fromWick =
            std::hypot(point.position.z + WICK, 6 * std::remainder(6 * point.fraction.x - 0.5f, 1.0f) / 2);
        return PaintTexel{PaintMix(PaintRgb(0xFFF8C8), PaintRgb(0xE06818), PaintStep(0.4f, 3.4f, fromWick))};
    };
    return CSculpture({128, 128})
        .Add(base + cowl + ring + bar.Around(AXIS_UP, 6), FinishMetal(PAINT_BRASS))
        .Add(ShapeLathe({{2.4f, 5}, {3.2f, 11.6f}}, 6, 0), lit)
        .Add(ThingPost(0.75f, -3.4f, 3), FinishWrapped(PAINT_LEATHER, 0.8f));
}

// Has a halo that faces the camera.
ModelDesc DescribeShining(const Mesh& mesh, FileId texture, float height, const PaintColor& color) {
    constexpr uint32_t HALO = 1;
    constexpr float SECONDS = 3, SIZE = 17;
    const auto pulse = [&](float phase) {
        return PaintPackColor(color, 0.55f + 0.15f * std::sin(2 * MATH_PI * phase));
    };
    return {.bones = {{}, {0, At(0, 0, height), MODEL_BONE_BILLBOARD}},
            .meshes = {{mesh, LookLustre(texture)},
                       {ShapeCard(SIZE, SIZE).Moved(At(0, 0, height - SIZE / 2)).OnBones({HALO}),
                        LookGlow(THINGS_GLOW, ModelKeysOf(SECONDS, 12, pulse))}}};
}

CSculpture SculptSling() {
    const Mesh cord = ThingBent({{At(0, 0, 1.5f), 0.3f},
                                 {At(0, 1.2f, 7), 0.25f},
                                 {At(0, 2.4f, 12), 0.25f},
                                 {At(0, 2.3f, 14.5f), 0.4f}},
                                4);
    const Mesh cradle = ThingBent({{At(0, -2.3f, 14), 0.4f},
                                   {At(0, -1.7f, 16.4f), {1.5f, 0.35f}},
                                   {At(0, 0, 17.4f), {1.8f, 0.35f}},
                                   {At(0, 1.7f, 16.4f), {1.5f, 0.35f}},
                                   {At(0, 2.3f, 14), 0.4f}});
    return CSculpture({128, 128})
        .Add(cord.Around(AXIS_UP, 2) + ThingPost(0.7f, -2.5f, 2.5f), FinishWrapped(PaintRgb(0xC8A868), 0.5f))
        .Add(cradle, FinishPlain(PAINT_LEATHER, 1))
        .Add(ShapeBall({1.7f, 1.8f, 2}, 8).Moved(At(0, 0, 15)), FinishStone(PAINT_STONE, 3));
}

ModelDesc DescribeBow(const Mesh& mesh, FileId texture) {
    ModelDesc bow = DescribePlain(mesh, texture);
    bow.soundKeys = FoleyListSwing(FOLEY_BOWSTRING);
    return bow;
}

template <int FROM, int TO>
ModelDesc Swung(const Mesh& mesh, FileId texture) {
    return DescribeSwung(mesh, texture, FROM, TO);
}

}  // namespace

TArray<HeldThing> ListArms() {
    const auto arms = [](EItemModel model, const char* name, CSculpture (*sculpt)(), auto describe,
                         float shownAbove = -100) {
        return HeldThing{
            ConstItemGetModelFile(model), name, sculpt, describe, POSE_ACROSS, POSE_ON_SIDE, shownAbove};
    };
    return {
        arms(ITEM_MODEL_HAMMER, "Hammer", SculptHammer, Swung<16, 25>),
        arms(ITEM_MODEL_GLAIVE, "Glaive", SculptGlaive, Swung<27, 51>, 6),
        arms(ITEM_MODEL_KNIFE, "Knife", SculptKnife, Swung<5, 19>),
        arms(ITEM_MODEL_FLAIL, "Flail", SculptFlail, Swung<22, 35>, 6),
        arms(ITEM_MODEL_JAVELIN, "Javelin", SculptJavelin, DescribePlain, -8),
        arms(ITEM_MODEL_BOW, "Bow", SculptBow, DescribeBow),
        arms(ITEM_MODEL_SLING, "Sling", SculptSling, DescribePlain),
        arms(
            ITEM_MODEL_ROD, "Rod", SculptRod,
            [](const Mesh& mesh, FileId texture) { return DescribeShining(mesh, texture, 18.5f, AMETHYST); }),
        {ConstItemGetModelFile(ITEM_MODEL_LANTERN), "Lantern", SculptLantern,
         [](const Mesh& mesh, FileId texture) { return DescribeShining(mesh, texture, WICK, FLAME); },
         TurnAbout(AXIS_FORWARD, 0.3f) * TurnAbout(AXIS_X, 0.2f), POSE_ON_SIDE},
    };
}
