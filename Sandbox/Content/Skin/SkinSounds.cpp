// The interface's sounds: wood, parchment and glass, short and in one key. Asset tables use them like this:
//
//     sound  SOUND_NAME_TYPED  0x130010  SynthUiClick
#include "Sandbox/Content/Audio/Synth.h"

namespace {

constexpr SynthPartial GLASS[] = {{1, 1}, {2, 0.18f}, {4.2f, 0.08f}};

// Soft strokes on glass, one after the other.
CSynth Chime(std::initializer_list<float> notes, float step, float decay) {
    CSynth chime(step * static_cast<float>(notes.size()) + 6 * decay);
    float start = 0;
    for (const float note : notes)
        chime.AddTone(
            {.envelope = {.start = std::exchange(start, start + step), .attack = 0.004f, .decay = decay},
             .frequency = note,
             .partials = GLASS});
    return chime.AddRoom(4 * decay, 0.15f);
}

constexpr float D4 = 293.7f, A4 = 440, A5 = 880;

}  // namespace

CSynth SynthUiClick() {
    return CSynth(0.12f)
        .AddTone({.envelope = {.decay = 0.014f}, .frequency = A5, .partials = SYNTH_WOOD})
        .AddNoise({.envelope = {.decay = 0.004f, .gain = 0.25f}, .frequency = 3000});
}
// Parchment that slides over a table.
CSynth SynthUiOpen() {
    return CSynth(0.3f).AddNoise(
        {.envelope = {.attack = 0.06f, .decay = 0.04f}, .frequency = 1400, .glide = 4});
}
CSynth SynthUiRefuse() { return Chime({A4, D4}, 0.09f, 0.06f); }
CSynth SynthUiNotice() { return Chime({A5}, 0, 0.2f); }
