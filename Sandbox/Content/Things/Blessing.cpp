// A circle of signs appears on the ground, light rises from it in two veils, and sparks wind upwards around
// its centre.
#include "Sandbox/Content/Audio/Synth.h"
#include "Sandbox/Content/Things/Makers.h"

namespace {

enum EBone : uint32_t { GROUND, CIRCLE, VEIL, INNER_VEIL, WHIRL };
constexpr float SECONDS = 2.2f, RADIUS = 42;
constexpr PaintColor GOLDEN = PaintRgb(0xFFD470), MINT = PaintRgb(0x78F0B0);

ModelLook Fading(FileId texture, const PaintColor& color, float strength, float from, float to) {
    ModelLook look =
        LookGlow(texture, ModelKeysOf(SECONDS, 22, [&](float phase) {
                     return PaintPackColor(color, strength * PaintStep(from, from + 0.15f, phase) *
                                                      PaintStep(to, to - 0.35f, phase));
                 }));
    look.bits |= MDLEXP_MTL_COLOR_BY_SEQUENCE;
    look.layers[0].flags |= GR_TEXFLAG_CLAMP_V;
    return look;
}

Mesh Veil(float radius, float height) {
    return ShapeLathe({{radius * 1.15f, height}, {radius, 1}}, 24).Mapped();
}

TModelKeys<Turn> Spin(float turns) {
    return ModelKeysOf(SECONDS, 44,
                       [=](float phase) { return TurnAbout(AXIS_UP, 2 * MATH_PI * turns * phase); });
}

}  // namespace

ByteArray MakeBlessing() {
    constexpr uint32_t SPARKS = 1;
    ModelDesc spell = {.bones = {{}, {GROUND}, {GROUND}, {GROUND}, {GROUND}},
                       .cylinders = {{RADIUS, 90, 0}},
                       .linkKey = THINGS_POINT_ORIGIN};
    spell.skeletonClass = MODEL_CLASS_AT_PARENT_POSITION;
    const Mesh circle =
        ShapeCard(2 * RADIUS, 2 * RADIUS).Turned(AXIS_X, -MATH_PI / 2).Moved(At(0, RADIUS, 1));
    spell.meshes = {
        {circle.OnBones({CIRCLE}), Fading(THINGS_RUNES, GOLDEN, 1, 0, 1)},
        {Veil(0.92f * RADIUS, 40).OnBones({VEIL}), Fading(THINGS_RAYS, GOLDEN, 0.7f, 0.1f, 0.95f)},
        {Veil(0.5f * RADIUS, 95).OnBones({INNER_VEIL}), Fading(THINGS_RAYS, MINT, 0.6f, 0.2f, 0.9f)}};

    ModelCloudDesc sparks = {
        .look = LookSparks(
            THINGS_SPARK, {{0, 0xC0FFFFE0}, {0.2f, PaintPackColor(GOLDEN)}, {0.9f, PaintPackColor(MINT, 0)}}),
        .desc = {.scale = 9, .acceleration = AXIS_UP * 14, .lifetime = {0.6f, 0.9f}},
        .emitters = {},
        .sizes = {{0, 1.2f}, {0.2f, 0.7f}, {0.9f, 0.3f}},
        .visibility = SPARKS};
    for (const float x : {-24, 24})
        sparks.emitters.Add({{At(x, 0, 3), WHIRL},
                             {.shape = GR_CLOUD_SPHERE, .period = 0.02f, .size = {0, 4}, .random = {3, 10}}});
    spell.clouds = {sparks};
    spell.lights = {
        {{At(0, 0, 30)}, PaintPackColor(GOLDEN), 0, 40, 200, {{0, 0}, {0.6f, 0.8f}, {SECONDS, 0}}}};

    const auto open = [](float phase) {
        return Coord3f{1, 1, 1} * (0.3f + 0.7f * PaintStep(-0.2f, 0.2f, phase));
    };
    const auto rise = [](float phase) { return Coord3f{1, 1, 0.1f + 0.9f * PaintStep(0.1f, 0.5f, phase)}; };
    spell.sequences.Add({.seconds = SECONDS,
                         .motions = {{CIRCLE, Spin(0.15f), {}, ModelKeysOf(SECONDS, 22, open)},
                                     {VEIL, Spin(0.15f), {}, ModelKeysOf(SECONDS, 22, rise)},
                                     {INNER_VEIL, Spin(-0.4f), {}, ModelKeysOf(SECONDS, 22, rise)},
                                     {WHIRL, Spin(2.5f), {{0.2f, {}}, {1.7f, AXIS_UP * 80}}}},
                         .sounds = {{THINGS_SOUND_BLESSING}},
                         .hidden = {{SPARKS, 1.7f}}});
    return ModelWrite(spell);
}

// A rising breath, and a chord of small bells, one after the other.
ByteArray MakeBlessingSound() {
    CSynth sound(2.8f);
    sound.AddNoise({.envelope = {.attack = 0.6f, .decay = 0.4f, .gain = 0.35f},
                    .frequency = 700,
                    .glide = 1.6f,
                    .resonance = 3});
    float start = 0.15f;
    for (const float frequency : {523.3f, 659.3f, 784.0f, 987.8f, 1318.5f}) {
        sound.AddTone({.envelope = {.start = start, .attack = 0.01f, .decay = 0.45f, .gain = 0.5f},
                       .frequency = frequency,
                       .partials = SYNTH_STRING});
        start += 0.16f;
    }
    return sound.AddRoom(1.4f, 0.25f).Encode();
}
