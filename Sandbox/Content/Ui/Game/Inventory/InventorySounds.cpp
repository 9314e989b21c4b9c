// Sounds of picking up a tool.
#include "Sandbox/Content/Audio/Synth.h"

// A stopper, and the liquid in the bottle.
CSynth SynthDyeTaken() {
    return CSynth(0.4f)
        .AddTone({.envelope = {.decay = 0.03f}, .frequency = 520, .glide = 6, .partials = SYNTH_WOOD})
        .AddTone({.envelope = {.start = 0.1f, .decay = 0.05f, .gain = 0.5f}, .frequency = 760, .glide = 5})
        .AddRoom(0.2f, 0.12f);
}
CSynth SynthKitTaken() {
    return CSynth(0.4f)
        .AddNoise({.envelope = {.attack = 0.02f, .decay = 0.04f, .gain = 0.5f}, .frequency = 1100})
        .AddTone({.envelope = {.start = 0.07f, .decay = 0.05f, .gain = 0.6f},
                  .frequency = 640,
                  .partials = SYNTH_METAL})
        .AddTone({.envelope = {.start = 0.13f, .decay = 0.06f, .gain = 0.5f},
                  .frequency = 830,
                  .partials = SYNTH_METAL})
        .AddRoom(0.2f, 0.1f);
}
