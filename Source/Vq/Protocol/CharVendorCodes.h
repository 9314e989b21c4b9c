// What merchants' messages say in numbers: why a transaction is refused, what a trader deals in, and what a
// page replies.
#pragma once

#include <cstdint>

enum ECharTransactError : uint32_t {
    CHAR_TRANSACT_ERROR_NAME_TAKEN = 1,
    CHAR_TRANSACT_ERROR_REFUSED,  // also a name that can't be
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

// Below these it is an EItemType.
constexpr uint32_t CHAR_TRADER_UPGRADES = 257;   // of armour
constexpr uint32_t CHAR_TRADER_MATERIALS = 258;  // the common ones

// What merchants' pages reply, with what it is about in the lower bits: a skill to learn; a hero to unlock;
// an item type, whose upgrades are to be listed; a skill to unlock, or in the upper half a profession, whose
// skills are to be listed.
constexpr uint32_t CHAR_LEARN_SKILL = 0x0A00'0000;
constexpr uint32_t CHAR_UNLOCK_HERO = 0x0E00'0000, CHAR_UNLOCK_UPGRADES = 0x0F00'0000,
                   CHAR_UNLOCK_SKILL = 0x1000'0000, CHAR_UNLOCK_KINDS = 0xFF00'0000;
constexpr uint32_t CHAR_UNLOCK_PROFESSION_SHIFT = 16;
// In reward points.
constexpr uint32_t CHAR_UNLOCK_SKILL_PRICE = 1000, CHAR_UNLOCK_ELITE_SKILL_PRICE = 3000;
