// Sounds of handling items.
#include "Sandbox/Content/Audio/Synth.h"

namespace {

CSynth Rustle(float seconds, float frequency, float gain) {
    return CSynth(seconds).AddNoise(
        {.envelope = {.attack = 0.02f, .decay = 0.05f, .gain = gain}, .frequency = frequency, .glide = -3});
}

struct Fitting {
    float frequency;
    std::span<const SynthPartial> partials;
};
constexpr Fitting HAMMER = {210, SYNTH_METAL}, BOW = {330, SYNTH_STRING}, GLAIVE = {420, SYNTH_METAL},
                  STAFF = {260, SYNTH_WOOD}, BLADE = {620, SYNTH_METAL};

// A fitting slides on, and a pin locks it. Grips sound softer and lower than heads.
CSynth Fit(const Fitting& fitting, bool isGrip) {
    const float pitch = fitting.frequency * (isGrip ? 0.75f : 1), ring = isGrip ? 0.05f : 0.12f;
    return CSynth(0.6f)
        .AddNoise(
            {.envelope = {.attack = 0.05f, .decay = 0.03f, .gain = 0.4f}, .frequency = 1800, .glide = 3})
        .AddTone(
            {.envelope = {.start = 0.14f, .decay = ring}, .frequency = pitch, .partials = fitting.partials})
        .AddTone({.envelope = {.start = 0.24f, .decay = ring / 2, .gain = 0.6f},
                  .frequency = pitch * 1.5f,
                  .partials = fitting.partials})
        .AddRoom(0.25f, 0.12f);
}

}  // namespace

// Leather, and a buckle.
CSynth SynthItemWorn() {
    return Rustle(0.4f, 1600, 0.8f)
        .AddTone({.envelope = {.start = 0.13f, .decay = 0.03f, .gain = 0.5f},
                  .frequency = 1150,
                  .partials = SYNTH_METAL});
}
CSynth SynthItemMoved() {
    return Rustle(0.25f, 900, 0.5f)
        .AddTone({.envelope = {.start = 0.04f, .decay = 0.03f}, .frequency = 140, .partials = SYNTH_WOOD});
}
// Drops with rising pitches.
CSynth SynthItemDyed() {
    CSynth drops = Rustle(0.7f, 700, 0.4f);
    for (const float drop : {0.0f, 0.09f, 0.2f})
        drops.AddTone(
            {.envelope = {.start = 0.08f + drop, .decay = 0.04f}, .frequency = 420 + 900 * drop, .glide = 9});
    return drops.AddRoom(0.2f, 0.15f);
}
CSynth SynthToolUsed() {
    CSynth strokes(0.5f);
    for (const float start : {0.0f, 0.13f})
        strokes
            .AddTone(
                {.envelope = {.start = start, .decay = 0.05f}, .frequency = 880, .partials = SYNTH_METAL})
            .AddNoise({.envelope = {.start = start, .decay = 0.01f, .gain = 0.3f}, .frequency = 3200});
    return strokes.AddRoom(0.2f, 0.1f);
}

CSynth SynthUpgrade() { return Fit({500, SYNTH_WOOD}, false); }
CSynth SynthUpgradeHammerHead() { return Fit(HAMMER, false); }
CSynth SynthUpgradeHammerGrip() { return Fit(HAMMER, true); }
CSynth SynthUpgradeBowNock() { return Fit(BOW, false); }
CSynth SynthUpgradeBowGrip() { return Fit(BOW, true); }
CSynth SynthUpgradeGlaiveSocket() { return Fit(GLAIVE, false); }
CSynth SynthUpgradeGlaiveGrip() { return Fit(GLAIVE, true); }
CSynth SynthUpgradeStaffCollar() { return Fit(STAFF, false); }
CSynth SynthUpgradeStaffGrip() { return Fit(STAFF, true); }
CSynth SynthUpgradeBladeGuard() { return Fit(BLADE, false); }
CSynth SynthUpgradeBladeGrip() { return Fit(BLADE, true); }
