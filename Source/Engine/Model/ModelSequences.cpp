#include <unordered_map>

#include "Base/Rtl/Log.h"
#include "Engine/Model/ModelObject.h"

namespace {

// Above the head: what hangs there goes on with its sequence when the parent starts the same one again.
constexpr uint32_t OVERHEAD_KEY = 36543;

std::optional<std::unordered_map<uint32_t, uint32_t>> s_fallback;

std::span<const ModelSequence> FindAll(const CModel& model, uint32_t id) {
    return std::ranges::equal_range(model.skeleton->data.sequences, id, {}, &ModelSequence::id);
}

const ModelSequence* Find(const CModel& model, uint32_t id) {
    const std::span<const ModelSequence> found = FindAll(model, id);
    return found.empty() ? nullptr : found.data();
}

const ModelSequence& FindOrFallBack(const CModel& model, uint32_t id) {
    const ModelSequence* sequence = Find(model, id);
    if (!sequence && s_fallback && s_fallback->contains(id)) sequence = Find(model, s_fallback->at(id));
    return sequence ? *sequence : model.skeleton->data.sequences[0];
}

void LeadFollowers(CModel& model, uint32_t id) {
    for (const ModelLinkedChild& link : model.links) {
        CModel& child = IModelGet(link.model);
        if (!child.Has(MODEL_FLAG_FOLLOWS_SEQUENCE)) continue;
        const bool goesOn =
            child.Has(MODEL_FLAG_REMOVE_WHEN_DONE) || model.GetRig().points[link.point].key == OVERHEAD_KEY;
        const uint32_t flags = child.players.GetMain().flags & ~MODEL_PLAY_CONTINUE;
        IModelPlay(child, id, goesOn ? flags | MODEL_PLAY_CONTINUE : flags);
    }
}

void Play(CModel& model, const ModelSequence& sequence, uint32_t flags) {
    model.flags |= MODEL_FLAG_CHANGED;
    if (model.players.Play(sequence, flags)) LeadFollowers(model, sequence.id);
}

}  // namespace

void IModelPlay(CModel& model, uint32_t id, uint32_t flags) {
    if (model.skeleton->data.IsValid()) Play(model, FindOrFallBack(model, id), flags);
}

void ModelPlaySequence(const HModel& model, uint32_t id, uint32_t flags) {
    IModelPlay(IModelGet(model), id, flags);
}

void ModelPlaySequenceIndex(const HModel& handle, uint32_t seqIndex, uint32_t flags) {
    CModel& model = IModelGet(handle);
    if (model.skeleton->data.IsValid()) Play(model, model.skeleton->data.sequences[seqIndex], flags);
}

void ModelBlendSequence(const HModel& handle, uint32_t seqIndex, float startOffset, float blendTime,
                        float rampInTime, float rampOutTime, float blendRatio) {
    CModel& model = IModelGet(handle);
    ASSERT(blendRatio > 0 && blendRatio <= 1.0f);
    const CModelPlayers::BlendTimes times = {ModelTicks(blendTime), ModelTicks(rampInTime),
                                             ModelTicks(rampOutTime)};
    // Each ramp may have lost a tick.
    ASSERT(times.rampIn >= 0 && times.rampOut >= 0 &&
           int64_t{times.rampIn} + times.rampOut - 1 <= times.length);
    if (!model.skeleton->data.IsValid()) return;
    const ModelSequence& sequence = model.skeleton->data.sequences[seqIndex];
    if (!model.players.Blend(sequence, ModelTicks(startOffset), times, blendRatio)) return;
    model.flags |= MODEL_FLAG_CHANGED;
    LeadFollowers(model, sequence.id);
}

