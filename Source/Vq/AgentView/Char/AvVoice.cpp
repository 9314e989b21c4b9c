#include "Vq/AgentView/Char/AvVoice.h"

#include "Vq/AgentView/Keys/AvModelKeys.h"

void CAvVoice::Play(const HModel& model, FileId file, uint32_t flags, const Coord3f& position) {
    if (m_voice && SndIsActive(m_voice)) return;
    constexpr uint32_t allowed = SND_FLAG_TYPE | SND_FLAG_UNIQUE | SND_FLAG_PRIORITY | SND_FLAG_LEVEL;
    m_voice = SndPlay3d(file, (flags & allowed) | SND_FLAG_3D_FOLLOW, position);
    if (flags & SND_FLAG_LEVEL) SetLipSync(model, m_voice);
}

void CAvVoice::SetLipSync(const HModel& model, const HSound& sound) {
    if (m_lipSync == sound) return;
    if (m_lipSync) {
        SndFadeOut(m_lipSync, 0);
        ModelRemoveLayerSequence(model, AV_SEQUENCE_TALK);
    }
    m_lipSync = sound;
    if (sound) ModelAddLayerSequence(model, AV_SEQUENCE_TALK, 1);
}

void CAvVoice::Update(const HModel& model, const Coord3f& position) {
    if (m_voice && !SndSetPosition(m_voice, position)) m_voice = {};
    if (!m_lipSync) return;
    if (SndIsActive(m_lipSync))
        ModelSetLayerSequenceTime(model, AV_SEQUENCE_TALK, std::min(SndGetLevel(m_lipSync), 1.0f));
    else
        SetLipSync(model, {});
}
