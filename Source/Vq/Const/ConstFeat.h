// The boards that rank the best feats.
#pragma once

#include "Engine/Text/CodedString.h"

constexpr uint32_t FEAT_BOARDS = 13, FEAT_CATEGORIES = 3;

struct FeatData {
    TextId description;   // or TEXT_ID_NONE
    uint32_t entryCount;  // maximum for each category's list
};
const FeatData& ConstFeatGet(uint32_t board);
