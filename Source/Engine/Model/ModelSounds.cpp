#include "Engine/Model/ModelSounds.h"

void CModelSounds::Start(const ModelSkeleton& skeleton, const ModelSoundEvent& event, uint32_t flags,
                         const GrMatrix& placement) {
    const FilePath path = FileResolveName(skeleton.name, skeleton.data.soundPaths[event.pathIndex]);
    if (path.IsEmpty()) return;
    const HSound sound = SndPlay3d(path, flags | SND_TYPE_EFFECT | SND_FLAG_3D_FOLLOW,
                                   placement.Point(event.offset), event.range);
    if (!sound) return;
    for (const auto& [key, value] : m_variables) SndSetSoundVariable(sound, key, value);
    m_sounds.Add({sound, event.offset});
}

void CModelSounds::StartLoops(const ModelSkeleton& skeleton, const GrMatrix& placement) {
    for (const ModelSoundEvent& event : skeleton.data.soundEvents)
        if (event.sequence >= skeleton.data.sequences.Count())
            Start(skeleton, event, SND_FLAG_LOOPING, placement);
}

void CModelSounds::StartEvents(const ModelSkeleton& skeleton, uint32_t seqIndex, int32_t from, int32_t to,
                               uint32_t flags, const GrMatrix& placement) {
    for (const ModelSoundEvent& event :
         std::ranges::equal_range(skeleton.data.soundEvents, seqIndex, {}, &ModelSoundEvent::sequence))
        if (event.time >= from && event.time < to) Start(skeleton, event, flags, placement);
}

void CModelSounds::Move(const GrMatrix& placement) {
    m_sounds.RemoveIf(
        [&](const Sound& sound) { return !SndSetPosition(sound.handle, placement.Point(sound.offset)); });
}

void CModelSounds::SetVariable(uint32_t key, int32_t value) {
    const auto [known, isNew] = m_variables.try_emplace(key, value);
    if (!isNew && std::exchange(known->second, value) == value) return;
    for (const Sound& sound : m_sounds) SndSetSoundVariable(sound.handle, key, value);
}
