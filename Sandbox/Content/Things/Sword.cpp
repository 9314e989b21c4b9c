#include "Sandbox/Content/Foley/Foley.h"
#include "Sandbox/Content/Things/Makers.h"
#include "Vq/AgentView/Keys/AvModelKeys.h"

namespace {

constexpr float GUARD = 3.6f, TIP = 37;
constexpr PaintColor GEM = PaintRgb(0x2E9BE0);

// Sharpened edges, and a blue fuller with a row of signs.
PaintTexel PaintBlade(const SurfacePoint& point) {
    const float height = -point.position.z, across = point.position.y;
    PaintTexel texel = FinishMetal(PAINT_STEEL)(point);
    texel.color = PaintLit(texel.color, 0.25f * std::sin(0.33f * height + 0.8f * across) +
                                            0.3f * PaintStep(0.1f, 0.3f, std::abs(point.normal.y)));
    const float fuller = std::max(std::abs(across) - 0.75f * PaintStep(29, 22, height), height - 28);
    texel.color =
        PaintMix(texel.color, PaintLit(PaintRgb(0x46587C), 0.5f * across), FinishInside(point, fuller));
    const float sign = std::abs(across) + 0.5f * std::abs(std::remainder(height, 2.4f)) - 0.42f;
    texel.color = PaintMix(texel.color, PaintLit(GEM, 0.7f),
                           FinishInside(point, std::max({sign, height - 20.4f, 8.4f - height})));
    return texel;
}

CSculpture Sculpt() {
    const Outline honed = {{0, -1}, {1, -0.5f}, {1, 0.5f}, {0, 1}, {-1, 0.5f}, {-1, -0.5f}};
    const Mesh blade = ShapeLoft({{At(0, 0, GUARD), {0.5f, 1.7f}},
                                  {At(0, 0, 6.6f), {0.5f, 1.7f}},
                                  {At(0, 0, 7.6f), {0.5f, 2.45f}},
                                  {At(0, 0, 10), {0.48f, 1.95f}},
                                  {At(0, 0, 19), {0.45f, 1.95f}},
                                  {At(0, 0, 28), {0.42f, 2.35f}},
                                  {At(0, 0, 32.5f), {0.33f, 1.7f}},
                                  {At(0, 0, TIP), 0}},
                                 {.section = honed, .isCapped = false, .creaseRadians = 0.35f});
    const Mesh quillon =
        ShapeLoft({{At(0, 0, GUARD), {0.85f, 1}},
                   {At(0, 2.8f, GUARD - 0.2f), {0.6f, 0.6f}},
                   {At(0, 5, GUARD + 0.6f), {0.7f, 0.85f}},
                   {At(0, 6.2f, GUARD + 2.8f), 0}},
                  {.section = OutlineCircle(6), .steps = 3, .isCapped = false, .creaseRadians = 1.3f});
    const Mesh heart = ShapeExtrude(OutlineMirrored({{0, 1.7f}, {1.9f, GUARD}, {0, 6.6f}}), 2, 0.45f)
                           .Turned(AXIS_UP, MATH_PI / 2);
    const Mesh grip = ShapeLathe({{0.62f, -3.4f}, {0.8f, -0.5f}, {0.68f, 2.8f}}, 8);
    const Mesh pommel = ShapeLathe(
        {{0, -6.6f}, {0.5f, -5.9f}, {1.4f, -5}, {1.3f, -4.3f}, {0.6f, -3.7f}, {0.95f, -3.4f}, {0.6f, -3.1f}},
        8);
    const Mesh gem = ShapeLathe({{0.85f, 0}, {0.5f, 0.45f}, {0, 0.5f}}, 6, 0)
                         .Turned(AXIS_FORWARD, MATH_PI / 2)
                         .Moved(At(-0.95f, 0, GUARD + 0.2f));

    CSculpture sword({512, 256});
    sword.Add(blade, PaintBlade).Add(quillon.Around(AXIS_UP, 2) + heart + pommel, FinishMetal(PAINT_GOLD));
    return sword.Add(grip, FinishWrapped(PaintRgb(0x6E2A26), 0.9f))
        .Add(gem + gem.Mirrored(), FinishGem(GEM), 1.5f);
}

// A linked model plays its owner's sequences, and its own first one if it lacks one. The id of an attack
// consists of its class and the letter of a weapon style.
void AddSequences(ModelDesc& sword, uint32_t streak) {
    constexpr uint32_t LETTERS = 23, CLASS_OFFSET = 0x20000000;
    constexpr uint32_t ATTACK_CLASSES[] = {0x337C96C1, 0x3001DCFE, 0x3011E7B1, 0x34D2901F};
    sword.sequences.Add({.id = THINGS_SEQUENCE_CARRIED, .hidden = {{streak}}});
    for (const uint32_t attack : ATTACK_CLASSES)
        for (uint32_t letter = 0; letter < LETTERS; ++letter)
            sword.sequences.Add({attack * LETTERS + letter - CLASS_OFFSET});
    const auto swing = [](float phase) { return TurnAbout(AXIS_X, -1.2f * std::cos(2 * MATH_PI * phase)); };
    sword.sequences.Add({THINGS_SEQUENCE_FLOURISH, 1.2f, {{0, ModelKeysOf(1.2f, 24, swing)}}});
}

ModelDesc Describe(const Mesh& mesh, FileId texture) { return DescribeSwung(mesh, texture, 9, TIP + 1); }

}  // namespace

ModelDesc DescribeSwung(const Mesh& mesh, FileId texture, float from, float to) {
    constexpr uint32_t STREAK = 1;
    ModelDesc weapon = DescribePlain(mesh, texture);
    weapon.streaks.Add({LookSparks(THINGS_TRAIL, {{0, 0xE0A8D8FF}}),
                        {.lifetime = 0.2f, .dropPeriod = 0.012f},
                        {At(0, 0, from)},
                        {At(0, 0, to)},
                        STREAK});
    for (const float height : {from, to}) weapon.points.Add({AV_POINT_STREAK_EDGE, {At(0, 0, height)}});
    weapon.soundKeys = FoleyListSwing(FOLEY_SWING);
    AddSequences(weapon, STREAK);
    return weapon;
}

const HeldThing SWORD = {THINGS_SWORD, "Sword", Sculpt, Describe, POSE_ACROSS, POSE_ON_SIDE};
