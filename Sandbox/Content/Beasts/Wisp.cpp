// A cold flame behind a porcelain mask, circled by loose tiles.
#include "Sandbox/Content/Beasts/BeastMotions.h"
#include "Sandbox/Content/Beasts/Beasts.h"
#include "Sandbox/Content/Beasts/Pottery.h"
#include "Sandbox/Content/Spells/Effect.h"

namespace {

enum EWispBone : uint32_t { ROOT, HEART, HALO, MASK, RING, TAIL, TAIL_TIP, BONES };
constexpr Coord3f MIDDLE = At(0, 0, 50);
constexpr EffectTint COLD = {PaintRgb(0x90F0FF), PaintRgb(0x2070E0), EFFECT_SPRITE_FLAME};

// Angles are in degrees.
struct WispPose {
    float seconds = 0;
    Coord3f move = {};  // to the right, forward and up
    Attitude heart = {}, mask = {}, ring = {}, tail = {};
};

GaitFrame Solve(const WispPose& pose) {
    return {{{},
             pose.heart.ToTurn(),
             {},
             pose.mask.ToTurn(),
             pose.ring.ToTurn(),
             pose.tail.ToTurn(),
             pose.tail.ToTurn(1.3f)},
            HEART,
            At(pose.move.x, pose.move.y, pose.move.z)};
}

WispPose Hovering(float phase, float lean = 0) {
    return {.move = {1.5f * GaitWave(phase, 0.25f), 0, 3 * GaitWave(phase, 0.125f, 2)},
            .heart = {lean, 5 * GaitWave(phase)},
            .mask = {-0.7f * lean, 0, 12 * GaitWave(phase, 0.25f)},
            .ring = {14, 0, 360 * phase},
            .tail = {14 + lean + 9 * GaitWave(phase, 0.3f, 2), 16 * GaitWave(phase, 0.1f, 2)}};
}

PaintTexel PaintMask(const SurfacePoint& point) {
    const float aside = std::abs(point.position.x), height = -point.position.z - 51;
    const float eye = std::hypot(0.62f * (aside - 3.5f), height - 1.2f - 0.35f * (aside - 3.5f));
    PaintTexel texel = {PAINT_BONE * 0.85f};
    texel.Cover(
        POTTERY_GLAZE,
        FinishInside(point, std::min({aside * 1.5f + std::abs(height - 6.2f) - 2.2f, eye - 1.9f,
                                      std::max(std::abs(aside - 4) - 0.4f, std::abs(height + 2) - 3)})));
    texel.Cover(PAINT_SLATE,
                FinishInside(point, std::min(eye - 1.3f, std::hypot(aside, 0.7f * (height + 5.5f)) - 1)));
    texel.Cover(COLD.bright, FinishInside(point, std::hypot(aside - 3.3f, height - 1.2f) - 0.65f));
    return texel;
}

PaintTexel PaintFlame(const SurfacePoint& point) {
    const float tongue =
        NoiseSolid({0.4f * point.position.x, 0.4f * point.position.y, 0.07f * point.position.z}, 3, 2);
    return {PaintMix(COLD.deep, COLD.bright,
                     PaintStep(0.3f, 0.9f, tongue + 0.35f - std::abs(point.position.z + 50) / 55))};
}

}  // namespace

