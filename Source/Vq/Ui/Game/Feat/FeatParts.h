// The parts of a board of feats.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Const/ConstFeat.h"
#include "Vq/Ui/Game/Feat/Assets.h"

struct FeatCategoryText {
    TextId name, heading;
};
constexpr FeatCategoryText FEAT_CATEGORY_TEXTS[FEAT_CATEGORIES] = {
    {TEXT_FEAT_PAGE_DAY.id, TEXT_FEAT_BEST_OF_DAY.id},
    {TEXT_FEAT_PAGE_SEASON.id, TEXT_FEAT_BEST_OF_SEASON.id},
    {TEXT_FEAT_PAGE_EVER.id, TEXT_FEAT_BEST_EVER.id}};

// The feats of one category, from the board that FEAT_CATEGORY_MSG_SET_BOARD names. It follows changes.
extern const TFrameProc<uint32_t> FeatCategoryProc;
inline constexpr TFrameMsg<uint32_t> FEAT_CATEGORY_MSG_SET_BOARD;

struct FeatPlace {
    uint32_t board, category, rank;
};
extern const TFrameProc<FeatPlace> FeatEntryProc;
// A tip that lists who achieved the feat.
extern const TFrameProc<FeatPlace> FeatDetailProc;
