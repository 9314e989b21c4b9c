// The rules about a character that client and server share: its packed appearance, what attribute ranks cost,
// and the curve of experience. No state; any thread.
#pragma once

#include "Vq/Const/ConstAppearance.h"

// The value in its place in the word, to be ORed with the others.
uint32_t CharDataAppearanceSet(ECharAppearance slot, uint32_t value);
uint32_t CharDataAppearanceGet(ECharAppearance slot, uint32_t word);

// Points can buy no more. Equipment and effects add to it.
constexpr uint32_t CHAR_ATTRIB_RANK_MAX = 12;
// What the step up to that rank cost: nothing for rank 0, and for those that points didn't buy.
uint32_t CharDataAttribGetRankCost(uint32_t rank);
// None where there is no further rank.
std::optional<uint32_t> CharDataAttribGetNextRankCost(uint32_t rank);

// Steps count from 0, and go on beyond a character's highest level: each brings a skill point.
struct CharExperienceLevel {
    uint32_t step;
    uint32_t atLevel, atNext;  // the experience at its start, and at that of the next

    bool operator==(const CharExperienceLevel&) const = default;
};
CharExperienceLevel CharDataExperienceGetLevel(uint32_t experience);

// In gold: what a trainer asks of who has learned so many skills.
uint32_t CharDataGetPriceStep(uint32_t index);
