// Chooses one of a model's sequences, and reads its timing.
//
//     const AvSequence open = AvSeqPick(chest, AV_SEQUENCE_GADGET_ACTIVATE);
//     const float untilOpen = AvSeqGetEventTime(chest, open, AV_EVENT_STRIKE).value_or(0);
#pragma once

#include "Engine/Model/Model.h"
#include "Vq/AgentView/Keys/AvModelKeys.h"

// False if the model has no such sequence.
struct AvSequence {
    static constexpr uint32_t NO_INDEX = ~0u;

    uint32_t id = 0;
    uint32_t index = NO_INDEX;

    explicit operator bool() const { return index != NO_INDEX; }
    bool operator==(const AvSequence&) const = default;
};

// Variants are numbered from 1, and wrap around; 0 picks any.
AvSequence AvSeqPick(const HModel& model, uint32_t id, uint32_t variant = 0);
// In seconds. 1 without a sequence.
float AvSeqGetLength(const HModel& model, AvSequence sequence);
std::optional<float> AvSeqGetEventTime(const HModel& model, AvSequence sequence, EAvSequenceEvent event);

// Tells the models which sequences replace missing ones. Call it once, before the first character.
void AvSeqInstallFallbacks();
