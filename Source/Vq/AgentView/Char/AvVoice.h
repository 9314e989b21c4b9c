// A character's speech, and the lip movement that goes with it.
#pragma once

#include "Engine/Model/Model.h"
#include "Engine/Sound/Snd.h"

class CAvVoice {
public:
    // Does nothing while the character is still speaking. SND_FLAG_LEVEL moves the lips by the sound's level.
    void Play(const HModel& model, FileId file, uint32_t flags, const Coord3f& position);
    // Moves the lips by another sound, and ends the one before. Null for none.
    void SetLipSync(const HModel& model, const HSound& sound);
    void Update(const HModel& model, const Coord3f& position);

private:
    HSound m_voice, m_lipSync;
};