void ModelAddLayerSequence(const HModel& handle, uint32_t id, float weight, uint32_t flags) {
    CModel& model = IModelGet(handle);
    const FilePath& name = model.skeleton->name;
    const ModelSequence* sequence = Find(model, id);
    if (!sequence)
        return LogPrintf(LOG_DEBUG, "model %s has no deformers for sequence 0x%x", name.GetDisplayName(), id);
    model.flags |= MODEL_FLAG_CHANGED;
    if (model.players.RestartLayers(*sequence, flags)) return;
    for (const ModelDeformer& deformer : model.skeleton->GetHome(*sequence).data.deformers)
        if (deformer.sequenceId == id && !deformer.occurrence)
            return model.players.AddLayers(*sequence, deformer.bones, weight, flags);
    LogPrintf(LOG_DEBUG, "model %s has no deformers for sequence 0x%x:%d", name.GetDisplayName(), id, 0);
}

void ModelSetLayerSequenceTime(const HModel& handle, uint32_t id, float fraction) {
    CModel& model = IModelGet(handle);
    if (const ModelSequence* sequence = Find(model, id)) model.players.SetLayerTime(*sequence, fraction);
}

void ModelRemoveLayerSequence(const HModel& handle, uint32_t id) {
    CModel& model = IModelGet(handle);
    if (const ModelSequence* sequence = Find(model, id)) model.players.RemoveLayers(*sequence);
    model.flags |= MODEL_FLAG_CHANGED;
}

void ModelSetFallbackSequences(std::span<const ModelFallbackSequence> fallbacks) {
    ASSERT(!s_fallback);
    s_fallback.emplace();
    for (const auto& [id, replacement] : fallbacks) s_fallback->emplace(id, replacement);
}

ModelSequenceRange ModelGetSequenceRange(const HModel& handle, uint32_t id) {
    const CModel& model = IModelGet(handle);
    const std::span<const ModelSequence> found = FindAll(model, id);
    if (found.empty()) return {};
    return {static_cast<uint32_t>(found.size()),
            static_cast<uint32_t>(found.data() - model.skeleton->data.sequences.data())};
}

ModelSequenceInfo ModelQuerySequence(const HModel& model, uint32_t seqIndex) {
    const ModelSkeleton& skeleton = *IModelGet(model).skeleton;
    if (!skeleton.data.IsValid()) return {};
    if (seqIndex >= skeleton.data.sequences.Count()) {
        LogPrintf(LOG_ERROR, "Attempt to query invalid sequence %d on model %s", seqIndex,
                  skeleton.name.GetDisplayName());
        seqIndex = 0;
    }
    const ModelSequence& sequence = skeleton.data.sequences[seqIndex];
    const int32_t ticks = sequence.end - sequence.start;
    return {sequence.id, ticks, ModelSeconds(ticks), sequence.value};
}

std::span<const ModelActionPoint> ModelGetSequenceActionPoints(const HModel& model, uint32_t seqIndex) {
    const TArray<ModelSequence>& sequences = IModelGet(model).skeleton->data.sequences;
    if (seqIndex >= sequences.Count()) return {};
    return sequences[seqIndex].actionPoints;
}

void ModelListSequences(const HModel& model, TArray<uint32_t>& ids) {
    for (const ModelSequence& sequence : IModelGet(model).skeleton->data.sequences) ids.Add(sequence.id);
}

void CModel::OnPassage(const ModelSequence& sequence, int32_t from, int32_t to) {
    if (!Has(MODEL_CREATE_NO_SOUNDS) && !skeleton->data.soundEvents.IsEmpty()) {
        const auto index = static_cast<uint32_t>(&sequence - skeleton->data.sequences.data());
        sounds.StartEvents(*skeleton, index, from - sequence.start, to - sequence.start,
                           Has(MODEL_CREATE_PRIORITY_SOUNDS) ? SND_FLAG_PRIORITY : ESndFlags{},
                           GetPlacement());
        Set(MODEL_FLAG_SOUNDS_PLAYING, sounds.IsPlaying());
    }
    const ModelSkeleton& home = skeleton->GetHome(sequence);
    const TArray<ModelEvent>& events = home.data.events;
    for (auto event = std::ranges::lower_bound(events, from, {}, &ModelEvent::time);
         event != events.end() && event->time < to; ++event)
        IModelSpawn(*this, home, *event);
}
