// The player's account: features, promotions, and what all its characters may use in matches. Only the server
// sends these messages.
#pragma once

#include "Vq/Const/ConstAccount.h"
#include "Vq/Const/ConstItemCode.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Protocol/GameFields.h"

MSG_TO_CLIENT(GAME, 0x0f, AccountMsgFeature) {
    TMsgBelow<uint16_t, ACCOUNT_FEATURES, uint32_t> feature;
    uint16_t total, used;
};
MSG_TO_CLIENT(GAME, 0x16, AccountMsgNotice) { TGameMsgCoded<122> text; };

// Promotions run one after the other: only the first one's countdown decreases.
using AccountMsgPromotion = TMsgBelow<uint8_t, ACCOUNT_PROMOTIONS, uint32_t>;
MSG_TO_CLIENT(GAME, 0x13, AccountMsgPromotionRemove) { AccountMsgPromotion promotion; };
MSG_TO_CLIENT(GAME, 0x14, AccountMsgPromotionAdd) {
    AccountMsgPromotion promotion;
    uint32_t countdownSeconds, secondsToEnd;
};
MSG_TO_CLIENT(GAME, 0x15, AccountMsgPromotionShorten) {
    AccountMsgPromotion promotion;
    uint32_t countdownSeconds;
};

// Unlocks. The player isn't notified of quiet ones.

using AccountMsgHero = TMsgBelow<uint8_t, HEROES, uint32_t>;
MSG_TO_CLIENT(GAME, 0x10, AccountMsgHeroLock) { AccountMsgHero hero; };
MSG_TO_CLIENT(GAME, 0x17, AccountMsgHeroUnlock) {
    AccountMsgHero hero;
    uint8_t profession;
    std::array<uint32_t, 2> composites;
    bool isQuiet;

    bool IsValid() const { return isQuiet || GameMsgIsHero(hero); }
};
MSG_TO_CLIENT(GAME, 0x18, AccountMsgHeroes) { TMsgList<uint32_t, 8> words; };

MSG_TO_CLIENT(GAME, 0x12, AccountMsgSkillLock) { TGameMsgSkill<> skill; };
MSG_TO_CLIENT(GAME, 0x1c, AccountMsgSkillUnlock) {
    TGameMsgSkill<> skill;
    bool isQuiet;
};
MSG_TO_CLIENT(GAME, 0x1d, AccountMsgSkills) { TMsgList<uint32_t, 128> words; };

// An upgrade, with the item codes that it has for the account.
using AccountMsgUpgrade = TMsgBelow<uint16_t, ITEM_PVP_UNLOCK_COUNT, uint32_t>;
struct AccountMsgCodes {
    TMsgRecords<uint32_t, 64> words;

    bool IsValid() const { return std::ranges::find(words, ITEM_CODE_TERMINATOR) == words.end(); }
};
MSG_TO_CLIENT(GAME, 0x11, AccountMsgUpgradeLock) { AccountMsgUpgrade unlock; };
MSG_TO_CLIENT(GAME, 0x19, AccountMsgUpgradeUnlock) {
    AccountMsgUpgrade unlock;
    bool isQuiet;
    AccountMsgCodes codes;
};
// AccountMsgUpgradesCommit replaces all unlocked upgrades by the staged ones.
MSG_TO_CLIENT(GAME, 0x1a, AccountMsgUpgradeStage) {
    AccountMsgUpgrade unlock;
    AccountMsgCodes codes;
};
MSG_TO_CLIENT(GAME, 0x1b, AccountMsgUpgradesCommit){};
