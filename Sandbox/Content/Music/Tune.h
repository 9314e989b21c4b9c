// Arranges a melody for a band: it adds the accompaniment, and varies what is repeated.
//
//     constexpr MusicVerse VERSES[] = {{DANCE, MUSIC_LUTE}, {DANCE, MUSIC_FLUTE, MUSIC_WITH_STRINGS}};
//     return MusicMake({.verses = VERSES, .sharps = 2, .eighthSeconds = 0.25f, .harp = "012343"});
#pragma once

#include <span>
#include <string_view>

#include "Sandbox/Content/Music/Band.h"
#include "Sandbox/Content/Music/Score.h"

enum EMusicWith : uint32_t {
    MUSIC_WITH_STRINGS = 0x1,  // chords that are held
    MUSIC_WITH_DRUMS = 0x2,
    MUSIC_WITH_SECOND = 0x4,   // a second voice below the melody
    MUSIC_WITH_PASSING = 0x8,  // notes between those of the melody
};
struct MusicVerse {
    std::string_view abc;  // see Score.h
    EMusicVoice lead;
    uint32_t with = 0;
};

struct MusicTune {
    std::span<const MusicVerse> verses;
    int sharps = 0;
    float eighthSeconds = 0.25f;
    // What the harp and the drums do in each eighth of a bar. The harp's digits count up the chord's notes
    // from the bass, D is the drum's middle, k its rim and s a shaker; everything else is a pause.
    std::string_view harp = "0-2-3-";
    std::string_view drums = "";
    bool isLoop = false;
};
ByteArray MusicMake(const MusicTune& tune);

// The melody as the lead plays it, and the second voice below it.
struct MusicVoices {
    MusicScore melody;
    TArray<MusicNote> second;
};
MusicVoices MusicArrange(const MusicTune& tune, const MusicVerse& verse);
