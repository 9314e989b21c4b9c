#include "Sandbox/Content/Things/Makers.h"

namespace {

enum EBone : uint32_t { SHAFT, CRYSTAL, HALO };
constexpr float NECK = 25, HEART = 35;
constexpr uint32_t PRONGS = 3;
constexpr Coord3f PRONG_TIP = At(2.6f, 3, 44);
constexpr PaintColor STORM = PaintRgb(0x48B4F0), BARK = PaintRgb(0x7C5338);

CSculpture Sculpt() {
    // Three strands of wood that are grown together.
    Outline strands = OutlineCircle(9);
    for (size_t i = 0; i < strands.Count(); i += 3) strands[i] *= 0.62f;
    const Mesh shaft = ShapeLoft({{At(0, 0, -33), 0.7f},
                                  {At(0.5f, 0.3f, -20), 0.85f, {}, 1.5f},
                                  {At(-0.2f, 0, -7), 0.95f, {}, 3},
                                  {At(0, 0, 6), 0.95f, {}, 4.5f},
                                  {At(-0.7f, 0.4f, 16), 1.1f, {}, 6.5f},
                                  {At(0, 0, NECK + 1), 1.5f, {}, 8.5f}},
                                 {.section = strands, .steps = 4, .creaseRadians = MATH_PI});
    const Mesh prong =
        ShapeLoft({{At(0.3f, 0, NECK - 1), 1.1f},
                   {At(2, -1.6f, 28.5f), 1.15f},
                   {At(5.4f, -1.2f, 33), 0.95f},
                   {At(5, 1.8f, 38.5f), 0.7f},
                   {At(2.7f, 2.4f, 41.5f), 0.42f},
                   {PRONG_TIP, 0}},
                  {.section = OutlineCircle(6), .steps = 3, .isCapped = false, .creaseRadians = MATH_PI});
    const Mesh collar = ShapeLathe(
        {{0.9f, -1.3f}, {1.55f, -1}, {1.35f, -0.4f}, {1.45f, 0.5f}, {1.95f, 1.1f}, {1.2f, 1.5f}}, 10);
    const Mesh ferrule =
        ShapeLathe({{0, -37}, {0.75f, -34.5f}, {1.15f, -33.4f}, {0.85f, -33}, {1, -31.2f}, {0.5f, -31}}, 8);
    const Mesh rings = ShapeTorus(1.1f, 0.35f, 8, 5).Moved(At(0, 0, 5)) +
                       ShapeTorus(1.1f, 0.35f, 8, 5).Moved(At(-0.2f, 0, -5));
    const Mesh grip = ShapeLoft({{At(-0.2f, 0, -5), 1.15f}, {At(0, 0, 5), 1.15f}}, {.isCapped = false});
    const Mesh crystal = ShapeLathe({{0, -4.2f}, {1.9f, -1}, {1.7f, 1.8f}, {0, 4.4f}}, 5, 0)
                             .Moved(At(0, 0, HEART))
                             .OnBones({CRYSTAL});

    CSculpture staff({512, 256});
    const Finish wood = [bark = FinishWood(BARK, 0.3f)](const SurfacePoint& point) {
        PaintTexel texel = bark(point);
        texel.color =
            PaintMix(texel.color, PaintLit(STORM, 0.3f), 0.75f * PaintStep(36, 44, -point.position.z));
        return texel;
    };
    staff.Add(shaft + prong.Around(AXIS_UP, PRONGS), wood).Add(grip, FinishWrapped(PaintRgb(0x35407A)));
    return staff
        .Add(collar.Scaled(1.2f).Moved(At(-0.15f, 0.1f, NECK - 1.7f)) + ferrule + rings,
             FinishMetal(PAINT_BRASS))
        .Add(crystal, FinishGem(STORM), 1.3f);
}

ModelDesc Describe(const Mesh& mesh, FileId texture) {
    constexpr float SECONDS = 4;
    const auto wave = [](float phase) { return 0.5f + 0.5f * std::sin(4 * MATH_PI * phase); };
    const auto isCrystal = [](const Coord3f& at) {
        return std::hypot(at.x, at.y) < 1.9f && std::abs(at.z + HEART) < 3;
    };
    const auto glow = [&](float phase) {
        return Coord4f{0.08f + 0.1f * wave(phase), 0.2f + 0.15f * wave(phase), 0.35f, 0};
    };

    ModelDesc staff = {
        .bones = {{}, {SHAFT, At(0, 0, HEART)}, {CRYSTAL, At(0, 0, HEART), MODEL_BONE_BILLBOARD}}};
    staff.meshes = {{mesh.Where(std::not_fn(isCrystal)), LookLustre(texture)},
                    {mesh.Where(isCrystal), LookLustre(texture, ModelKeysOf(SECONDS, 16, glow))},
                    {ShapeCard(24, 24).Moved(At(0, 0, HEART - 12)).OnBones({HALO}),
                     LookGlow(THINGS_GLOW, {{0, PaintPackColor(STORM, 0.8f)}})}};
    staff.cylinders = {{7, -PRONG_TIP.z, -37}};
    staff.sequences.Add(
        {MODEL_SEQUENCE_REST,
         SECONDS,
         {{CRYSTAL,
           ModelKeysOf(SECONDS, 16, [](float phase) { return TurnAbout(AXIS_UP, 2 * MATH_PI * phase); }),
           ModelKeysOf(SECONDS, 16, [&](float phase) { return AXIS_UP * wave(phase); })}}});

    const ModelSpot heart = {At(0, 0, HEART), CRYSTAL};
    ModelLightningDesc lightning = {
        LookSparks(THINGS_BOLT, {{0, 0xFFFFFFFF}, {0.08f, 0xFF9CD8FF}, {0.3f, 0x004070FF}}),
        {.lifetime = {0.18f, 0.3f}, .strikeRate = 18, .segmentCount = 7, .halfWidth = 0.55f, .jitter = 0.16f},
        {{heart, GR_LIGHTNING_BALL, {0, 1}, 0.07f}},
        {{heart, GR_LIGHTNING_BALL, {8, 10}}}};
    for (float i = 0; i < PRONGS; ++i)
        lightning.targets.Add({{TurnAbout(AXIS_UP, 2 * MATH_PI * i / PRONGS).Apply(PRONG_TIP)}});
    staff.lightning = {lightning};
    return staff;
}

}  // namespace

const HeldThing STAFF = {
    THINGS_STAFF, "Staff", Sculpt, Describe, TurnAbout(AXIS_FORWARD, MATH_PI / 4) * TurnAbout(AXIS_X, 1),
    POSE_ON_SIDE};
