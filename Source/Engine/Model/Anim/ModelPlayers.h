// Which sequences a model plays, and where in them it is. The main player has the sequence that was asked
// for; the second has the one that fades out, or one that is blended over it; layers each drive a single
// bone. The sequences are borrowed from the model's skeleton.
//
//     players.Play(walk, 0);
//     const bool hasMoved = players.Advance(ticks, listener);
//     pose.Compute(rig, files, players, world, billboards);
#pragma once

#include "Engine/Model/Anim/ModelPlayFlags.h"
#include "Engine/Model/Format/ModelSkeleton.h"

struct ModelPlayer {
    const ModelSequence* sequence = nullptr;
    int32_t time = 0;    // on the time line of the sequence's file, from its start to its end
    uint32_t flags = 0;  // EModelPlayFlags
};

struct ModelLayerPlayer : ModelPlayer {
    uint32_t bone;  // as the skeleton's file numbers them, from 0
    float weight;
};

// Learns which stretches of a time line were played, to make happen what lies in them.
class IModelPassageListener {
public:
    virtual void OnPassage(const ModelSequence& sequence, int32_t from, int32_t to) = 0;

protected:
    ~IModelPassageListener() = default;
};

class CModelPlayers {
public:
    static constexpr int32_t CROSS_FADE_TICKS = 20'000;

    CModelPlayers() = default;  // of a model without sequences, which is never asked anything
    explicit CModelPlayers(const ModelSequence& first) : m_main{&first, first.start} {}

    // Returns false when the sequence only took new flags.
    bool Play(const ModelSequence& sequence, uint32_t flags);
    struct BlendTimes {
        int32_t length = 0, rampIn = 0, rampOut = 0;
    };
    // Returns false when another blend runs.
    bool Blend(const ModelSequence& sequence, int32_t startOffset, BlendTimes times, float ratio);

    // Bones are counted from 1, as deformers list them.
    void AddLayers(const ModelSequence& sequence, std::span<const uint32_t> bones, float weight,
                   uint32_t flags);
    // Returns false when the sequence has no layers.
    bool RestartLayers(const ModelSequence& sequence, uint32_t flags);
    void SetLayerTime(const ModelSequence& sequence, float fraction);
    void RemoveLayers(const ModelSequence& sequence);

    // Returns whether anything moved. The listener may be null.
    bool Advance(int32_t ticks, IModelPassageListener* listener);

    const ModelPlayer& GetMain() const { return m_main; }
    const ModelPlayer& GetSecond() const { return m_second; }                 // only with a weight
    float GetSecondWeight() const { return m_secondWeight; }                  // as of the last Advance
    std::span<const ModelLayerPlayer> GetLayers() const { return m_layers; }  // by rising bone

private:
    float GetRampedWeight() const;
    void StartCrossFade();
    void SmoothLoopSeam();

    ModelPlayer m_main, m_second;
    float m_secondWeight = 0;
    // The times of the cross-fade or the blend; a length of 0 means that there is neither.
    BlendTimes m_times;
    int64_t m_elapsed = 0;
    float m_ratio = 0;
    bool m_isBlend = false;
    TArray<ModelLayerPlayer> m_layers;
};
