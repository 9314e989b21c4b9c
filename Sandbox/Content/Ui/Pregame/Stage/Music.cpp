// The music before the game.
#include <cmath>

#include "Sandbox/Content/Audio/ScriptWriter.h"
#include "Sandbox/Content/Audio/Synth.h"
#include "Sandbox/Content/Music/Tune.h"
#include "Sandbox/Content/Ui/Pregame/Stage/Assets.h"
#include "Vq/Ui/Store/Art/StoreMusic.h"

namespace {

// In semitones above the D below middle C.
float Pitch(int semitones) { return 146.83f * std::exp2(static_cast<float>(semitones) / 12); }

// All pieces have six quarter notes per bar, and repeat. The harp begins alone, which gives them a pause.
constexpr std::string_view THEME_START = R"("D"z12 | "Bm"z12 | "G"z12 | "A"z12 |)";
constexpr std::string_view THEME = R"(
    "D"A6d4e2 | "Bm"f8e2d2 | "G"B6d4B2 | "A"A10z2 |
    "Bm"B4d2f6 | "F#m"a8f4 | "G"g6f2d4 | "A"e10z2 |
    "Em"B4e4g4 | "A"f4e6c2 | "D"d12 |)";
constexpr std::string_view THEME_TURN = R"(
    "G"b8a2g2 | "D"a6f2d4 | "Em"g8f2e2 | "Bm"f6d2B4 |
    "G"B4d4g4 | "D"f6e2d4 | "Em"g6 "A"e4c2 | "D"d12 |)";
// A work song.
constexpr std::string_view MORTAR = R"(
    "D"D4F2A6 | "G"B4A2G6 | "D"F4A2F6 | "A"E10z2 |
    "D"D4F2A6 | "Bm"d4c2B6 | "G"B4G2B6 | "A"A6G4E2 |
    "D"D10z2 | "A"z12 |)";
// Alternates between two chords, like a rocking boat.
constexpr std::string_view SEAM = R"(
    "Em"B6c2d4 | "A"c4A8 | "Em"B6e4d2 | "A"c10z2 |
    "G"d6B4G2 | "F#m"F6A6 | "Em"E12 | "A"z12 |)";
// Bells above water.
constexpr std::string_view BORDER = R"(
    "Bm"b4f4d4 | "F#m"a4f4c4 | "G"g4d4B4 | "F#m"f12 |
    "Em"e4g4b4 | "F#m"a8c4 | "Bm"B12 | "Bm"z12 |)";

ByteArray Loop(std::span<const MusicVerse> verses, float eighthSeconds) {
    return MusicMake({.verses = verses,
                      .sharps = 2,
                      .eighthSeconds = eighthSeconds,
                      .harp = "0-1-2-3-4-3-",
                      .isLoop = true});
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

ByteArray MakePregameTheme() {
    constexpr uint32_t STRINGS = MUSIC_WITH_STRINGS;
    constexpr MusicVerse VERSES[] = {{THEME_START, MUSIC_FLUTE},
                                     {THEME, MUSIC_FLUTE, STRINGS},
                                     {THEME_TURN, MUSIC_DULCIMER, STRINGS | MUSIC_WITH_PASSING},
                                     {THEME, MUSIC_FLUTE, STRINGS | MUSIC_WITH_SECOND}};
    return Loop(VERSES, 0.28f);
}
// The music of the store's three chapters.
ByteArray MakeMortarMusic() {
    constexpr MusicVerse VERSES[] = {{MORTAR, MUSIC_HORN},
                                     {MORTAR, MUSIC_HORN, MUSIC_WITH_STRINGS | MUSIC_WITH_PASSING}};
    return Loop(VERSES, 0.21f);
}
ByteArray MakeSeamMusic() {
    constexpr MusicVerse VERSES[] = {{SEAM, MUSIC_REED}, {SEAM, MUSIC_REED, MUSIC_WITH_STRINGS}};
    return Loop(VERSES, 0.29f);
}
ByteArray MakeBorderMusic() {
    constexpr MusicVerse VERSES[] = {{BORDER, MUSIC_BELL}, {BORDER, MUSIC_BELL, MUSIC_WITH_STRINGS}};
    return Loop(VERSES, 0.33f);
}

// Repeats the piece that the context's key selects, or else the theme, and changes to another one when the
// key changes. It ends when other music takes the place of its own, as when the screen before the game comes
// anew and plays this once more.
ByteArray MakePregameMusicScript() {
    constexpr std::pair<int32_t, FileId> PIECES[] = {{STORE_MUSIC_CHAPTER_1, SOUND_PREGAME_MORTAR},
                                                     {STORE_MUSIC_CHAPTER_2, SOUND_PREGAME_SEAM},
                                                     {STORE_MUSIC_CHAPTER_3, SOUND_PREGAME_BORDER}};
    constexpr int32_t POLL_MS = 200, FOR_EVER_MS = INT32_MAX, NONE = -1;
    enum : uint8_t { WANTED, PLAYING };
    CScriptWriter script;
    const int32_t theme = script.Name(SOUND_PREGAME_THEME);
    script.Push(NONE).Store(PLAYING);
    const uint16_t poll = script.Here();
    script.Push(POLL_MS).Do(OP_WAIT).Push(theme).Store(WANTED);
    script.Load(PLAYING).Push(NONE).Do(OP_NE).Do(OP_PUSHMUSIC).Do(OP_NE).If(CScriptWriter().Do(OP_END));
    for (const auto& [key, file] : PIECES)
        script.Do(OP_PUSHEVTARG)
            .Push(key)
            .Do(OP_EQ)
            .If(CScriptWriter().Push(script.Name(file)).Store(WANTED));
    script.Load(WANTED).Load(PLAYING).Do(OP_EQ).Jump(OP_JNZ, poll).Load(WANTED).Store(PLAYING);
    // The three zeros are for a music plug-in.
    script.Push(FOR_EVER_MS).Do(OP_DURATION).Push(0).Push(0).Push(0).Load(WANTED).Do(OP_MUSIC);
    return script.Jump(OP_JMP, poll).Save();
}
