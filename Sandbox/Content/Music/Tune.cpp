#include "Sandbox/Content/Music/Tune.h"

#include <algorithm>
#include <cmath>

#include "Base/Rtl/Math.h"

namespace {

// The harp's notes for a chord, from the bass: root and fifth, and above them the chord within one octave, so
// that the hands hardly move from one chord to the next.
std::array<int, 7> GetHarpNotes(const MusicChord& chord) {
    constexpr int OCTAVE = 12, LOWEST = 38, HAND = 56;
    std::array<int, 7> notes;
    notes[0] = LOWEST + (chord.root - LOWEST % OCTAVE + OCTAVE) % OCTAVE;
    notes[1] = notes[0] + 7;
    int pitch = HAND;
    for (size_t i = 2; i < notes.size(); ++pitch)
        if (chord.Has(pitch)) notes[i++] = pitch;
    return notes;
}

// Fills the leap of a third with the note between.
void AddPassing(MusicScore& score) {
    TArray<MusicNote> notes;
    for (size_t i = 0; i < score.notes.Count(); ++i) {
        MusicNote note = score.notes[i];
        const MusicNote* next = i + 1 < score.notes.Count() ? &score.notes[i + 1] : nullptr;
        const int leap = next ? next->pitch - note.pitch : 0;
        const bool isThird = std::abs(leap) == 3 || std::abs(leap) == 4;
        if (!isThird || note.length < 2 || note.start + note.length != next->start) {
            notes.Add(note);
            continue;
        }
        --note.length;
        notes.Add(note);
        notes.Add({score.StepDown(std::max(note.pitch, next->pitch)), note.start + note.length, 1});
    }
    score.notes = std::move(notes);
}

class CArranger {
public:
    // `end` is the length of all verses.
    CArranger(const MusicTune& tune, float end) : m_tune(tune), m_end(end), m_band(end * tune.eighthSeconds) {
        m_random.Init(static_cast<uint32_t>(end));
    }

    void Play(const MusicVerse& verse, float start) {
        const auto [melody, second] = MusicArrange(m_tune, verse);
        PlayHarp(melody, start);
        if (verse.with & MUSIC_WITH_STRINGS) PlayStrings(melody, start);
        if (verse.with & MUSIC_WITH_DRUMS) PlayDrums(melody.length, start);
        PlayLine(melody.notes, verse.lead, start, 1, -0.2f);
        PlayLine(second, MUSIC_LUTE, start, 0.55f, -0.6f);
    }
    ByteArray Encode() { return m_band.Encode(m_tune.isLoop ? m_end * m_tune.eighthSeconds : 0); }

private:
    // No hand is as even as a machine.
    float Vary(float gain) { return gain * (0.88f + 0.24f * m_random.GetFloat()); }
    // The last bar of a piece that ends gets slower.
    float GetTime(float eighth) {
        constexpr float SLOWER = 0.25f;
        const auto bar = static_cast<float>(m_tune.harp.size());
        const float late = m_tune.isLoop ? 0 : std::max(eighth - m_end + bar, 0.0f);
        return (eighth + SLOWER * late * late / bar) * m_tune.eighthSeconds + 0.012f * m_random.GetFloat();
    }
    // The last chord rings on.
    float GetSeconds(float start, float length) const {
        constexpr float RINGING_SECONDS = 3;
        const bool isLast = !m_tune.isLoop && start + length >= m_end;
        return length * m_tune.eighthSeconds + isLast * RINGING_SECONDS;
    }

    void PlayLine(std::span<const MusicNote> notes, EMusicVoice voice, float start, float gain, float pan) {
        const auto bar = static_cast<float>(m_tune.harp.size());
        for (const auto& [pitch, at, length] : notes) {
            const float accent = std::fmod(at, bar) ? 0.9f : 1.05f;
            m_band.Play(voice, {GetTime(start + at), 0.96f * length * m_tune.eighthSeconds, pitch,
                                Vary(gain * accent), pan});
        }
    }
    void PlayHarp(const MusicScore& score, float start) {
        const float gain = score.notes.IsEmpty() ? 1.8f : 1;  // it leads where there is no melody
        for (float at = 0; at < score.length; ++at) {
            const MusicChord& chord = score.GetChord(at);
            char digit = m_tune.harp[static_cast<size_t>(at) % m_tune.harp.size()];
            // The bass tells where a chord begins.
            if (chord.start == at) digit = '0';
            if (digit < '0' || digit > '6') continue;
            const auto note = static_cast<size_t>(digit - '0');
            m_band.Play(MUSIC_HARP,
                        {GetTime(start + at), GetSeconds(start + at, chord.start + chord.length - at),
                         GetHarpNotes(chord)[note], Vary(gain * (note ? 0.4f : 0.55f)), 0.4f});
        }
    }
    void PlayStrings(const MusicScore& score, float start) {
        for (const MusicChord& chord : score.chords)
            for (const size_t note : {1, 2, 3, 4})
                m_band.Play(MUSIC_STRINGS, {GetTime(start + chord.start), chord.length * m_tune.eighthSeconds,
                                            GetHarpNotes(chord)[note], 0.45f});
    }
    void PlayDrums(float length, float start) {
        if (m_tune.drums.empty()) return;
        for (float at = 0; at < length; ++at) {
            const size_t drum =
                std::string_view("Dks").find(m_tune.drums[static_cast<size_t>(at) % m_tune.drums.size()]);
            if (drum <= MUSIC_DRUM_SHAKER) m_band.Beat(EMusicDrum(drum), GetTime(start + at), Vary(0.22f));
        }
    }

    const MusicTune& m_tune;
    const float m_end;
    CBand m_band;
    CRandom m_random;
};

}  // namespace

MusicVoices MusicArrange(const MusicTune& tune, const MusicVerse& verse) {
    MusicVoices voices = {MusicReadScore(verse.abc, tune.sharps), {}};
    // The second voice has the chord's next note below, and rests while the melody hurries.
    constexpr int THIRD = 3;
    if (verse.with & MUSIC_WITH_SECOND)
        for (const MusicNote& note : voices.melody.notes) {
            if (note.length < 2) continue;
            int pitch = note.pitch - THIRD;
            while (!voices.melody.GetChord(note.start).Has(pitch)) --pitch;
            voices.second.Add({pitch, note.start, note.length});
        }
    if (verse.with & MUSIC_WITH_PASSING) AddPassing(voices.melody);
    return voices;
}

ByteArray MusicMake(const MusicTune& tune) {
    TArray<float> starts = {0};
    for (const MusicVerse& verse : tune.verses)
        starts.Add(starts.Top() + MusicReadScore(verse.abc, tune.sharps).length);
    CArranger arranger(tune, starts.Top());
    for (size_t i = 0; i < tune.verses.size(); ++i) arranger.Play(tune.verses[i], starts[i]);
    return arranger.Encode();
}
