// Rules that client and server share: packed appearance words, the cost of attribute ranks, and experience
// levels. Stateless: any thread may call.
#pragma once

#include "Vq/Const/ConstAppearance.h"

// The value shifted to its place in the word, to be ORed with the others.
uint32_t CharDataAppearanceSet(ECharAppearance slot, uint32_t value);
uint32_t CharDataAppearanceGet(ECharAppearance slot, uint32_t word);

// The highest rank that points can buy. Equipment and effects add to it.
constexpr uint32_t CHAR_ATTRIB_RANK_MAX = 12;
// The cost of the step to this rank. 0 for rank 0, and for ranks that points can't buy.
uint32_t CharDataAttribGetRankCost(uint32_t rank);
// Nothing if there is no further rank.
std::optional<uint32_t> CharDataAttribGetNextRankCost(uint32_t rank);

// Steps are numbered from 0, and continue beyond a character's highest level. Each gives a skill point.
struct CharExperienceLevel {
    uint32_t step;
    uint32_t atLevel, atNext;  // the experience at the beginning of this step and of the next

    bool operator==(const CharExperienceLevel&) const = default;
};
CharExperienceLevel CharDataExperienceGetLevel(uint32_t experience);

// A trainer's price in gold for a character who has learned `index` skills.
uint32_t CharDataGetPriceStep(uint32_t index);
