// Instruments that play notes into stereo.
//
//     CBand band(20);
//     band.Play(MUSIC_HARP, {.start = 1, .seconds = 2, .pitch = 62, .gain = 0.5f});
//     return band.Encode();
//
// Times are seconds. Pitches count semitones as in MIDI.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Random.h"

enum EMusicVoice {
    MUSIC_HARP,
    MUSIC_LUTE,
    MUSIC_DULCIMER,
    MUSIC_FLUTE,
    MUSIC_REED,
    MUSIC_HORN,
    MUSIC_STRINGS,
    MUSIC_BELL,
    MUSIC_VOICES,
};
enum EMusicDrum { MUSIC_DRUM_LOW, MUSIC_DRUM_RIM, MUSIC_DRUM_SHAKER };

struct MusicTone {
    float start, seconds;
    int pitch;
    float gain = 1;
    float pan = 0;  // −1 left to 1 right
};

class CBand {
public:
    explicit CBand(float seconds);

    void Play(EMusicVoice voice, const MusicTone& tone);
    void Beat(EMusicDrum drum, float start, float gain);

    // Adds the hall in which they play. What sounds after `loopSeconds` goes on at the start, so that the
    // piece can repeat; 0 for one that ends.
    ByteArray Encode(float loopSeconds = 0);

private:
    struct Spot {
        float left, right;
    };
    // Calls `next`(seconds since the start) for each sample of a tone.
    template <class Next>
    void Mix(float start, float seconds, float pan, Next&& next);
    void Pluck(const MusicTone& tone, float ringSeconds, float dullness);
    void Blow(const MusicTone& tone, std::span<const float> partials, float breath);
    void Bow(const MusicTone& tone);
    void Strike(const MusicTone& tone);

    TArray<float> m_left, m_right;
    CRandom m_random;
};
