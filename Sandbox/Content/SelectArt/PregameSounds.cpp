// What is heard before the game.
#include <array>
#include <cmath>

#include "Sandbox/Content/Audio/Synth.h"

namespace {

// In semitones from the D below middle C.
float Pitch(int semitones) { return 146.83f * std::exp2(static_cast<float>(semitones) / 12); }

// The music is in D major, with six beats to the bar.
constexpr float BEAT_SECONDS = 0.6f, BAR_SECONDS = 6 * BEAT_SECONDS;
constexpr SynthPartial FLUTE[] = {{1, 1}, {2, 0.22f}, {3, 0.08f}};

// As the harp walks through them. The first two notes are root and fifth.
using Chord = std::array<int, 6>;
constexpr Chord D_MAJOR = {0, 7, 12, 16, 19, 16}, B_MINOR = {-3, 4, 9, 12, 16, 12},
                G_MAJOR = {-7, 0, 5, 9, 12, 9}, A_MAJOR = {-5, 2, 7, 11, 14, 11},
                E_MINOR = {-10, -3, 2, 5, 9, 5}, F_SHARP_MINOR = {-8, -1, 4, 7, 11, 7};

struct Note {
    int pitch, beats;
};
struct Bar {
    Chord chord;
    std::array<Note, 3> tune = {};
};
// The harp begins alone, so that the loop has a place to breathe.
constexpr Bar BARS[] = {
    {D_MAJOR},
    {B_MINOR},
    {G_MAJOR},
    {A_MAJOR},
    {D_MAJOR, {{{19, 3}, {24, 2}, {26, 1}}}},
    {B_MINOR, {{{28, 4}, {26, 1}, {24, 1}}}},
    {G_MAJOR, {{{21, 3}, {24, 2}, {21, 1}}}},
    {A_MAJOR, {{{19, 5}}}},
    {B_MINOR, {{{21, 2}, {24, 1}, {28, 3}}}},
    {F_SHARP_MINOR, {{{31, 4}, {28, 2}}}},
    {G_MAJOR, {{{29, 3}, {28, 1}, {24, 2}}}},
    {A_MAJOR, {{{26, 5}}}},
    {E_MINOR, {{{21, 2}, {26, 2}, {29, 2}}}},
    {A_MAJOR, {{{28, 2}, {26, 3}, {23, 1}}}},
    {D_MAJOR, {{{24, 6}}}},
    {G_MAJOR},
};

void AddBar(CSynth& music, const Bar& bar, float start) {
    for (float beat = 0; const int note : bar.chord) {
        music.AddTone({.envelope = {.start = start + beat * BEAT_SECONDS,
                                    .attack = 0.008f,
                                    .decay = beat ? 0.45f : 0.9f,
                                    .gain = beat ? 0.6f : 0.9f},
                       .frequency = Pitch(note),
                       .partials = SYNTH_STRING});
        ++beat;
    }
    for (const int note : {bar.chord[0], bar.chord[1]})
        music.AddTone(
            {.envelope = {.start = start, .attack = 1.2f, .hold = 1.8f, .decay = 0.4f, .gain = 0.16f},
             .frequency = Pitch(note + 12)});
    for (const auto [pitch, beats] : bar.tune) {
        if (!beats) break;
        const float seconds = static_cast<float>(beats) * BEAT_SECONDS;
        music.AddTone(
            {.envelope =
                 {.start = start, .attack = 0.12f, .hold = seconds - 0.25f, .decay = 0.14f, .gain = 0.34f},
             .frequency = Pitch(pitch),
             .partials = FLUTE});
        start += seconds;
    }
}

}  // namespace

CSynth SynthPregameOpening() {
    CSynth bell(3);
    for (const int note : {0, 7, 12})
        bell.AddTone({.envelope = {.start = 0.02f * static_cast<float>(note), .attack = 0.05f, .decay = 0.5f},
                      .frequency = Pitch(note),
                      .partials = SYNTH_STRING});
    return bell.AddRoom(1.5f, 0.3f);
}

// A flute over a harp, for about a minute.
CSynth SynthPregameMusic() {
    constexpr float overlap = 2;
    CSynth music(BAR_SECONDS * std::size(BARS) + overlap);
    // The first bar comes again at the end, so that the seam fades it into itself.
    for (size_t bar = 0; bar <= std::size(BARS); ++bar)
        AddBar(music, BARS[bar % std::size(BARS)], BAR_SECONDS * static_cast<float>(bar));
    return music.AddRoom(2, 0.3f).MakeLoop(overlap);
}
