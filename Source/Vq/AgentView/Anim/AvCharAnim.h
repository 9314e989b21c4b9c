// Animation sets: they choose the sequence of a model that shows an animation in a weapon style. All
// characters with the same skeleton share a set, which caches its answers. On the interactive thread.
//
//     const std::shared_ptr<CAvCharAnim> set = cache.Acquire(model);
//     if (const AvSequence run = set->Lookup(AV_STYLE_BOW, ANIM_RUN)) ModelPlaySequenceIndex(model, run.index);
#pragma once

#include <map>
#include <memory>

#include "Vq/AgentView/Anim/AvAnimTable.h"
#include "Vq/AgentView/Anim/AvSeq.h"

class CAvCharAnim {
public:
    explicit CAvCharAnim(const HModel& model);

    // The nearest sequence that the model has, by class and then by style; a random variant.
    AvSequence Lookup(EAvStyle style, ECharAnim animation);
    // A sequence of exactly this class, in the style or a similar one.
    AvSequence Find(EAvStyle style, uint32_t sequenceClass) const;
    // One of AV_IDLE_SEQUENCES.
    AvSequence PickIdle() const;
    bool HasAttachKey(uint32_t key) const { return std::ranges::binary_search(m_attachKeys, key); }

private:
    // All variants of one sequence id.
    struct Run {
        uint32_t id, first, count;
    };

    static AvSequence Pick(const Run* run);
    const Run* FindRun(uint32_t id) const;
    const Run* FindInStyles(uint32_t sequenceClass, std::string_view letters) const;
    const Run* Search(EAvStyle style, const CharAnimRow& row) const;

    TArray<Run> m_runs;  // by rising id
    TArray<const Run*> m_idles;
    TArray<uint32_t> m_attachKeys;
    std::optional<const Run*> m_answers[CHAR_ANIMATIONS][AV_STYLES];
};

// Keeps a set for a minute after its last use.
class CAvCharAnimCache {
public:
    std::shared_ptr<CAvCharAnim> Acquire(const HModel& model);
    // Drops expired sets. To be called in each frame.
    void Purge();

private:
    struct Entry {
        std::shared_ptr<CAvCharAnim> set;
        uint32_t lastUsedMs;
    };

    std::map<FilePath, Entry> m_sets;
    uint32_t m_lastPurgeMs = 0;
};
