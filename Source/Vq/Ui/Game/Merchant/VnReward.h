// What unlocking costs: reward points, unless the account has been granted one of the kind. On the
// interactive thread.
//
//     CtlTextSetCodedText(Child(COST), VnRewardFormatCost(VN_REWARD_SKILL, cost));
//     FrameEnable(Child(UNLOCK), VnRewardCanPay(VN_REWARD_SKILL, cost));
#pragma once

#include "Engine/Text/CodedString.h"

enum EVnReward : uint8_t {
    VN_REWARD_ARMOR_UPGRADE,
    VN_REWARD_WEAPON_UPGRADE,
    VN_REWARD_SKILL,
    VN_REWARD_ELITE_SKILL,
    VN_REWARD_NONE,
    VN_REWARD_HERO,  // never granted
};

uint32_t VnRewardGetPoints();
bool VnRewardCanPay(EVnReward kind, uint32_t points);
CodedView VnRewardFormatPoints();  // that the player has
CodedView VnRewardFormatCost(EVnReward kind, uint32_t points);
// The unlocks that the account was granted and hasn't used. The text has markup: the unlock that would pay
// for this kind stands out.
bool VnRewardHasCredits();
CodedView VnRewardFormatCredits(EVnReward kind);
