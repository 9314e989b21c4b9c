#include "Sandbox/Content/Audio/Synth.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Things/Makers.h"

namespace {

enum EBone : uint32_t { HANDLE, HALO };
constexpr float HEAD = 14.5f;

// Rags with pitch, which glow where they have burnt through.
PaintTexel PaintRags(const SurfacePoint& point) {
    PaintTexel texel = FinishWrapped(PaintRgb(0x8A7454), 1.1f)(point);
    const float burnt = PaintStep(11, 15, -point.position.z),
                ember = PaintStep(0.75f - 0.3f * burnt, 0.95f - 0.2f * burnt,
                                  NoiseSolid(point.position * 1.3f, 1));
    texel.color = PaintMix(PaintMix(texel.color, PAINT_INK, 0.7f * burnt), PaintRgb(0xFF8A1E), burnt * ember);
    return texel;
}

CSculpture Sculpt() {
    const Mesh handle = ShapeLoft(
        {{At(0, 0, -8), 0.6f}, {At(0.2f, 0, -3), 0.75f}, {At(-0.15f, 0, 4), 0.85f}, {At(0, 0, 10.5f), 1.2f}},
        {.steps = 2});
    const Mesh grip = ShapeLathe({{0.6f, -3.4f}, {1, -3}, {1.05f, 2.6f}, {0.7f, 3}}, 8);
    const Mesh rags =
        ShapeLathe(OutlineSmooth({{1, 9.6f}, {1.9f, 11.5f}, {2.2f, 14}, {1.5f, 15.8f}, {0, 16.3f}}, 2), 10,
                   MATH_PI)
            .Roughened(1.5f, 0.15f);
    const Mesh bar = ShapeLoft({{At(1.1f, 0, 8), {0.2f, 0.36f}},
                                {At(2, 0, 10.6f), {0.2f, 0.36f}},
                                {At(2.55f, 0, 13.6f), {0.2f, 0.4f}},
                                {At(3.4f, 0, 16.4f), 0}},
                               {.section = OutlineCircle(4), .steps = 2, .isCapped = false});
    const Mesh hoops = ShapeLathe({{1, 7.4f}, {1.4f, 7.5f}, {1.5f, 8.6f}, {1.1f, 8.7f}}, 10) +
                       ShapeLathe({{2.1f, 12.6f}, {2.55f, 12.6f}, {2.7f, 13.4f}, {2.1f, 13.4f}}, 10) +
                       ShapeLathe({{0, -8.9f}, {0.85f, -8.3f}, {0.85f, -7.2f}, {0.5f, -7.1f}}, 8);
    CSculpture torch({256, 256});
    torch.Add(handle, FinishWood(PAINT_WOOD, 0.3f))
        .Add(grip, FinishWrapped(PaintLit(PAINT_LEATHER, -0.25f), 0.9f))
        .Add(rags, PaintRags);
    return torch.Add(bar.Around(AXIS_UP, 5) + hoops, FinishMetal(PaintRgb(0x565A66)));
}

ModelDesc Describe(const Mesh& mesh, FileId texture) {
    constexpr float SECONDS = 2;
    const auto flicker = [](float phase) { return NoiseLayered({phase, 0}, {9, 1}, 2, 2); };
    const auto halo = [&](float phase) {
        return PaintPackColor(PaintRgb(0xFF8830), 0.3f + 0.25f * flicker(phase));
    };
    const ModelSpot head = {At(0, 0, HEAD + 2.5f)};

    ModelDesc torch = {.bones = {{}, {HANDLE, head.position, MODEL_BONE_BILLBOARD}},
                       .sequences = {{.seconds = SECONDS}}};
    torch.meshes = {{mesh, LookPainted(texture)},
                    {ShapeCard(30, 30).Moved(head.position + At(0, 0, -13)).OnBones({HALO}),
                     LookGlow(THINGS_GLOW, ModelKeysOf(SECONDS, 24, halo))}};
    torch.cylinders = {{5, 30, -9}};
    torch.lights = {{head, 0xFFA850, 1, 40, 260,
                     ModelKeysOf(SECONDS, 24, [&](float phase) { return 0.7f + 0.5f * flicker(phase); })}};
    torch.sounds = {{.file = THINGS_SOUND_FIRE, .range = 60, .offset = head.position}};

    // Flames stay near a moving torch, while smoke and embers are left behind.
    const ModelCloudDesc flames = {
        .look = LookSparks(THINGS_FLAMES,
                           {{0, 0x00FFFFFF}, {0.08f, 0x80FFE8D0}, {0.3f, 0x60FFA070}, {0.55f, 0x00FF5020}}),
        .desc = {.scale = 13, .acceleration = AXIS_UP * 40, .lifetime = {0.4f, 0.55f}},
        .emitters = {{head,
                      {.period = 0.04f,
                       .size = {0.8f, 2},
                       .velocity = AXIS_UP * 5,
                       .inherit = {0.85f, 0.95f},
                       .outward = {-1.5f, -1},
                       .random = {0, 1.5f}}}},
        .sizes = {{0, 0.8f}, {0.15f, 1}, {0.55f, 0.45f}},
        .flipbook = {4, 4, 0, 16, 24}};
    const ModelCloudDesc smoke = {
        .look = LookSmoke(THINGS_SMOKE, {{0, 0x00403028}, {0.4f, 0x58585050}, {1.8f, 0x00787880}}),
        .desc = {.scale = 9, .lifetime = {1.4f, 1.8f}},
        .emitters = {{{head.position + AXIS_UP * 6},
                      {.period = 0.14f, .velocity = AXIS_UP * 12, .random = {1, 2.5f}}}},
        .sizes = {{0, 0.6f}, {1.8f, 2.2f}}};
    const ModelCloudDesc embers = {
        .look = LookSparks(THINGS_GLOW, {{0, 0xFFFFE090}, {0.7f, 0xFFFF8020}, {1.2f, 0x00FF3000}}),
        .desc = {.scale = 1.8f, .drag = 0.4f, .lifetime = {0.7f, 1.2f}},
        .emitters = {{head, {.period = 0.11f, .size = {0, 2}, .velocity = AXIS_UP * 17, .random = {3, 7}}}}};
    torch.clouds = {smoke, flames, embers};
    return torch;
}

}  // namespace

const HeldThing TORCH = {THINGS_TORCH, "Torch", Sculpt, Describe,
                         TurnAbout(AXIS_FORWARD, MATH_PI / 4) * TurnAbout(AXIS_X, 0.4f)};

// A low rush of air with crackling wood.
ByteArray MakeFireSound() {
    constexpr float SECONDS = 4.5f;
    CSynth fire(SECONDS);
    fire.AddNoise({.envelope = {.hold = SECONDS}, .frequency = 170})
        .AddNoise({.envelope = {.hold = SECONDS, .gain = 0.05f}, .frequency = 2400, .seed = 2});
    for (int32_t i = 0; i < 70; ++i) {
        const auto chance = [&](int32_t what) { return NoiseHash(i, what, 3); };
        fire.AddNoise({.envelope = {.start = SECONDS * chance(0),
                                    .attack = 0.0005f,
                                    .decay = 0.002f + 0.006f * chance(1),
                                    .gain = 1.6f * std::pow(chance(2), 3.0f)},
                       .frequency = 1200 + 3800 * chance(3),
                       .resonance = 2,
                       .seed = uint32_t(i) + 3});
    }
    return fire.MakeLoop(0.5f).Encode();
}