CSculpture WispSculpt() {
    Mesh flame = ShapeLoft({{At(0, 0, 10), 0, {TAIL_TIP}},
                            {At(0, 0, 22), 2.2f, {TAIL_TIP}},
                            {At(0, 0, 32), 4.4f, {TAIL, TAIL_TIP}},
                            {At(0, 0, 42), 7.4f, {HEART, TAIL}},
                            {At(0, 0, 51), 9, {HEART}},
                            {At(0, -1.5f, 60), 6, {HEART}},
                            {At(0, -5, 68), 2.5f, {HEART}},
                            {At(0, -3, 77), 0, {HEART}}},
                           BeastsRound(10, 2));
    const Mesh horn =
        ShapeLoft({{At(4, 0, 53), 3.6f}, {At(9, -2, 60), 2.4f}, {At(8.5f, -5, 69), 0}}, BeastsRound(6, 2));
    flame += (horn + horn.Mirrored()).OnBones({HEART});
    const Mesh mask = ShapeBall({8, 4, 10}, 12)
                          .Warped([](const Coord3f& at) {
                              return Coord3f{at.x * (1 - 0.035f * at.z), at.y, at.z};
                          })
                          .Moved(At(0, 7.6f, 51));
    const Mesh tile =
        ShapeExtrude(OutlineMirrored({{0, -4.4f}, {3.2f, 0}, {0, 4.4f}}), 1.2f, 0.4f).Moved(At(0, 20, 42));
    return CSculpture({256, 256})
        .Add(flame, PaintFlame, 0.6f)
        .Add(mask.OnBones({MASK}), PaintMask, 2)
        .Add(tile.Around(AXIS_UP, 7).OnBones({RING}), FinishMetal(PAINT_BRASS), 0.6f);
}

ModelDesc WispDescribe() {
    constexpr uint32_t FIRE = 1;
    ModelDesc wisp = {.bones = {{},
                                {ROOT, MIDDLE},
                                {HEART, MIDDLE, MODEL_BONE_BILLBOARD},
                                {HEART, MIDDLE},
                                {HEART, At(0, 0, 42)},
                                {HEART, At(0, 0, 44)},
                                {TAIL, At(0, 0, 30)}},
                      .points = BeastsListPoints({MIDDLE, HEART}, {MIDDLE, MASK}, {At(10, 14, 46), HEART},
                                                 {At(-10, 14, 46), HEART}),
                      .meshes = {{ShapeCard(80, 80).Moved(MIDDLE - AXIS_UP * 40).OnBones({HALO}),
                                  LookGlow(THINGS_GLOW, {{0, PaintPackColor(COLD.bright)}}), 0, FIRE}},
                      .clouds = CEffect(1, COLD, CEffect::LASTING).Drift(MIDDLE, 10, 24, 16).Finish().clouds,
                      .cylinders = {{20, 76, 0}},
                      .geometryClass = BEASTS_OF_SPIRIT};
    wisp.clouds[0].emitters[0].spot.bone = HEART;
    wisp.clouds[0].visibility = FIRE;

    TBeastMotions<WispPose> motions(wisp, Solve, FOLEY_VOICE_WISP);
    motions.AddCycle("stdidl", 4, [](float phase) { return Hovering(phase); });
    motions.AddCycle("stdalt", 2, [](float phase) { return Hovering(phase, 8); });
    motions.AddCycle("wlkfor", 2.4f, [](float phase) { return Hovering(phase, 14); });
    motions.AddCycle("runfor", 1.2f, [](float phase) { return Hovering(phase, 28); });
    motions.AddCycle("spwrm", 0.9f, [](float phase) { return Hovering(phase, -14); });
    const WispPose ready = Hovering(0, 8);
    WispPose after = BeastAt(ready, 1.05f);
    after.ring.twist = 720;
    motions.AddBlow("attack",
                    {ready,
                     {0.36f, {0, -10, 9}, {-24}, {14}, {-20, 0, 200}, {-25}},
                     {0.52f, {0, 14, -3}, {26}, {-20}, {30, 0, 480}, {45}},
                     after},
                    0.5f);
    motions.AddFalls(ready, {0, {2, -9, 2}, {-22, 12}, {0, 0, 25}, {-25}, {-30}},
                     {0, {0, -6, -12}, {-30, -15}, {20}, {20}, {-10, 20}},
                     {0, {0, -8, -42}, {-86}, {0, 0, 20}, {86}, {-3, 24}});
    // The flame shrinks, and leaves the mask among the tiles.
    ModelSequenceDesc& death = wisp.sequences.Top();
    death.hidden = {{FIRE, 0.7f}};
    death.motions[TAIL].scales = {{0.4f, {1, 1, 1}}, {1.2f, {0.1f, 0.1f, 0.1f}}};
    return wisp;
}
