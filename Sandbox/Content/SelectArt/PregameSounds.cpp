// What is heard before the game.
#include <cmath>

#include "Sandbox/Content/Audio/Synth.h"

namespace {

// In semitones from the D below middle C.
float Pitch(int semitones) { return 146.83f * std::exp2(static_cast<float>(semitones) / 12); }

}  // namespace

CSynth SynthPregameOpening() {
    CSynth bell(3);
    for (const int note : {0, 7, 12})
        bell.AddTone({.envelope = {.start = 0.02f * static_cast<float>(note), .attack = 0.05f, .decay = 0.5f},
                      .frequency = Pitch(note),
                      .partials = SYNTH_STRING});
    return bell.AddRoom(1.5f, 0.3f);
}

// A harp that walks slowly through four chords.
CSynth SynthPregameMusic() {
    constexpr int chords[][6] = {
        {0, 7, 12, 16, 21, 19}, {-3, 4, 12, 16, 19, 16}, {-7, 0, 9, 16, 17, 12}, {-5, 2, 11, 14, 19, 14}};
    constexpr float step = 0.6f, overlap = 2;
    CSynth harp(step * 24 + overlap);
    for (float start = 0; const auto& chord : chords)
        for (const int note : chord)
            harp.AddTone({.envelope = {.start = std::exchange(start, start + step),
                                       .attack = 0.008f,
                                       .decay = note < 4 ? 0.9f : 0.45f},
                          .frequency = Pitch(note),
                          .partials = SYNTH_STRING});
    return harp.AddRoom(2, 0.3f).MakeLoop(overlap);
}
