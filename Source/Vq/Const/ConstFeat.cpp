#include "Vq/Const/ConstFeat.h"

#include "Base/Rtl/Assert.h"
#include "Vq/Const/Assets.h"

static constexpr FeatData s_featData[FEAT_BOARDS] = {
    {TEXT_ID_NONE, 10},       {TEXT_FEATS_RUIN, 50},   {TEXT_FEATS_ARENA, 50},  {TEXT_FEATS_HUNT, 50},
    {TEXT_FEATS_RACE, 50},    {TEXT_FEATS_SIEGE, 50},  {TEXT_FEATS_ESCORT, 50}, {TEXT_FEATS_HARVEST, 50},
    {TEXT_FEATS_CLIMB, 50},   {TEXT_FEATS_DUELS, 100}, {TEXT_FEATS_DUELS, 100}, {TEXT_FEATS_FAIR, 100},
    {TEXT_FEATS_GUILDS, 100},
};

const FeatData& ConstFeatGet(uint32_t board) {
    ASSERT(board < std::size(s_featData));
    return s_featData[board];
}
