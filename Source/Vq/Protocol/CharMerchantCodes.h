// Codes in merchants' messages: reasons for refusing a transaction, kinds of traders, and the replies of a
// merchant's page.
#pragma once

#include <cstdint>

enum ECharTransactError : uint32_t {
    CHAR_TRANSACT_ERROR_NAME_TAKEN = 1,
    CHAR_TRANSACT_ERROR_REFUSED,  // also for an invalid name
    CHAR_TRANSACT_ERROR_GOLD,
    CHAR_TRANSACT_ERROR_TOO_RICH = 5,
    CHAR_TRANSACT_ERROR_ROOM,
    CHAR_TRANSACT_ERROR_ITEM_GONE,
    CHAR_TRANSACT_ERROR_BOUND,
    CHAR_TRANSACT_ERROR_MATERIALS,
    CHAR_TRANSACT_ERROR_SOLD_OUT,
    CHAR_TRANSACT_ERROR_UNWANTED,
    CHAR_TRANSACT_ERROR_GUILD_TAG,
    CHAR_TRANSACT_ERROR_GUILD_NAME = 14,
    CHAR_TRANSACT_ERROR_SKILL_POINTS,
    CHAR_TRANSACT_ERROR_DISTANCE = 17,
    CHAR_TRANSACT_ERROR_FACTION,
    CHAR_TRANSACT_ERROR_RANK,
};

// A trader's kind: an EItemType, or one of these.
constexpr uint32_t CHAR_TRADER_UPGRADES = 257;   // armour upgrades
constexpr uint32_t CHAR_TRADER_MATERIALS = 258;  // common materials

// Replies of a merchant's page. The lower bits have the skill to learn, the hero to unlock, the item type
// whose upgrades to list, or the skill to unlock. CHAR_UNLOCK_SKILL can have a profession in the upper half
// of these bits instead: then its skills are listed.
constexpr uint32_t CHAR_LEARN_SKILL = 0x0A00'0000;
constexpr uint32_t CHAR_UNLOCK_HERO = 0x0E00'0000, CHAR_UNLOCK_UPGRADES = 0x0F00'0000,
                   CHAR_UNLOCK_SKILL = 0x1000'0000, CHAR_UNLOCK_KINDS = 0xFF00'0000;
constexpr uint32_t CHAR_UNLOCK_PROFESSION_SHIFT = 16;
// Prices in reward points.
constexpr uint32_t CHAR_UNLOCK_SKILL_PRICE = 1000, CHAR_UNLOCK_ELITE_SKILL_PRICE = 3000;
