// What a character says, and the lips that move with it.
#pragma once

#include "Engine/Model/Model.h"
#include "Engine/Sound/Snd.h"

class CAvVoice {
public:
    // Not while it is still speaking. With SND_FLAG_LEVEL the lips follow.
    void Play(const HModel& model, FileId file, uint32_t flags, const Coord3f& position);
    // In place of the sound that they followed, which ends. Null for none.
    void SetLipSync(const HModel& model, const HSound& sound);
    void Update(const HModel& model, const Coord3f& position);

private:
    HSound m_voice, m_lipSync;
};
