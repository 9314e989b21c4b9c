#include "Vq/AgentView/Anim/AvSeq.h"

#include "Base/Rtl/Random.h"
#include "Vq/AgentView/Anim/AvAnimTable.h"

AvSequence AvSeqPick(const HModel& model, uint32_t id, uint32_t variant) {
    const auto [count, first] = ModelGetSequenceRange(model, id);
    if (!count) return {id};
    if (count == 1) return {id, first};
    return {id, first + (variant ? variant - 1 : RandomGetUnsigned()) % count};
}

float AvSeqGetLength(const HModel& model, AvSequence sequence) {
    return sequence ? ModelQuerySequence(model, sequence.index).seconds : 1;
}

std::optional<float> AvSeqGetEventTime(const HModel& model, AvSequence sequence, EAvSequenceEvent event) {
    if (!sequence) return {};
    const auto events = ModelGetSequenceActionPoints(model, sequence.index);
    const auto found = std::ranges::find(events, event, &ModelActionPoint::key);
    if (found == events.end() || !std::isfinite(found->seconds)) return {};
    return std::max(found->seconds, 0.0f);
}

void AvSeqInstallFallbacks() {
    TArray<ModelFallbackSequence> pairs;
    for (const SeqFallbackRow& row : AvSeqGetFallbacks()) {
        if (!row.isMotion) continue;
        for (const char letter : std::string_view("bhwsutpd"))
            pairs.Add({AvSequenceId(row.sequenceClass, AvStyleFromLetter(letter)), AV_SEQUENCE_MOTION});
    }
    ModelSetFallbackSequences(pairs);
}
