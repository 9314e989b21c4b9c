// What merchants' messages say in numbers: why a transaction is refused, and what a trader deals in.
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
