// The sounds that one model plays. They move with it, and know its variables.
#pragma once

#include <map>

#include "Engine/Model/Data/ModelData.h"
#include "Engine/Sound/Snd.h"

class CModelSounds {
public:
    // Starts the sounds that belong to no sequence, and play for as long as the model lives.
    void StartLoops(const ModelSkeleton& skeleton, const GrMatrix& placement);
    // Starts the sounds of a sequence from one time until just before another, counted from its start.
    void StartEvents(const ModelSkeleton& skeleton, uint32_t seqIndex, int32_t from, int32_t to,
                     uint32_t flags, const GrMatrix& placement);
    // Also forgets the sounds that have ended.
    void Move(const GrMatrix& placement);
    bool IsPlaying() const { return !m_sounds.IsEmpty(); }

    void SetVariable(uint32_t key, int32_t value);

private:
    void Start(const ModelSkeleton& skeleton, const ModelSoundEvent& event, uint32_t flags,
               const GrMatrix& placement);

    struct Sound {
        HSound handle;
        Coord3f offset;
    };
    TArray<Sound> m_sounds;
    std::map<uint32_t, int32_t> m_variables;
};
