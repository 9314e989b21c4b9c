#include "Vq/Ui/Game/Vendor/VnReward.h"

#include "Engine/Text/Text.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Protocol/CharStatMsg.h"
#include "Vq/Ui/Common/UiAccountUnlock.h"
#include "Vq/Ui/Game/Vendor/Assets.h"

namespace {

// The types of UiAccountUnlock.h.
enum : uint32_t { FOR_ARMOR, FOR_ANY_UPGRADE, FOR_WEAPONS, FOR_SKILL, FOR_ELITE_SKILL };

uint32_t GetCredit(EVnReward kind) {
    const auto orAny = [](uint32_t type) { return UiAccountUnlockCount(type) ? type : FOR_ANY_UPGRADE; };
    switch (kind) {
        case VN_REWARD_ARMOR_UPGRADE: return orAny(FOR_ARMOR);
        case VN_REWARD_WEAPON_UPGRADE: return orAny(FOR_WEAPONS);
        case VN_REWARD_SKILL: return FOR_SKILL;
        case VN_REWARD_ELITE_SKILL: return FOR_ELITE_SKILL;
        default: return UI_ACCOUNT_UNLOCK_TYPES;
    }
}
bool HasCredit(EVnReward kind) { return kind != VN_REWARD_NONE && UiAccountUnlockCount(GetCredit(kind)); }

}  // namespace

uint32_t VnRewardGetPoints() { return CharCliGetStat(CHAR_STAT_FACTION_2); }

bool VnRewardCanPay(EVnReward kind, uint32_t points) {
    return kind != VN_REWARD_NONE && (HasCredit(kind) || points <= VnRewardGetPoints());
}

CodedView VnRewardFormatPoints() { return TextEncodeId(TEXT_VN_REWARD_POINTS, VnRewardGetPoints()); }

CodedView VnRewardFormatCost(EVnReward kind, uint32_t points) {
    return HasCredit(kind) ? TextEncodeId(TEXT_VN_REWARD_FREE) : TextEncodeId(TEXT_VN_REWARD_COST, points);
}

CodedView VnRewardFormatCredits(EVnReward kind) {
    CodedString list;
    for (uint32_t type = UI_ACCOUNT_UNLOCK_TYPES; type--;) {
        const uint32_t count = UiAccountUnlockCount(type);
        if (!count) continue;
        if (!list.IsEmpty()) TextAppendId(list, TEXT_ID_SEPARATOR);
        TextAppendId(list, type == GetCredit(kind) ? TEXT_VN_CREDIT_CHOSEN : TEXT_VN_CREDIT,
                     TextEncodeId(UiAccountUnlockGetText(type)), count);
    }
    return list.IsEmpty() ? TextEncodeId(TEXT_ID_EMPTY) : TextEncodeId(TEXT_VN_CREDITS, list);
}
