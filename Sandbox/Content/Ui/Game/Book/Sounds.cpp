// Sounds of paper: turning one page, flicking through several, and a page that settles.
#include "Sandbox/Content/Audio/Synth.h"

namespace {

// A rustle that rises while the page is lifted, and ends when it falls.
void AddLeaf(CSynth& clip, float start, float gain, uint32_t seed) {
    clip.AddNoise({.envelope = {.start = start, .attack = 0.07f, .decay = 0.05f, .gain = 0.7f * gain},
                   .frequency = 2300,
                   .glide = 3,
                   .seed = seed})
        .AddNoise({.envelope = {.start = start + 0.05f, .attack = 0.03f, .decay = 0.07f, .gain = 0.4f * gain},
                   .frequency = 5200,
                   .glide = -2,
                   .resonance = 0.5f,
                   .seed = seed + 1})
        .AddNoise({.envelope = {.start = start + 0.17f, .attack = 0.004f, .decay = 0.03f, .gain = gain},
                   .frequency = 900,
                   .seed = seed + 2});
}

}  // namespace

CSynth SynthBookPage() {
    CSynth clip(0.5f);
    AddLeaf(clip, 0, 1, 1);
    return clip.AddRoom(0.25f, 0.08f);
}

CSynth SynthBookRiffle() {
    CSynth clip(0.9f);
    for (uint32_t leaf = 0; leaf < 9; ++leaf) {
        const float late = static_cast<float>(leaf);
        clip.AddNoise({.envelope = {.start = 0.045f * late, .attack = 0.004f, .decay = 0.018f, .gain = 0.55f},
                       .frequency = 2100 + 190 * late,
                       .seed = 10 + leaf});
    }
    AddLeaf(clip, 0.38f, 0.8f, 30);
    return clip.AddRoom(0.25f, 0.08f);
}

CSynth SynthBookLay() {
    return CSynth(0.35f)
        .AddNoise(
            {.envelope = {.attack = 0.05f, .decay = 0.05f, .gain = 0.6f}, .frequency = 1700, .glide = -4})
        .AddNoise(
            {.envelope = {.start = 0.1f, .attack = 0.003f, .decay = 0.035f}, .frequency = 620, .seed = 5})
        .AddRoom(0.2f, 0.08f);
}

// Boards and leather: a cover that opens onto a table, and one that closes on its pages.
CSynth SynthBookOpen() {
    CSynth clip(0.6f);
    clip.AddNoise(
        {.envelope = {.attack = 0.09f, .decay = 0.05f, .gain = 0.35f}, .frequency = 700, .glide = 2});
    clip.AddTone({.envelope = {.start = 0.14f, .decay = 0.04f, .gain = 0.7f},
                  .frequency = 120,
                  .partials = SYNTH_WOOD});
    AddLeaf(clip, 0.16f, 0.6f, 40);
    return clip.AddRoom(0.3f, 0.1f);
}
CSynth SynthBookClose() {
    return CSynth(0.45f)
        .AddNoise(
            {.envelope = {.attack = 0.07f, .decay = 0.02f, .gain = 0.4f}, .frequency = 1500, .glide = -3})
        .AddTone({.envelope = {.start = 0.09f, .decay = 0.05f}, .frequency = 96, .partials = SYNTH_WOOD})
        .AddNoise(
            {.envelope = {.start = 0.09f, .attack = 0.002f, .decay = 0.03f, .gain = 0.7f}, .frequency = 420})
        .AddRoom(0.3f, 0.12f);
}
