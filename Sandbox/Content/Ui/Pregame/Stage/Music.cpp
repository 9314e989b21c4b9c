// The music before the game.
#include <array>
#include <cmath>

#include "Sandbox/Content/Audio/ScriptWriter.h"
#include "Sandbox/Content/Audio/Synth.h"
#include "Sandbox/Content/Ui/Pregame/Stage/Assets.h"
#include "Vq/Ui/Store/Art/StoreMusic.h"

namespace {

// In semitones above the D below middle C.
float Pitch(int semitones) { return 146.83f * std::exp2(static_cast<float>(semitones) / 12); }

// All pieces are in D major, with six beats per bar.
constexpr float BAR_BEATS = 6;
constexpr SynthPartial HORN[] = {{1, 1}, {2, 0.6f}, {3, 0.35f}, {4, 0.12f}};
constexpr SynthPartial REED[] = {{1, 1}, {3, 0.4f}, {5, 0.14f}};
constexpr SynthPartial BELL[] = {{1, 1}, {2, 0.5f}, {3.01f, 0.25f}, {4.2f, 0.1f}};
constexpr SynthPartial FLUTE[] = {{1, 1}, {2, 0.22f}, {3, 0.08f}};

// The notes in the harp's order. The first two are root and fifth.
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
// The harp begins alone, which gives the loop a pause.
constexpr Bar THEME[] = {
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

// A work song in major.
constexpr Bar MORTAR[] = {
    {D_MAJOR, {{{12, 2}, {16, 1}, {19, 3}}}},
    {G_MAJOR, {{{21, 2}, {19, 1}, {17, 3}}}},
    {D_MAJOR, {{{16, 2}, {19, 1}, {16, 3}}}},
    {A_MAJOR, {{{14, 5}}}},
    {D_MAJOR, {{{12, 2}, {16, 1}, {19, 3}}}},
    {B_MINOR, {{{24, 2}, {23, 1}, {21, 3}}}},
    {G_MAJOR, {{{21, 2}, {17, 1}, {21, 3}}}},
    {A_MAJOR, {{{19, 3}, {17, 2}, {14, 1}}}},
    {D_MAJOR, {{{12, 5}}}},
    {A_MAJOR},
};
// Alternates between two chords, like a rocking boat.
constexpr Bar SEAM[] = {
    {E_MINOR, {{{21, 3}, {23, 1}, {24, 2}}}},
    {A_MAJOR, {{{23, 2}, {19, 4}}}},
    {E_MINOR, {{{21, 3}, {26, 2}, {24, 1}}}},
    {A_MAJOR, {{{23, 5}}}},
    {G_MAJOR, {{{24, 3}, {21, 2}, {17, 1}}}},
    {F_SHARP_MINOR, {{{16, 3}, {19, 3}}}},
    {E_MINOR, {{{14, 6}}}},
    {A_MAJOR},
};
// Bells above water, in minor.
constexpr Bar BORDER[] = {
    {B_MINOR, {{{33, 2}, {28, 2}, {24, 2}}}},
    {F_SHARP_MINOR, {{{31, 2}, {28, 2}, {23, 2}}}},
    {G_MAJOR, {{{29, 2}, {24, 2}, {21, 2}}}},
    {F_SHARP_MINOR, {{{28, 6}}}},
    {E_MINOR, {{{26, 2}, {29, 2}, {33, 2}}}},
    {F_SHARP_MINOR, {{{31, 4}, {23, 2}}}},
    {B_MINOR, {{{21, 6}}}},
    {B_MINOR},
};

struct Piece {
    std::span<const Bar> bars;
    float beatSeconds;
    std::span<const SynthPartial> lead;
    bool isLeadStruck = false;
};

void AddBar(CSynth& music, const Piece& piece, const Bar& bar, float start) {
    const float barSeconds = BAR_BEATS * piece.beatSeconds;
    for (float beat = 0; const int note : bar.chord) {
        music.AddTone({.envelope = {.start = start + beat * piece.beatSeconds,
                                    .attack = 0.008f,
                                    .decay = beat ? 0.45f : 0.9f,
                                    .gain = beat ? 0.6f : 0.9f},
                       .frequency = Pitch(note),
                       .partials = SYNTH_STRING});
        ++beat;
    }
    for (const int note : {bar.chord[0], bar.chord[1]})
        music.AddTone({.envelope = {.start = start,
                                    .attack = barSeconds / 3,
                                    .hold = barSeconds / 2,
                                    .decay = 0.4f,
                                    .gain = 0.16f},
                       .frequency = Pitch(note + 12)});
    for (const auto [pitch, beats] : bar.tune) {
        if (!beats) break;
        const float seconds = static_cast<float>(beats) * piece.beatSeconds;
        const SynthEnvelope blown = {.start = start,
                                     .attack = 0.12f,
                                     .hold = seconds - 0.25f,
                                     .decay = 0.14f,
                                     .gain = 0.34f},
                            struck = {.start = start, .decay = 0.8f, .gain = 0.5f};
        music.AddTone({.envelope = piece.isLeadStruck ? struck : blown,
                       .frequency = Pitch(pitch),
                       .partials = piece.lead});
        start += seconds;
    }
}

CSynth Play(const Piece& piece) {
    constexpr float overlap = 2;
    const float barSeconds = BAR_BEATS * piece.beatSeconds;
    const size_t count = piece.bars.size();
    CSynth music(barSeconds * static_cast<float>(count) + overlap);
    // The first bar is repeated at the end, so that MakeLoop can fade it into itself.
    for (size_t bar = 0; bar <= count; ++bar)
        AddBar(music, piece, piece.bars[bar % count], barSeconds * static_cast<float>(bar));
    return music.AddRoom(2, 0.3f).MakeLoop(overlap);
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

// A flute and a harp, for about a minute.
CSynth SynthPregameTheme() { return Play({THEME, 0.6f, FLUTE}); }
// The music of the store's three chapters, each half a minute long.
CSynth SynthMortarMusic() { return Play({MORTAR, 0.42f, HORN}); }
CSynth SynthSeamMusic() { return Play({SEAM, 0.58f, REED}); }
CSynth SynthBorderMusic() { return Play({BORDER, 0.66f, BELL, true}); }

// Loops the piece that the context's key selects, or else the theme, and changes to another one when the key
// changes.
ByteArray MakePregameMusicScript() {
    constexpr std::pair<int32_t, FileId> PIECES[] = {{STORE_MUSIC_CHAPTER_1, SOUND_PREGAME_MORTAR},
                                                     {STORE_MUSIC_CHAPTER_2, SOUND_PREGAME_SEAM},
                                                     {STORE_MUSIC_CHAPTER_3, SOUND_PREGAME_BORDER}};
    constexpr int32_t POLL_MS = 200, FOR_EVER = 0, NONE = -1;
    enum : uint8_t { WANTED, PLAYING };
    CScriptWriter script;
    const int32_t theme = script.Name(SOUND_PREGAME_THEME);
    script.Push(NONE).Store(PLAYING);
    const uint16_t poll = script.Here();
    script.Push(POLL_MS).Do(OP_WAIT).Push(theme).Store(WANTED);
    for (const auto& [key, file] : PIECES)
        script.Do(OP_PUSHEVTARG)
            .Push(key)
            .Do(OP_EQ)
            .If(CScriptWriter().Push(script.Name(file)).Store(WANTED));
    script.Load(WANTED).Load(PLAYING).Do(OP_EQ).Jump(OP_JNZ, poll).Load(WANTED).Store(PLAYING);
    // The three zeros are for a music plug-in.
    script.Push(FOR_EVER).Do(OP_DURATION).Push(0).Push(0).Push(0).Load(WANTED).Do(OP_MUSIC);
    return script.Jump(OP_JMP, poll).Save();
}
