#include "Sandbox/Content/Music/Score.h"

#include <algorithm>

#include "Base/Rtl/Assert.h"

namespace {

constexpr std::string_view LETTERS = "CDEFGAB";
constexpr int STEPS[] = {0, 2, 4, 5, 7, 9, 11};

// A letter's semitones above C in a key.
int GetStep(size_t letter, int sharps) {
    constexpr std::string_view SHARPENED = "FCGDAEB";
    const auto place = static_cast<int>(SHARPENED.find(LETTERS[letter]));
    return STEPS[letter] + (place < sharps) - (6 - place < -sharps);
}

class CReader {
public:
    CReader(std::string_view abc, int sharps) : m_rest(abc) { m_score.sharps = sharps; }

    MusicScore Read() {
        while (!m_rest.empty())
            if (!Take(' ') && !Take('|') && !Take('\n')) Take('"') ? ReadChord() : ReadNote();
        ASSERT(!m_score.chords.IsEmpty() && !m_score.chords[0].start);
        EndChord();
        return std::move(m_score);
    }

private:
    bool Take(char symbol) {
        if (!m_rest.starts_with(symbol)) return false;
        m_rest.remove_prefix(1);
        return true;
    }
    size_t ReadLetter() {
        const size_t letter = LETTERS.find(m_rest.front());
        ASSERT(letter < LETTERS.size());
        m_rest.remove_prefix(1);
        return letter;
    }
    float ReadNumber(float otherwise) {
        float number = 0;
        for (; !m_rest.empty() && m_rest[0] >= '0' && m_rest[0] <= '9'; m_rest.remove_prefix(1))
            number = 10 * number + float(m_rest[0] - '0');
        return number ? number : otherwise;
    }

    void EndChord() {
        if (!m_score.chords.IsEmpty())
            m_score.chords.Top().length = m_score.length - m_score.chords.Top().start;
    }
    void ReadChord() {
        EndChord();
        int root = STEPS[ReadLetter()];
        root += Take('#') - Take('b');
        const int third = Take('m') ? 3 : 4;
        m_score.chords.Add({m_score.length, 0, (root + 12) % 12, third});
        ASSERT(m_rest.starts_with('"'));
        Take('"');
    }

    void ReadNote() {
        constexpr int OCTAVE = 12, MIDDLE_C = 60;
        const int shift = Take('^') - Take('_');
        int pitch = MIDDLE_C + shift;
        const bool isRest = Take('z');
        if (!isRest) {
            const char symbol = m_rest.front();
            const bool isHigh = symbol >= 'a';
            const size_t letter = LETTERS.find(isHigh ? char(symbol - 'a' + 'A') : symbol);
            ASSERT(letter < LETTERS.size());
            m_rest.remove_prefix(1);
            pitch += (shift ? STEPS[letter] : GetStep(letter, m_score.sharps)) + isHigh * OCTAVE;
            while (Take('\'')) pitch += OCTAVE;
            while (Take(',')) pitch -= OCTAVE;
        }
        float length = ReadNumber(1);
        if (Take('/')) length /= ReadNumber(2);
        if (!isRest) m_score.notes.Add({pitch, m_score.length, length});
        m_score.length += length;
    }

    std::string_view m_rest;
    MusicScore m_score;
};

}  // namespace

bool MusicChord::Has(int pitch) const {
    const int above = (pitch - root + 120) % 12;
    return !above || above == third || above == 7;
}

const MusicChord& MusicScore::GetChord(float time) const {
    return *(std::ranges::upper_bound(chords, time, {}, &MusicChord::start) - 1);
}

int MusicScore::StepDown(int pitch) const {
    const auto isInKey = [&](int wanted) {
        for (size_t letter = 0; letter < LETTERS.size(); ++letter)
            if ((wanted - GetStep(letter, sharps) + 120) % 12 == 0) return true;
        return false;
    };
    do --pitch;
    while (!isInKey(pitch));
    return pitch;
}

MusicScore MusicReadScore(std::string_view abc, int sharps) { return CReader(abc, sharps).Read(); }
