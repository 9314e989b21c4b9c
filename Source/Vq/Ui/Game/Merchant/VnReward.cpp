#include "Vq/Ui/Game/Merchant/VnReward.h"

#include "Engine/Text/Text.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Protocol/CharStatMsg.h"
#include "Vq/Ui/Common/UiAccountUnlock.h"
#include "Vq/Ui/Game/Merchant/Assets.h"

namespace {

uint32_t GetCredit(EVnReward kind) {
    const auto orAny = [](uint32_t type) {
        return UiAccountUnlockCount(type) ? type : UI_ACCOUNT_UNLOCK_ANY_UPGRADE;
    };
    switch (kind) {
        case VN_REWARD_ARMOR_UPGRADE: return orAny(UI_ACCOUNT_UNLOCK_ARMOR);
        case VN_REWARD_WEAPON_UPGRADE: return orAny(UI_ACCOUNT_UNLOCK_WEAPONS);
        case VN_REWARD_SKILL: return UI_ACCOUNT_UNLOCK_SKILL;
        case VN_REWARD_ELITE_SKILL: return UI_ACCOUNT_UNLOCK_ELITE_SKILL;
        default: return UI_ACCOUNT_UNLOCK_TYPES;
    }
}
bool HasCredit(EVnReward kind) {
    const uint32_t type = GetCredit(kind);
    return type < UI_ACCOUNT_UNLOCK_TYPES && UiAccountUnlockCount(type);
}

CodedString FormatCredit(uint32_t type, bool isChosen) {
    const CodedView entry =
        TextEncodeId(TEXT_VN_CREDIT, UiAccountUnlockCount(type), TextEncodeId(UiAccountUnlockGetText(type)));
    return CodedString(isChosen ? TextEncodeId(TEXT_VN_CREDIT_CHOSEN, entry) : entry);
}

}  // namespace

uint32_t VnRewardGetPoints() { return CharCliGetStat(CHAR_STAT_FACTION_2); }

bool VnRewardCanPay(EVnReward kind, uint32_t points) {
    return kind != VN_REWARD_NONE && (HasCredit(kind) || points <= VnRewardGetPoints());
}

CodedView VnRewardFormatPoints() { return TextEncodeId(TEXT_VN_REWARD_POINTS, VnRewardGetPoints()); }

CodedView VnRewardFormatCost(EVnReward kind, uint32_t points) {
    if (kind == VN_REWARD_HERO) return TextEncodeId(TEXT_VN_HERO_COST, points);
    const bool isSkill = kind == VN_REWARD_SKILL || kind == VN_REWARD_ELITE_SKILL;
    if (!HasCredit(kind)) return TextEncodeId(isSkill ? TEXT_VN_SKILL_COST : TEXT_VN_UPGRADE_COST, points);
    return TextEncodeId(isSkill ? TEXT_VN_SKILL_GRANT : TEXT_VN_UPGRADE_GRANT, 1,
                        TextEncodeId(UiAccountUnlockGetText(GetCredit(kind))));
}

bool VnRewardHasCredits() {
    for (uint32_t type = 0; type < UI_ACCOUNT_UNLOCK_TYPES; ++type)
        if (UiAccountUnlockCount(type)) return true;
    return false;
}

// The dearest unlocks come first.
CodedView VnRewardFormatCredits(EVnReward kind) {
    TArray<CodedString> entries;
    for (uint32_t type = UI_ACCOUNT_UNLOCK_TYPES; type--;)
        if (UiAccountUnlockCount(type)) entries.Add(FormatCredit(type, type == GetCredit(kind)));
    if (entries.IsEmpty()) return TextEncodeId(TEXT_VN_CREDITS, TextEncodeId(TEXT_ID_EMPTY));

    const size_t count = entries.Count();
    CodedString list = entries[count - 1];
    for (size_t i = count - 1; i--;) {
        const auto join = count == 2       ? TEXT_VN_CREDITS_BOTH
                          : i == count - 2 ? TEXT_VN_CREDITS_LAST
                                           : TEXT_VN_CREDITS_MORE;
        list = CodedString(TextEncodeId(join, entries[i], list));
    }
    return TextEncodeId(TEXT_VN_CREDITS, list);
}
