#include "Sandbox/Content/Audio/Synth.h"

// A breath, and two soft plucked notes that rise like a question.
CSynth SynthWhisper() {
    CSynth call(0.9f);
    call.AddNoise(
        {.envelope = {.attack = 0.04f, .decay = 0.05f, .gain = 0.15f}, .frequency = 3200, .glide = 2});
    call.AddTone({.envelope = {.start = 0.05f, .decay = 0.14f}, .frequency = 784, .partials = SYNTH_STRING});
    call.AddTone({.envelope = {.start = 0.17f, .decay = 0.2f}, .frequency = 1175, .partials = SYNTH_STRING});
    return call.AddRoom(0.6f, 0.12f);
}
