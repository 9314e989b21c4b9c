// The sounds of the guild window.
#include "Sandbox/Content/Audio/Synth.h"

// A short fanfare with a long last note.
CSynth SynthGuildJoined() {
    CSynth fanfare(1.8f);
    const struct {
        float start, frequency, decay;
    } notes[] = {{0, 392, 0.12f}, {0.14f, 523, 0.12f}, {0.28f, 659, 0.12f}, {0.42f, 784, 0.6f}};
    for (const auto& [start, frequency, decay] : notes)
        for (const float octave : {1.0f, 0.5f})
            fanfare.AddTone({.envelope = {.start = start, .attack = 0.02f, .decay = decay, .gain = 0.5f},
                             .frequency = frequency * octave,
                             .partials = SYNTH_STRING});
    return fanfare.AddRoom(0.3f, 0.2f);
}
