// Reads a melody with its chords in ABC notation, as far as the sandbox's tunes use it.
//
//     const MusicScore score = MusicReadScore(R"("D"A2d f2e | "G"d3 B3 |)", 2);  // the key has two sharps
//
// Lengths count eighth notes. Pitches count semitones as in MIDI, where 60 is middle C.
#pragma once

#include <string_view>

#include "Base/Rtl/Array.h"

struct MusicNote {
    int pitch;
    float start, length;
};
struct MusicChord {
    float start, length;
    int root;   // 0 to 11, from C
    int third;  // 3 in minor, 4 in major

    bool Has(int pitch) const;
};
struct MusicScore {
    TArray<MusicNote> notes;
    TArray<MusicChord> chords;
    float length = 0;
    int sharps = 0;  // of the key; flats are negative

    const MusicChord& GetChord(float time) const;
    // The next note of the key below `pitch`.
    int StepDown(int pitch) const;
};
// Accidentals are good for one note only.
MusicScore MusicReadScore(std::string_view abc, int sharps);
