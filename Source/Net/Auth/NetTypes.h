// Types for accounts, characters and games, shared by the client and the servers.
#pragma once

#include "Net/Conn/NetAddress.h"
#include "Net/Conn/NetError.h"
#include "Net/Msg/Msg.h"

using NetGuid = TMsgBlob<16>;  // all zero for none
// Grants access to an account or game, so it never leaves the network's thread.
using NetToken = TMsgSecret<32>;

using NetAccountName = TMsgText<64>;
using NetCharacterName = TMsgText<20>;

// Territories of accounts and districts. Negative values are for districts only.
enum ENetTerritory : int32_t {
    TERRITORY_CURRENT = -3,  // in requests: the territory of the player's district
    TERRITORY_INTERNATIONAL = -2,
    TERRITORY_UNKNOWN = -1,
    TERRITORY_AMERICA,
    TERRITORY_KOREA,
    TERRITORY_EUROPE,
    TERRITORY_CHINESE_TRADITIONAL,
    TERRITORY_JAPAN,
    TERRITORY_CHINESE_SIMPLIFIED,
    TERRITORY_CHINESE_SECOND_NETWORK,
    TERRITORIES,
};
using NetAccountTerritory = TMsgBelow<uint8_t, TERRITORIES, ENetTerritory>;
constexpr bool NetIsDistrictTerritory(int32_t territory) {
    return territory == TERRITORY_INTERNATIONAL || (territory >= 0 && territory < TERRITORIES);
}

constexpr uint32_t NET_LANGUAGES = 11;
constexpr int32_t NET_LANGUAGE_ANY = -1;

constexpr size_t NET_CHARACTERS_MAX = 255;
constexpr size_t NET_CHARACTER_SUMMARY_MAX = 64;
using NetCharacterSummary = TMsgList<std::byte, NET_CHARACTER_SUMMARY_MAX>;

struct NetCharacterInfo {
    bool isDeleted = false;  // since the list was received; must not be shown
    NetGuid id = {};
    NetCharacterName name = {};
    NetCharacterSummary summary = {};
    ENetError playCode = NET_SUCCESS;  // why the character can't be played, such as NET_ERR_RENAME_REQUIRED
};

// The account's preferences, which the server stores without reading them.
using NetAccountData = TMsgList<std::byte, 256>;

// Kinds of countable things that an account has. The store defines further ones.
constexpr uint32_t NET_ACCOUNT_ITEM_CHARACTER_SLOT = 1;
constexpr uint32_t NET_ACCOUNT_ITEM_PAID_RENAME = 89;
constexpr uint32_t NET_FREE_CHARACTER_SLOTS = 2;

enum ENetMailValidation : uint8_t {
    NET_MAIL_VALIDATION_DONE,
    NET_MAIL_VALIDATION_PENDING,
    NET_MAIL_VALIDATION_REJECTED,
    NET_MAIL_VALIDATION_RETURNED,
};

enum ENetSecondFactor : uint8_t {
    NET_SECOND_FACTOR_NONE,
    NET_SECOND_FACTOR_SMS,
    NET_SECOND_FACTOR_SMARTPHONE,
    NET_SECOND_FACTOR_VASCO,
    NET_SECOND_FACTOR_EMAIL,
    NET_SECOND_FACTOR_TOTP,
    NET_SECOND_FACTORS,
};

enum ENetFriendType : uint8_t { NET_FRIEND_NONE, NET_FRIEND_FRIEND, NET_FRIEND_IGNORED, NET_FRIEND_OTHER };
enum ENetFriendStatus : uint8_t {
    NET_FRIEND_OFFLINE,
    NET_FRIEND_ONLINE,
    NET_FRIEND_BUSY,
    NET_FRIEND_AWAY,
    NET_FRIEND_STATUSES,
};

constexpr uint32_t NET_SHOP_CURRENCIES = 4;
constexpr uint32_t NET_SHOP_DISCOUNTS = 4;
constexpr size_t NET_SHOP_ITEMS = 78;
struct NetShopLine {
    uint32_t product = 0;
    uint32_t quantity = 0;
};

// The game type for making characters.
constexpr uint32_t NET_GAME_TYPE_CHARACTER_CREATION = 11;

// The game that a player wants to enter.
struct NetGameRequest {
    uint32_t gameType = 0;
    uint32_t mission = 0;
    uint32_t district = 0;  // 0 for any
    ENetTerritory territory = TERRITORY_CURRENT;
    int32_t language = NET_LANGUAGE_ANY;
    NetCharacterName characterName = {};
    NetGuid characterId = {};
    NetGuid key = {};  // identifies a particular game, such as a guild's hall
};

// The game that a server has assigned: by the answer to a request, by a transfer, or by the record for
// reconnecting.
struct NetGameTarget {
    uint32_t gameType = 0;
    uint32_t mission = 0;
    NetAddress server = {};
    uint32_t seat = 0;  // reserved for the player's account
    uint32_t guildValue = 0;
    uint32_t extraValue = 0;
};
